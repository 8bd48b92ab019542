/*
 * Measures how long a first visit takes until a triangle is drawn, for this program and for
 * JSXGraph. A temporary folder gets the build, the library and two small pages, and is served
 * locally. Each network is then tried in turn, with fresh visits to both pages, and the medians
 * are compared.
 */
import { cpSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { type Browser, chromium } from 'playwright-core'
import { findBrowser, launchOptions } from '../tools/browser.mjs'
import { buildInto, serve } from '../tools/site.ts'
import { ratio } from './measure'

/** The same triangle, by this program and by a library that pages use for such figures. */
const pages = {
  'figure.html': `<div id="figure"></div>
    <script type="module">
      import { kvxLoad } from './dist/korvantix.js'
      kvxLoad('figure', { width: 600, height: 400 }, { isEditable: false, figRef: 'fig0' })
    </script>`,
  'measure.html': `<link rel="stylesheet" href="jsxgraph.css">
    <div id="figure" class="jxgbox" style="width: 600px; height: 400px"></div>
    <script src="jsxgraphcore.js"></script>
    <script>
      const board = JXG.JSXGraph.initBoard('figure', { boundingbox: [0, 400, 600, 0] })
      board.create('polygon', [[160, 70], [380, 70], [230, 260]])
    </script>`,
}

/**
 * Latency is in milliseconds and speed in bytes per second, where -1 means no limit. A slowdown of
 * 4 makes the processor four times slower.
 */
const networks = [
  { name: 'local server', latency: 0, speed: -1, slowdown: 1 },
  { name: '100 ms, 2 MB/s', latency: 100, speed: 2e6, slowdown: 1 },
  { name: 'slow phone', latency: 150, speed: 2e5, slowdown: 4 },
]
type Network = (typeof networks)[number]

/** A first visit: milliseconds until the triangle is there, and what was fetched for it. */
async function visit(browser: Browser, address: string, network: Network) {
  // A new context starts with an empty cache, so nothing is left from the visit before.
  const context = await browser.newContext()
  const page = await context.newPage()
  const devtools = await context.newCDPSession(page)
  await devtools.send('Network.enable')
  // The limits have to be set before the page is opened, or its first requests would escape them.
  await devtools.send('Network.emulateNetworkConditions', {
    offline: false,
    latency: network.latency,
    downloadThroughput: network.speed,
    uploadThroughput: network.speed,
  })
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: network.slowdown })
  let requests = 0
  let bytes = 0
  // Counts bytes as they came over the network, compressed if they were. What finishes after the
  // triangle is found may be missing.
  devtools.on('Network.loadingFinished', ({ encodedDataLength }) => {
    requests++
    bytes += encodedDataLength
  })
  // Returns as soon as the answer begins, so that waiting for the triangle can start before the
  // page has loaded.
  await page.goto(address, { waitUntil: 'commit' })
  // Runs inside the page, so it can't use variables from here. It is asked again until it gives a
  // time, which performance.now() counts from the start of the navigation.
  const drawn = () =>
    document.querySelector('svg :is(polygon[points], line[x2])') && performance.now()
  const time = (await (await page.waitForFunction(drawn)).jsonValue()) as number
  await context.close()
  return { time, requests, bytes }
}

/**
 * Sorts the given array itself. Of 7 times it takes index 3, the fourth, so a few slow visits
 * don't count.
 */
const median = (times: number[]) => times.sort((a, b) => a - b)[Math.floor(times.length / 2)]

async function compare(folder: string): Promise<void> {
  buildInto(join(folder, 'dist'))
  // The path is relative, so the bench must be started where node_modules lies.
  for (const name of ['jsxgraphcore.js', 'jsxgraph.css'])
    cpSync(join('node_modules/jsxgraph/distrib', name), join(folder, name))
  for (const [name, body] of Object.entries(pages))
    writeFileSync(join(folder, name), `<!doctype html><meta charset="utf-8">${body}`)
  const site = await serve(folder)
  const browser = await chromium.launch(launchOptions())
  try {
    for (const network of networks) {
      const [figures, measures]: { time: number; requests: number; bytes: number }[][] = [[], []]
      // The two pages take turns, so that a computer growing slower or busier affects both alike.
      for (let round = 0; round < 7; round++) {
        figures.push(await visit(browser, `${site.address}/figure.html`, network))
        measures.push(await visit(browser, `${site.address}/measure.html`, network))
      }
      const [time, measure] = [figures, measures].map(all => median(all.map(each => each.time)))
      ratio(`first figure / JSXGraph’s: ${network.name}`, time, measure, 1)
      // Sizes are told once, for the first network; the comparison is by identity, so this must be
      // the same object.
      if (network !== networks[0]) continue
      // Takes the first of the seven visits only.
      const said = ([{ requests, bytes }]: typeof figures) =>
        `${requests} requests, ${Math.round(bytes / 1000)} kB`
      console.log(`    ${said(figures)}; JSXGraph ${said(measures)}`)
    }
  } finally {
    await browser.close()
    site.close()
  }
}

// Without a browser the bench says so and ends without an error.
if (findBrowser() === null) console.log('  the first figure needs Chromium: see KORVANTIX_BROWSER')
else {
  const folder = mkdtempSync(join(tmpdir(), 'korvantix-'))
  try {
    await compare(folder)
  } finally {
    rmSync(folder, { recursive: true })
  }
}
