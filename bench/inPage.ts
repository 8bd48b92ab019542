import { chromium } from 'playwright-core'
import { createServer } from 'vite'
import { findBrowser, launchOptions } from '../tools/browser.mjs'
import { ratio } from './measure'

/** Runs the default export of a module in an empty page; null where there is no browser. */
async function inPage<T>(module: string): Promise<T | null> {
  if (findBrowser() === null) {
    console.log(`  ${module} needs Chromium: name it in KORVANTIX_BROWSER`)
    return null
  }
  const server = await createServer({ logLevel: 'error', server: { port: 0 } })
  await server.listen()
  const browser = await chromium.launch(launchOptions())
  try {
    const page = await browser.newPage()
    const address = `${server.resolvedUrls?.local[0]}empty`
    await page.route(address, route => route.fulfill({ contentType: 'text/html', body: '' }))
    await page.goto(address)
    return await page.evaluate<T>(`import('${module}').then(module => module.default())`)
  } finally {
    await browser.close()
    await server.close()
  }
}

/** Prints the ratio of the two times that a module of `bench/page` measures. */
export async function compareInPage(title: string, module: string, target: number): Promise<void> {
  const times = await inPage<{ figure: number; hand: number }>(module)
  if (times !== null) ratio(title, times.figure, times.hand, target)
}
