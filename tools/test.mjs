import { spawn, spawnSync } from 'node:child_process'
import { existsSync, mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { findBrowser } from './browser.mjs'
import { installPackages } from './install.mjs'

installPackages()
ensureBrowser()

/** Page tests need a Chromium; as root on Debian its package is one command away. */
function ensureBrowser() {
  if (findBrowser()) return
  const debian = existsSync('/etc/debian_version') && process.getuid?.() === 0
  if (debian) {
    console.log('Installing Chromium …')
    for (const command of ['update', 'install -y --no-install-recommends chromium'])
      spawnSync('apt-get', ['-qq', ...command.split(' ')], {
        stdio: ['ignore', 'ignore', 'inherit'],
      })
    if (findBrowser()) return
  }
  console.error('The page tests need Chromium: install it, or name it in KORVANTIX_BROWSER.')
  process.exit(1)
}

/** Runs a command to its end and then shows what it said, so that outputs don't mix. */
function run(title, command, args) {
  return new Promise(resolve => {
    const child = spawn(process.execPath, [`node_modules/${command}`, ...args])
    const said = []
    for (const stream of [child.stdout, child.stderr]) stream.on('data', data => said.push(data))
    child.on('close', code => {
      console.log(`\n── ${title}: ${code === 0 ? 'passed' : 'failed'}`)
      const text = Buffer.concat(said).toString().trim()
      if (text && (code !== 0 || title === 'tests')) console.log(text)
      resolve(code === 0)
    })
  })
}

const filters = process.argv.slice(2)
const folder = mkdtempSync(join(tmpdir(), 'korvantix-'))
const report = join(folder, 'tests.json')
const tests = run('tests', 'vitest/vitest.mjs', [
  'run',
  '--reporter=dot',
  '--reporter=json',
  `--outputFile.json=${report}`,
  ...filters,
])
const checks =
  filters.length > 0
    ? []
    : [
        run('types', 'typescript/bin/tsc', ['--noEmit']),
        run('lint', '@biomejs/biome/bin/biome', ['check', '--error-on-warnings', '.']),
        run('imports', '../tools/imports.mjs', []),
      ]
const passed = await Promise.all([tests, ...checks])

let counts = { numPassedTests: 0, numFailedTests: 0 }
if (existsSync(report)) counts = JSON.parse(readFileSync(report, 'utf8'))
rmSync(folder, { recursive: true })
console.log(`\n${counts.numPassedTests} passed, ${counts.numFailedTests} failed`)
process.exit(passed.every(Boolean) ? 0 : 1)
