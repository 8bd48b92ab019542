// Holds the house together: imports point down its floors, and no two files need each other.
import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { dirname, join } from 'node:path/posix'
// Goes to the project's root.
import './install.mjs'

/** Lowest first. A file may use what stands on its own floor and below. */
const floors = [
  'src/texts',
  'src/kernel/hooks',
  'src/kernel/base',
  'src/kernel/model',
  'src/calculation/tree',
  'src/calculation/language',
  'src/calculation/objects',
  'src/calculation/classes',
  'src/kernel/figure',
  'src/objects/geometry',
  'src/objects/display',
  'src/objects/texts',
  'src/objects/constructions',
  'src/objects/macros',
  'src/objects/registerAll',
  'src/objects/everything',
  'src/objects/Builder',
  'src/player',
  'src/editing',
  'src/dialogs',
  'src/tools',
  'src/editor',
  'src/api',
  'src/consoles',
  'app',
]

/**
 * Index of the floor, or -1 if there is none. A floor is a folder or a single file:
 * "src/kernel/hooks" fits src/kernel/hooks.ts by the dot. The slash or dot after the name keeps
 * longer names that merely begin alike from matching.
 */
const floorOf = file =>
  floors.findIndex(
    floor => file === floor || file.startsWith(`${floor}/`) || file.startsWith(`${floor}.`),
  )

/**
 * Paths are relative to the project's root and use forward slashes, as the floors do. A folder
 * that does not exist counts as empty.
 */
function sources(folder) {
  if (!existsSync(folder)) return []
  return readdirSync(folder, { withFileTypes: true }).flatMap(entry => {
    const path = join(folder, entry.name)
    if (entry.isDirectory()) return entry.name === 'node_modules' ? [] : sources(path)
    return /\.ts$/.test(path) && !/\.test\.ts$/.test(path) ? [path] : []
  })
}

/** Files that a source needs at run time; types are free to come from anywhere. */
function imports(file) {
  const code = readFileSync(file, 'utf8')
  // Finds statements at the start of a line with a relative path, including re-exports and imports
  // for their effect alone. Packages are passed over, and so is "import type", whereas "import {
  // type A }" still counts.
  const found = code.matchAll(
    /^(?:import|export)\s(?!type\b)(?:[^'"]*?\sfrom\s)?['"](\.[^'"]+)['"]/gm,
  )
  return [...found].map(([, path]) => {
    const target = join(dirname(file), path)
    // Paths are written without their ending, so .ts is tried first. Anything else keeps its path;
    // it has no entry in the graph, hence the empty lists used further down.
    return existsSync(`${target}.ts`) ? `${target}.ts` : target
  })
}

const graph = new Map([...sources('src'), ...sources('app')].map(file => [file, imports(file)]))
const errors = []

for (const [file, targets] of graph) {
  if (floorOf(file) === -1) errors.push(`${file} stands on no floor: add one to tools/imports.mjs.`)
  for (const target of targets) {
    const [own, other] = [floorOf(file), floorOf(target)]
    // A target on no floor has -1 and passes here. Going from src/player, index 17, to src/editor,
    // index 21, is an error; the other way round is fine.
    if (other <= own) continue
    errors.push(
      `${file} imports ${target}, which stands above it.\n` +
        `  What both need belongs in ${floors[own]} or below; what only ${floors[other]} can do ` +
        'is handed down through src/kernel/hooks.ts.',
    )
  }
}

/** Scripts build with the same code as tools: what that needs must not bring the editor along. */
const building = [...graph.keys()].filter(file => /^src\/tools\/\w+Tools\.ts$/.test(file))
const ofTheEditor = /^src\/(editor\/|dialogs\/(Dialog|ask|menu|toast)\.ts|tools\/ToolRun\.ts)/
const reached = new Set()
/**
 * All starting files share the set of reached ones, so a file of the editor is reported once, with
 * the first path that led to it. The search does not go on behind such a file.
 */
function reach(file, path) {
  if (reached.has(file)) return
  reached.add(file)
  if (ofTheEditor.test(file))
    errors.push(`${[...path, file].join(' → ')}:\n  rows of tools leave dialogs to their ToolRun.`)
  else for (const target of graph.get(file) ?? []) reach(target, [...path, file])
}
for (const file of building) reach(file, [])

/**
 * A file is "open" while its imports are being followed and "done" afterwards. Meeting an open one
 * again means that the path has come back to it.
 */
const state = new Map()
function visit(file, path) {
  if (state.get(file) === 'done') return
  if (state.get(file) === 'open') {
    // Cuts off what led to the cycle: with the path a, b, c and the file b again, it gives b → c →
    // b.
    const cycle = [...path.slice(path.indexOf(file)), file]
    errors.push(
      `${cycle.join(' → ')}\n  These files need each other. What they share belongs in a file ` +
        'below them; a type alone is imported with "import type".',
    )
    return
  }
  state.set(file, 'open')
  for (const target of graph.get(file) ?? []) visit(target, [...path, file])
  state.set(file, 'done')
}
for (const file of graph.keys()) visit(file, [])

// Errors are collected to this point, so one run shows them all, and the exit code 1 lets a
// calling script fail.
for (const error of errors) console.error(error)
process.exit(errors.length === 0 ? 0 : 1)
