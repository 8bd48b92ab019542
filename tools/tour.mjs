// Everything that can be seen, before and after a change: `npm run tour COMMIT` holds the folder as it is
// now against that commit. Without one that is the last, or the one before if nothing has changed since.
// Every other word chooses the scenes that have it in their name: `npm run tour Milieu dialog`.
import { spawnSync } from 'node:child_process'
import {
  cpSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readFileSync,
  realpathSync,
  rmSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs'
import { cpus, tmpdir } from 'node:os'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { launchOptions } from './browser.mjs'
import { ensureBrowser, installInto, installPackages, unfitForTests } from './install.mjs'

installPackages(unfitForTests)
ensureBrowser()
const { chromium } = await import('playwright-core')

const git = (...args) => spawnSync('git', args, { maxBuffer: 2 ** 30 }).stdout ?? ''
const commitOf = name => git('log', '-1', '--format=%h, "%s"', name, '--').toString().trim()
const given = process.argv.slice(2)
const usual = git('status', '--porcelain').length > 0 ? 'HEAD' : 'HEAD~1'
const asked = given.find(commitOf) ?? usual
const words = given.filter(word => word !== asked)
const noCommit = name =>
  `There is no commit ${name} here. "git fetch --unshallow" completes a short history.`
if (commitOf(asked) === '') {
  console.error(noCommit(asked))
  process.exit(2)
}
console.log(`Before: ${commitOf(asked)}. After: the folder as it is now.`)
if (words.length === 0) console.log('This takes some minutes …')

// Elsewhere, nobody's work on the folder gets into the pictures.
const place = realpathSync.native(tmpdir())
const folder = mkdtempSync(join(place, 'korvantix-'))
// What the browser leaves behind goes with it.
process.env.TMPDIR = folder
const { args, ...options } = launchOptions()
// Where only parts of a page are drawn anew, edges come out a shade lighter or darker.
const browser = await chromium.launch({ ...options, args: [...args, '--disable-partial-raster'] })
process.on('exit', () => rmSync(folder, { recursive: true, force: true, maxRetries: 9 }))
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => process.exit(2))
const states = ['before', 'after'].map(name => join(folder, name))
for (const state of states) mkdirSync(state)
spawnSync('tar', ['-xf', '-'], { cwd: states[0], input: git('archive', asked) })
for (const file of git('ls-files', '-coz', '--exclude-standard').toString().split('\0'))
  if (file !== '' && existsSync(file)) cpSync(file, join(states[1], file))

/** Serves a state, with the scenes of today beside its own. */
async function serve(state) {
  for (const file of ['tools/scenes', 'src/editor/toolUses']) {
    const code = readFileSync(`${file}.ts`, 'utf8').replace("/toolUses'", "/toolUsesNow'")
    writeFileSync(join(state, `${file}Now.ts`), code)
  }
  const [now, own] = ['.', state].map(place =>
    readFileSync(join(place, 'package-lock.json'), 'utf8'),
  )
  const packages = join(state, 'node_modules')
  if (own === now) symlinkSync(realpathSync('node_modules'), packages, 'junction')
  else installInto(state)
  const { createServer } = await import(pathToFileURL(join(packages, 'vite/dist/node/index.js')))
  const withoutEditor = html => html.replace(/<script.*main\.ts.*/, '')
  const server = await createServer({
    root: state,
    configFile: join(state, 'vite.config.ts'),
    cacheDir: join(state, '.vite'),
    logLevel: 'silent',
    plugins: [{ name: 'scenes-only', transformIndexHtml: withoutEditor }],
    optimizeDeps: { entries: ['tools/scenesNow.ts'] },
    server: { port: 0, hmr: { overlay: false }, watch: null, fs: { strict: false } },
  })
  await server.listen()
  return server.resolvedUrls.local[0]
}
const addresses = [await serve(states[0]), await serve(states[1])]

/** With another class of objects the figure of all classes is another one. */
let shared

/** A page of one state: the names of its scenes, and what plays one. */
async function openView(address) {
  const page = await browser.newPage({ locale: 'en', reducedMotion: 'reduce' })
  let pictures = new Map()
  await page.exposeFunction('resize', (width, height) => page.setViewportSize({ width, height }))
  await page.exposeFunction('share', figure => {
    shared ??= figure
    return shared
  })
  await page.exposeFunction('photograph', async name => {
    const png = await page.screenshot({ animations: 'disabled' })
    pictures.set(name, png.toString('base64'))
  })
  const begin = async () => {
    await page.goto(address)
    return page.evaluate(async () => {
      // A commit from before a file was moved needs its own.
      const { scenes } = await import('/tools/scenesNow.ts').catch(() => import('/tools/scenes.ts'))
      window.scenes = scenes
      return [...scenes.keys()]
    })
  }
  const names = await begin()
  const play = async scene => {
    pictures = new Map()
    const late = new Promise((_, fail) => setTimeout(fail, 120_000, Error('no end')).unref())
    try {
      await Promise.race([page.evaluate(scene => window.scenes.get(scene)?.(), scene), late])
    } catch ({ message }) {
      console.log(`${scene} breaks off: ${message.split('\n')[0]}`)
      await begin()
    }
    return pictures
  }
  return { names, play }
}

