// Runs first, in whatever Node there is: an old one could not even read the tools.
const { node } = process.versions
const [major, minor] = node.split('.').map(Number)

// For any other, npm leaves out packages that the page server needs.
if (!(major > 22 || (major === 22 && minor >= 12) || (major === 20 && minor >= 19))) {
  console.error('\n  Korvantix needs Node 20.19, 22.12 or later: https://nodejs.org')
  console.error(`  This is Node ${node}, ${process.execPath}\n`)
  process.exit(1)
}
