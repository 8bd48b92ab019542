// A page on which a tool lays out what the program draws, to be judged side by side.
import { launchOptions } from './browser.mjs'
import { installPackages, root } from './install.mjs'

installPackages()
const { createServer } = await import('vite')
const { chromium } = await import('playwright-core')

/** Opens a page of a width with some HTML, which can import the program's sources. */
export async function openSheet(width, html = '<main></main>') {
  const server = await createServer({ root, logLevel: 'error', server: { port: 0 } })
  await server.listen()
  const browser = await chromium.launch(launchOptions())
  const page = await browser.newPage({ viewport: { width, height: 400 } })
  page.on('pageerror', error => console.error(error.message))
  await page.goto(server.resolvedUrls.local[0], { waitUntil: 'commit' })
  await page.setContent(html)
  const close = async () => {
    await browser.close()
    await server.close()
  }
  return { page, close }
}