/** In a page: the squares in which two pictures differ, each by its place and what it shows. */
async function differingSquares(pictures) {
  const [width, height, side] = [1400, 900, 20]
  const read = async png => {
    const picture = await (await fetch(`data:image/png;base64,${png}`)).blob()
    const context = new OffscreenCanvas(width, height).getContext('2d')
    context.drawImage(await createImageBitmap(picture), 0, 0)
    return new Uint32Array(context.getImageData(0, 0, width, height).data.buffer)
  }
  const [before, after] = await Promise.all(pictures.map(read))
  const squares = {}
  before.forEach((colour, i) => {
    if (colour === after[i]) return
    const place = [i % width, Math.floor(i / width)].map(at => at - (at % side)).join(' ')
    squares[place] = (31 * (squares[place] ?? 0) + 7 * colour + after[i] + i) % 2 ** 40
  })
  return Object.entries(squares).map(square => square.join(' '))
}

const judge = await browser.newPage()
const openViews = async () => [await openView(addresses[0]), await openView(addresses[1])]
const first = await openViews().catch(() => {
  console.error('One of the two does not start, or lacks what tools/scenes.ts imports.')
  process.exit(2)
})
const scenes = [...new Set(first.flatMap(({ names }) => names))]
const has = (scene, word) => scene.toLowerCase().includes(word.toLowerCase())
const unknown = words.find(word => !scenes.some(scene => has(scene, word)))
if (unknown !== undefined) {
  const kinds = [...new Set(scenes.map(scene => scene.split(' ')[0]))].join(', ')
  console.error(`No scene has "${unknown}" in its name. Names begin with ${kinds}.`)
  console.error(noCommit(unknown))
  process.exit(2)
}
const waiting = scenes.filter(scene => words.length === 0 || words.some(word => has(scene, word)))
const total = waiting.length
const differences = []
let count = 0
let played = 0

/** Says ten times at most how far it is. */
function tellProgress() {
  const tenth = Math.floor((10 * played) / total)
  played++
  if (played < total && Math.floor((10 * played) / total) > tenth)
    console.log(`${played} of ${total} scenes`)
}

/** The pictures of a scene in both states. */
async function compare(scene, views) {
  const [before, after] = await Promise.all(views.map(({ play }) => play(scene)))
  const names = [...new Set([...before.keys(), ...after.keys()])]
  return names.map(name => [`${scene}, ${name}`, before.get(name), after.get(name)])
}
const differs = ([, before, after]) => before !== after

async function work(views) {
  for (let scene = waiting.shift(); scene; scene = waiting.shift()) {
    let shots = await compare(scene, views)
    // What a change did is there each time.
    if (shots.some(differs)) shots = await compare(scene, views)
    count += shots.length
    for (const [name, ...pictures] of shots.filter(differs)) {
      const areTwo = pictures.every(Boolean)
      const squares = areTwo
        ? await judge.evaluate(differingSquares, pictures)
        : [`-20 -20 ${name}`]
      differences.push({ name, pictures, squares })
    }
    tellProgress()
  }
}
// One after the other: the first load of a page is hard work for its server.
const workers = [work(first)]
while (workers.length < cpus().length / 2 && waiting.length > 0)
  workers.push(work(await openViews()))
await Promise.all(workers)
await browser.close()
console.log(`${differences.length} of ${count} pictures differ.`)
if (differences.length === 0) process.exit()

// What many pictures share is marked in the one that has little else.
const known = new Set()
for (const difference of differences.sort((a, b) => a.squares.length - b.squares.length)) {
  difference.squares = difference.squares.filter(square => !known.has(square))
  for (const square of difference.squares) known.add(square)
}
const show = ({ name, pictures, squares }) => {
  const marks = squares.map(square => {
    const [x, y] = square.split(' ')
    return `<rect x="${x}" y="${y}" width="20" height="20" />`
  })
  const sides = pictures.map(png => {
    if (!png) return '<p>Not there.</p>'
    const [width, height] = [16, 20].map(at => Buffer.from(png, 'base64').readUInt32BE(at))
    const image = `<image href="data:image/png;base64,${png}" />${marks.join('')}`
    return `<svg width="${width}" viewBox="0 0 ${width} ${height}">${image}</svg>`
  })
  return `<h2>${name}</h2><div>${sides.join('')}</div>`
}
const own = differences.filter(({ squares }) => squares.length > 0).reverse()
const others = differences.filter(({ squares }) => squares.length === 0).map(({ name }) => name)
const page = join(mkdtempSync(join(place, 'korvantix-tour-')), 'tour.html')
writeFileSync(
  page,
  `<!doctype html><meta charset="utf-8"><title>Before and after</title><style>
  body { font-family: sans-serif } div { display: grid; grid-template-columns: 1fr 1fr; gap: 8px }
  svg { max-width: 100%; border: 1px solid #999 } rect { fill: #fd0; mix-blend-mode: multiply }
  </style><h1>Before and after</h1>${own.map(show).join('\n')}
  <p>The same also in: ${others.join('; ') || 'no other'}</p>`,
)
console.log(`See ${pathToFileURL(page)}`)
process.exit(1)
