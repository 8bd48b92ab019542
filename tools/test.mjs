import { spawn } from 'node:child_process'
import { existsSync, mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { ensureBrowser, installPackages, unfitForTests } from './install.mjs'

installPackages(unfitForTests)
ensureBrowser()

const colors = process.stdout.isTTY ? { FORCE_COLOR: '1' } : { NO_COLOR: '1' }
const failed = []

/** Runs a command to its end and then shows what it said, so that outputs don't mix. */
function run(title, command, args) {
  return new Promise(resolve => {
    const env = { ...process.env, ...colors }
    const child = spawn(process.execPath, [`node_modules/${command}`, ...args], { env })
    const said = []
    for (const stream of [child.stdout, child.stderr]) stream.on('data', data => said.push(data))
    child.on('close', code => {
      console.log(`\n── ${title}: ${code === 0 ? 'passed' : 'failed'}`)
      const text = Buffer.concat(said).toString().trim()
      if (text && code !== 0) console.log(text)
      if (code !== 0) failed.push(title)
      resolve()
    })
  })
}

const given = process.argv.slice(2)
// Before a name, "-u" would take that for its own.
const filters = [...given.filter(word => word !== '-u'), ...given.filter(word => word === '-u')]
if (filters.length === 0) console.log('Testing: this takes some minutes …')
const folder = mkdtempSync(join(tmpdir(), 'korvantix-'))
const report = join(folder, 'tests.json')
const tests = run('tests', 'vitest/vitest.mjs', [
  'run',
  '--reporter=dot',
  '--reporter=json',
  // Many tests provoke warnings.
  '--silent=passed-only',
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
await Promise.all([tests, ...checks])

/** Passed and failed tests; a file that breaks outside its tests counts as one that failed. */
function count() {
  if (!existsSync(report)) return [0, 1]
  const { numPassedTests, numFailedTests, testResults } = JSON.parse(readFileSync(report, 'utf8'))
  const broken = testResults.filter(
    file => file.status === 'failed' && file.assertionResults.every(t => t.status !== 'failed'),
  )
  return [numPassedTests, numFailedTests + broken.length]
}
const [passedTests, failedTests] = count()
rmSync(folder, { recursive: true })
if (failed.length > 0) console.log(`\nFailed: ${failed.join(', ')}`)
console.log(`\n${passedTests} passed, ${failedTests} failed`)
process.exit(failed.length === 0 ? 0 : 1)
