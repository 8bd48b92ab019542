/*
 * Builds the program once into a temporary folder, then tries it in a real browser as host pages
 * would use it. The tests share that folder, one server and one browser, but each opens and closes
 * its own pages. Pages are written beside the built dist folder, so the same relative script
 * address works over the server and from the disk. Errors that such pages report gather in one
 * list, which must be empty after each test. Figures to try are either named by a reference or
 * built here in Node as a code and put into the page's script.
 */
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import {
  type Browser,
  type BrowserContextOptions,
  chromium,
  type Frame,
  type Page,
} from 'playwright-core'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { CFonc } from '../src/calculation/objects/CCalcul'
import { CVariableBornee } from '../src/calculation/objects/CVariableBornee'
import { setBaseTexts } from '../src/kernel/base/texts'
import { CMacroApparition } from '../src/objects/macros/showMacros'
import { CEditeurFormule } from '../src/objects/texts/CEditeurFormule'
import { Recipe } from '../src/player/figures/Recipe'
import type { KvxAppLecteur } from '../src/player/kvxLoad'
import en from '../src/texts/base/en'
import { launchOptions } from './browser.mjs'
import { buildInto, serve } from './site'

// What host pages get is what is tried here: the built program, in a page as they write it.

declare global {
  // The test pages set this on their window. Functions given to evaluate run there but are checked
  // here, so the name must be known as a global.
  var player: KvxAppLecteur
}

const folder = mkdtempSync(join(tmpdir(), 'korvantix-'))
let site: Awaited<ReturnType<typeof serve>>
let browser: Browser

beforeAll(async () => {
  buildInto(join(folder, 'dist'))
  site = await serve(folder)
  browser = await chromium.launch(launchOptions())
})

// The question marks matter when the setup fails halfway: a failed build leaves neither site nor
// browser, and the folder must still be removed.
afterAll(async () => {
  await browser?.close()
  site?.close()
  rmSync(folder, { recursive: true })
})

/** What the pages had to complain about. */
const failed: string[] = []
// Taking the messages out while checking them keeps one test's errors from failing the next. A
// test that expects an error has to empty the list itself before it ends.
afterEach(() => expect(failed.splice(0)).toEqual([]))

/**
 * Writes the page into the shared folder and opens it. The default address is read at each call,
 * when the server already runs. A second page of the same name replaces the first, so a name can
 * be used again once the earlier page is done with.
 */
async function open(
  name: string,
  body: string,
  from = site.address,
  options: BrowserContextOptions = {},
): Promise<Page> {
  // With an icon given as data, the browser asks the server for none. A missing icon would
  // otherwise be reported in the console and fail the test.
  writeFileSync(join(folder, name), `<!doctype html><link rel="icon" href="data:,">${body}`)
  // Touch is on unless the options say otherwise, since they are spread last.
  const page = await browser.newPage({ hasTouch: true, ...options })
  page.on('pageerror', error => failed.push(String(error)))
  page.on('console', message => {
    if (message.type() === 'error') failed.push(message.text())
  })
  // The listeners above must be in place before this, or errors made while the page loads would be
  // missed.
  await page.goto(`${from}/${name}`)
  return page
}

const readme = readFileSync(new URL('../README.md', import.meta.url), 'utf8')
/**
 * The order of the README's HTML blocks counts: the first must load the program as a module, the
 * second by a script tag. Further blocks are ignored. The lazy match stops at the first closing
 * fence, so two blocks never become one.
 */
const [byModule, byScript] = [...readme.matchAll(/```html\n(.*?)```/gs)].map(([, code]) => code)

// The addresses are functions because this table is read while the tests are collected, before the
// setup has given the site a value.
test.each([
  ['by module', byModule, () => site.address],
  ['by script', byScript, () => site.address],
  ['by script from a disk', byScript, () => pathToFileURL(folder).href],
])('the README’s figure is shown %s', async (_, body, from) => {
  const page = await open('readme.html', body, from())
  await page.locator('#figure circle').first().waitFor()
  const { width, height } = (await page.locator('#figure svg').boundingBox()) ?? {}
  expect([width, height]).toEqual([600, 400])
  await page.close()
})

test('the editor comes from a disk as well, into a place that is shown later', async () => {
  // What strangers write in a page cannot tell the program where its files are, nor keep it from its work.
  const names = [
    'currentScript',
    'fonts',
    'getElementById',
    'adoptedStyleSheets',
    'createElementNS',
  ]
  // An image with a name becomes a property of the document and hides the built-in one:
  // document.currentScript is then an img element. The ids in the body likewise become properties
  // of the window, and an id given twice yields a collection there.
  const images = names.map(
    name => `<img name="${name}" src="data:image/gif;base64,R0lGODlhAQABAAAAACw=">`,
  )
  const body = `<a id="kvxFiles"></a><a id="setDocumentDirty"></a>${images.join('')}
    <a id="kvxFiles" name="typesetter/startup.js" href="strange.js"></a>
    <details><summary>Später</summary><div id="main"></div></details>
    <script src="dist/korvantix.classic.js"></script>
    <script>
      kvxLoad('main', { width: 900, height: 600, idSvg: 'edited' }, { language: 'de', fig: '' })
    </script>`
  const page = await open('editor.html', body, pathToFileURL(folder).href)
  // The place is inside closed details, so nothing in it is visible yet. Waiting for a visible
  // path would run into the timeout; being attached is enough.
  await page.locator('#edited svg path').first().waitFor({ state: 'attached' })
  await page.getByText('Später').click()
  await page.getByRole('button', { name: 'Rückgängig' }).first().waitFor()
  const width = async () => (await page.locator('#edited').boundingBox())?.width
  // The editor started in a place without any size. Once the details are open it must find its
  // width, which can take a few frames, hence the polling.
  await expect.poll(width).toBeGreaterThan(500)
  await page.close()
})

test('who reads a page on a phone stays at the line when the address bar comes and goes or the phone is turned', async () => {
  const text = `<p>${'Drag the point and tell what you see. '.repeat(12)}</p>`
  const body = `<meta name="viewport" content="width=device-width">
    ${`${text}<figure><div class="place"></div></figure>${text}`.repeat(6)}
    <script src="dist/korvantix.classic.js"></script>
    <script>
      const given = { isEditable: false, figRef: 'fig0' }
      const load = place => kvxLoad(place, { width: 800, height: 400 }, given)
      const coming = Promise.all([...document.querySelectorAll('.place')].map(load))
    </script>`
  const page = await open('read.html', body, site.address, {
    isMobile: true,
    viewport: { width: 390, height: 664 },
  })
  // A const at the top of a classic script is no property of the window, but an expression given
  // as a string can reach it. The empty then drops the players, which need not be sent back to
  // Node.
  await page.evaluate('coming.then(() => {})')
  // Each of the six repeats holds two paragraphs, so index 7 is the second one of the fourth
  // repeat. Four figures stand above it, and any change of their height would push it away.
  const read = page.locator('p').nth(7)
  await read.evaluate(line => {
    line.scrollIntoView()
    // The paragraph's top now stands 100 pixels below the window's top, the number that is checked
    // from here on.
    scrollBy(0, -100)
  })
  const top = async () => Math.round((await read.boundingBox())?.y ?? 0)
  // Only the height changes, as when an address bar goes, so the line must come back to exactly
  // 100.
  await page.setViewportSize({ width: 390, height: 720 })
  await expect.poll(top).toBe(100)
  // Turning changes the width, and with it the height of the figures above the line. After turning
  // back, a shift of less than 20 pixels is accepted.
  await page.setViewportSize({ width: 844, height: 390 })
  await page.setViewportSize({ width: 390, height: 720 })
  await expect.poll(async () => Math.abs((await top()) - 100)).toBeLessThan(20)
  await page.close()
})

test('the editor fills a window that was maximised while it was coming', async () => {
  const page = await browser.newPage()
  const maximised = { width: 1300, height: 800 }
  // Holds back the editor's file until something stands in its place, and enlarges the window in
  // between. The resize thus falls after the start and before the editor can run, without relying
  // on timing.
  await page.route(/KvxApp-/, async route => {
    await page.locator('#main *').first().waitFor({ state: 'attached' })
    await page.setViewportSize(maximised)
    await route.continue()
  })
  await page.goto(`${site.address}/dist/index.html`)
  await expect.poll(() => page.locator('.kvxEditor').boundingBox()).toMatchObject(maximised)
  await page.close()
})

test('the editor’s own page keeps what its user chooses, and an address comes before that', async () => {
  const page = await browser.newPage({ locale: 'en' })
  const address = `${site.address}/dist/index.html`
  // Gives the attribute as text, so 'true' and 'false' are compared as strings, and null would
  // mean that the button has no such state.
  const isOn = (name: string) => page.getByRole('button', { name }).getAttribute('aria-pressed')
  const lens = 'Magnifying glass while dragging'
  await page.goto(address)
  expect([await isOn('Create points automatically'), await isOn(lens)]).toEqual(['true', 'false'])
  await page.getByRole('button', { name: lens }).click()
  await page.reload()
  expect(await isOn(lens)).toBe('true')

  // Typed in the place of the one before.
  const recipe = new Recipe()
  // The point is hidden, and the button added next is what shows it.
  const listeAssociee = [recipe.point(200, 300, { masque: true })]
  recipe.add(CMacroApparition, { intitule: '#Solution#', listeAssociee })
  // Only the part after the hash differs from the open address, so the browser does not load the
  // page anew. The running page has to notice the change, which is why the exercise is waited for
  // before the button is read.
  await page.goto(`${address}#useLens=false&fig=${recipe.code()}`)
  await page.locator('.kvxExercise').waitFor()
  // The choice kept from before was 'true', so 'false' can only come from the address.
  expect(await isOn(lens)).toBe('false')
  // A teacher tries it, and wants no file.
  await page.keyboard.press('Control+S')
  await page.getByRole('dialog').getByText('No object').waitFor()
  await page.close()
})

test('styles keep their weight: on a phone the options stand below one another', async () => {
  const page = await browser.newPage({ viewport: { width: 390, height: 760 }, locale: 'en' })
  await page.goto(`${site.address}/dist/index.html`)
  await page.getByRole('button', { name: 'Options' }).click()
  const part = page.locator('dialog section').first()
  // The window is 390 pixels wide. Two parts of more than 300 could not stand side by side in it,
  // so this width proves that they are stacked.
  await expect.poll(async () => (await part.boundingBox())?.width).toBeGreaterThan(300)
  await page.close()
})

test('formulas are typeset in a page that has a MathJax of its own, and the program twice', async () => {
  // Each editor brings its own script tag, so a page with two of them runs the whole program
  // twice.
  const editor = (id: string) =>
    `<div id="${id}"></div><script src="dist/korvantix.classic.js"></script>
    <script>kvxLoad('${id}', { width: 700, height: 300 }, { fig: '' })</script>`
  const body = `<script>MathJax = { version: 'own' }</script>${editor('one')}${editor('two')}`
  const page = await open('twice.html', body)
  // Typeset formulas are drawings inside the figure's drawing, hence the nested svg. Both ids are
  // tried, as the second run of the program could spoil the first.
  for (const id of ['one', 'two'])
    await page.locator(`#${id} .figure svg svg path`).first().waitFor({ state: 'attached' })
  // The page's own object must come out as it went in, with nothing added by the program.
  expect(await page.evaluate('MathJax')).toEqual({ version: 'own' })
  await page.close()
})

test('what a page throws away without a word does not stay in its memory', async () => {
  const body = `<div id="place"></div><script src="dist/korvantix.classic.js"></script>
    <script>
      const load = async options => {
        const inside = document.getElementById('place').appendChild(document.createElement('div'))
        const size = { width: 700, height: 300 }
        return new WeakRef(await kvxLoad(inside, size, { figRef: 'fig0', ...options }))
      }
      const ways = [{}, { isEditable: false, loadApi: true }, { loadJavascript: true }]
      Promise.all(ways.map(load)).then(async all => {
        window.all = all
        document.getElementById('place').remove()
        document.body.id = 'ready'
      })
    </script>`
  const page = await open('memory.html', body)
  await page.locator('#ready').waitFor({ state: 'attached' })
  // Garbage can be collected on demand only through Chromium's own protocol. The page keeps mere
  // weak references, which still answer until a collection has run.
  const devtools = await page.context().newCDPSession(page)
  // A hint of the editor has some seconds to be read.
  const isThere = async () => {
    await devtools.send('HeapProfiler.collectGarbage')
    return await page.evaluate('all.map(each => each.deref() !== undefined)')
  }
  // Each round collects again, as an object may be held for a while by a timer. The three results
  // belong to the editor, the figure with its API and the figure with JavaScript, in that order.
  await expect.poll(isThere, { interval: 500 }).toEqual([false, false, false])
  await page.close()
})

/** A point to drag, a button that shows another, a variable with its panel, a formula to be typed. */
function exercise(): string {
  setBaseTexts(en)
  const recipe = new Recipe()
  recipe.point(100, 300, { nom: 'P', tag: 'P' })
  const hidden = recipe.point(200, 300, { tag: 'Q', masque: true })
  recipe.add(CMacroApparition, { xNom: 20, yNom: 20, intitule: 'Show', listeAssociee: [hidden] })
  recipe.add(CVariableBornee, { nomCalcul: 'a', valeur: 3, dialogueAssocie: true })
  // With a = 3, f(x) is 3x and b below starts at f(2) = 6. Typing 5*x makes b 10 whatever a is;
  // had the typing been lost, raising a to 4 would give 8 instead.
  const calculAssocie = recipe.add(CFonc, { nomCalcul: 'f', chaineCalcul: 'a*x' })
  recipe.add(CEditeurFormule, { calculAssocie, xNom: 200, yNom: 100, affichageFormule: true })
  recipe.calculation('b', 'f(2)')
  return recipe.code()
}

/** Lines that many style sheets begin with, and some that only a few have. */
const reset = `
  .reset, .reset * { margin: 0; padding: 0; box-sizing: border-box; line-height: 2 }
  .reset { width: 500px; font: italic bold 20px serif; letter-spacing: 3px; text-transform: uppercase }
  .reset img, .reset svg, .reset video { display: block; max-width: 100%; height: auto }
  .reset input[type] { width: 100%; padding: 15px; border: 0; font: inherit; color: #fff; background: #333 }`

/**
 * Every load overwrites window.player, so the last one to finish stays there. Code that reads a
 * figure therefore passes the figure's id along. The figure's code stands between single quotes
 * and must contain none.
 */
const script = `<script src="dist/korvantix.classic.js"></script>
  <script>
    const load = async (place, idSvg) => {
      const options = { isEditable: false, language: 'en', fig: '${exercise()}' }
      window.player = await kvxLoad(place, { width: 600, height: 400, idSvg }, options)
    }
  </script>`

const places = `<style>${reset}</style>
  <details><summary>Later</summary><div id="hidden"></div></details>
  <div id="narrow" style="width: 360px" draggable="true"></div>
  <div class="reset"><div id="reset"></div></div>
  <div id="shadow"></div>
  <iframe width="640" height="440" src="frame.html"></iframe>
  <div><div id="moved"></div></div><section></section>
  ${script}
  <script>
    const inside = document.createElement('div')
    document.getElementById('shadow').attachShadow({ mode: 'open' }).append(inside)
    const ids = ['hidden', 'narrow', 'reset', 'moved']
    const loads = [load(inside, 'figure-shadow'), ...ids.map(id => load(id, 'figure-' + id))]
    loads[2].then(() => {
      document.title = document.getElementById('figure-narrow').getBoundingClientRect().width
    })
    Promise.all(loads).then(() => {
      document.querySelector('details').open = true
      document.querySelector('section').append(document.getElementById('moved'))
      document.body.id = 'ready'
    })
  </script>`

/** Types a formula, presses buttons and drags the point, as a pupil does; gives what has become of it. */
async function use(page: Page, frame: Frame, id: string) {
  // Also finds the figure in the shadow tree, since Playwright's selectors look into open ones.
  const svg = frame.locator(`svg#${id}`)
  await svg.getByRole('textbox', { name: 'f' }).click()
  // Selects the old formula, so that what is typed replaces it instead of being added to it.
  await page.keyboard.press('Control+A')
  await page.keyboard.type('5*x')
  await page.keyboard.press('Enter')
  await svg.getByRole('button', { name: 'a +' }).click()
  const box = (await svg.boundingBox()) as { x: number; y: number; width: number; height: number }
  // Below a small figure, there can be more than that.
  const at = (...place: [number, number]) =>
    place.map((part, i) => [box.x, box.y][i] + (part * box.width) / 600) as [number, number]
  // Presses the button that shows the hidden point; its corner is at (20, 20).
  await page.mouse.click(...at(40, 30))
  await page.mouse.move(...at(100, 300))
  await page.mouse.down()
  await page.mouse.move(...at(150, 240))
  await page.mouse.up()
  return await frame.evaluate(async id => {
    // Values are read only after the figure has dealt with the input above.
    await player.ready()
    const { x, y } = player.getPointPosition(id, 'P') ?? { x: 0, y: 0 }
    const isShown = player.getSVGElement(id, '#Q')?.localName === 'circle'
    const [a, b] = [player.valueOf(id, 'a'), player.valueOf(id, 'b')]
    return { a, b, isShown, x: Math.round(x), y: Math.round(y) }
  }, id)
}

test('a figure can be used wherever a page puts it', async () => {
  // Has to exist before the page is opened, because its iframe asks for this file.
  writeFileSync(
    join(folder, 'frame.html'),
    `<!doctype html><div id="framed"></div>${script}<script>load('framed', 'figure-framed')</script>`,
  )
  const page = await open('places.html', places)
  await page.locator('#ready').waitFor()
  // The page wrote the narrow figure's width into its title: 600 was asked for, but its place
  // leaves 360.
  expect(await page.title()).toBe('360')
  const [main, framed] = page.frames()
  for (const place of ['hidden', 'narrow', 'reset', 'shadow', 'moved', 'framed']) {
    const frame = place === 'framed' ? framed : main
    const result = await use(page, frame, `figure-${place}`)
    // One press on 'a +' turns 3 into 4, f(2) is 5 × 2 = 10, and the point is where it was
    // dropped. These are the figure's own units, so the result is the same at any size on the
    // screen.
    expect(result, place).toEqual({ a: 4, b: 10, isShown: true, x: 150, y: 240 })
  }
  await page.close()
})

test.each(['block', 'inline-block'])('a figure that just fits its %s rests', async display => {
  const body = `<div id="figure" style="display: ${display}; max-width: 100%"></div>
    <script src="dist/korvantix.classic.js"></script>
    <script>kvxLoad('figure', { width: 800, height: 600 }, {
      isEditable: false, figRef: 'figVideUnite' })</script>`
  const page = await open('rest.html', body)
  await page.locator('#figure circle').first().waitFor()
  // A scroll bar can narrow the figure, which makes it lower, so that the bar goes and the figure
  // grows again. That could only happen near one height, so several are tried one by one.
  for (let height = 540; height < 548; height++) {
    await page.setViewportSize({ width: 700, height })
    const widths = await page.evaluate(async () => {
      const seen: number[] = []
      for (let i = 0; i < 20; i++) {
        await new Promise(requestAnimationFrame)
        seen.push(document.querySelector('#figure svg')?.clientWidth ?? 0)
      }
      // The first ten frames may still adapt to the new window. In the last ten, a second width
      // would mean that the figure keeps jumping.
      return new Set(seen.slice(10)).size
    })
    expect(widths).toBe(1)
  }
  await page.close()
})

test('a finger presses what the page listens to, and drags without scrolling or turning a slide', async () => {
  const body = `<div id="figure"></div><div style="height: 3000px"></div>${script}
    <script>
    // Slide programs go on at a swipe. In the figure's own place the page shows what has changed.
    for (const type of ['pointermove', 'touchmove'])
      document.addEventListener(type, () => { document.title += 'swiped' })
    figure.addEventListener('pointermove', () => {
      figure.title = Math.round(player.getPointPosition('touched', 'P').y)
    })
    load('figure', 'touched').then(() => {
      player.addEventListener('touched', '#P', 'click', () => { document.title += 'pressed' })
      player.ready(() => { document.body.id = 'ready' })
    })</script>`
  const page = await open('touch.html', body)
  await page.locator('#ready').waitFor()
  const { x = 0, y = 0 } = (await page.locator('#touched').boundingBox()) ?? {}
  // Playwright's touchscreen can only tap, so the drag is sent through Chromium's protocol.
  const devtools = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...at: readonly number[]) => {
    // The protocol wants no points when the finger is lifted. Otherwise the place is counted from
    // the figure's corner.
    const touchPoints = type === 'touchEnd' ? [] : [{ x: x + at[0], y: y + at[1] }]
    return devtools.send('Input.dispatchTouchEvent', { type, touchPoints })
  }
  await page.touchscreen.tap(x + 100, y + 300)
  await touch('touchStart', 100, 300)
  // Ten steps of 1 to the right and 10 up end at (110, 200). The page is far higher than the
  // window, so a swipe like this would scroll it if the figure let it.
  for (let step = 1; step <= 10; step++) await touch('touchMove', 100 + step, 300 - 10 * step)
  await touch('touchEnd')
  const seen = await page.evaluate(() => {
    const { y = 0 } = player.getPointPosition('touched', 'P') ?? {}
    const { title } = document.getElementById('figure') as HTMLElement
    return [document.title, Math.round(y), title, scrollY]
  })
  // The tap was heard once, and no move reached the document, or 'swiped' would be in the title.
  // The point is at 200, the listener on the figure's place already read 200 during the last move,
  // and the page has not scrolled.
  expect(seen).toEqual(['pressed', 200, '200', 0])
  await page.close()
})

test('a component keeps what it is given, and hears the line that is pressed, not the end that is dragged', async () => {
  // The segment is made from (50, 50) to (250, 50), then its second end is moved to (250, 150)
  // through the component. Player, line and end thus come back wrapped, unless they bear the mark.
  const body = `<meta name="viewport" content="width=device-width"><div id="figure"></div>
    <script src="dist/korvantix.classic.js"></script>
    <script>
      // Frameworks put a stand-in before all that a component holds, unless it bears this mark.
      const held = value => {
        const isLeft = Object(value) !== value || typeof value === 'function' || value.__v_skip
        return isLeft ? value : new Proxy(value, { get: (all, name) => held(all[name]) })
      }
      const options = { isEditable: false, loadApi: true, figRef: 'figVide' }
      kvxLoad('figure', { width: 500, height: 300, idSvg: 'kept' }, options).then(async player => {
        const ends = [player.addFreePoint(50, 50), player.addFreePoint(250, 50)]
        const component = held({ player, ends, line: player.addSegment(...ends) })
        component.player.addEltListener(component.line, 'click', () => { document.title += 'line ' })
        const disc = player.addCircleOA(player.addFreePoint(400, 200), player.addFreePoint(460, 200))
        player.addEltListener(disc, 'click', () => { document.title += ' disc' })
        await player.ready()
        component.player.setFreePointPosition(component.ends[1], 250, 150)
        await player.ready()
        document.body.id = 'ready'
      })
    </script>`
  const page = await open('component.html', body)
  await page.locator('#ready').waitFor()
  const { x = 0, y = 0 } = (await page.locator('#kept').boundingBox()) ?? {}
  // Takes the moved end and brings it back to (250, 50). The line is level again, and this press
  // must not count as one on the line.
  await page.mouse.move(x + 250, y + 150)
  await page.mouse.down()
  await page.mouse.move(x + 200, y + 60, { steps: 3 })
  await page.mouse.move(x + 250, y + 50)
  await page.mouse.up()
  // 6 pixels from the line is near enough to press it, 12 pixels is not. So of these two clicks
  // only the first may be heard.
  await page.mouse.click(x + 150, y + 56)
  await page.mouse.click(x + 150, y + 62)
  // Its centre is dragged, then it is pressed.
  await page.mouse.move(x + 400, y + 200)
  await page.mouse.down()
  await page.mouse.move(x + 400, y + 220, { steps: 3 })
  await page.mouse.up()
  // The centre is now at (400, 220), so this place is about 28 pixels away, well inside a circle
  // of radius 63. A press on the inside counts as well as one on its edge.
  await page.mouse.click(x + 420, y + 200)
  const end = await page.locator('#kept line').first().getAttribute('y2')
  // Each word stands once: a drag taken for a press would have added another. The browser trims
  // the title when it is read, so a single space remains between the words.
  expect([await page.title(), end]).toEqual(['line disc', '50'])
  await page.close()
})

test('a figure whose page gives no size is seen as a whole on a phone', async () => {
  // The empty page gives an address on the server. The content set below keeps that address, and
  // its relative script can be found.
  const page = await open('phone.html', '')
  await page.setViewportSize({ width: 360, height: 640 })
  const { figures } = await import('../src/player/figures/figures')
  await page.setContent(`<meta name="viewport" content="width=device-width"><div id="figure"></div>
    <script src="dist/korvantix.classic.js"></script>
    <script>kvxLoad('figure', {}, { isEditable: false, fig: '${figures.fig3}' })</script>`)
  const names = page.locator('#figure text')
  await names.last().waitFor()
  const boxes = await Promise.all((await names.all()).map(name => name.boundingBox()))
  // Without names the next check would pass on an empty list.
  expect(boxes.length).toBeGreaterThan(2)
  // A name fails if it has no box at all or if its right edge lies beyond the window's 360 pixels.
  expect(boxes.filter(box => !box || box.x + box.width > 360)).toEqual([])
  await page.close()
})

test('a page that the editor exports shows the figure from a disk, without the program beside it', async () => {
  const body = `<div id="main"></div><script src="dist/korvantix.classic.js"></script>
    <script>
      const options = { language: 'en', fig: '${exercise()}' }
      kvxLoad('main', { width: 900, height: 600, idSvg: 'edited' }, options)
    </script>`
  const editor = await open('export.html', body)
  await editor.getByRole('button', { name: 'Export the figure' }).click()
  await editor.getByRole('menuitem', { name: 'Export to PNG', exact: true }).click()
  await editor.getByRole('dialog').getByRole('textbox').fill('slopes')
  // The wait starts before the click and is awaited after it; the other way round, a quick
  // download could be missed.
  const picture = editor.waitForEvent('download')
  await editor.getByRole('button', { name: 'OK', exact: true }).click()
  expect((await picture).suggestedFilename()).toBe('slopes.png')

  await editor.getByRole('button', { name: 'Export the figure' }).click()
  await editor.getByRole('menuitem', { name: 'Export to an HTML page' }).click()
  await editor.getByLabel('Title of the page').fill('Slopes')
  const download = editor.waitForEvent('download')
  await editor.getByRole('button', { name: 'OK', exact: true }).click()
  // A folder of its own, with no dist in it: the exported page can't lean on the built files by a
  // relative address.
  const alone = mkdtempSync(join(tmpdir(), 'exported-'))
  await (await download).saveAs(join(alone, 'Slopes.html'))
  await editor.close()

  const page = await browser.newPage()
  // This page isn't made by open, so its errors must be added to the list here.
  page.on('pageerror', error => failed.push(String(error)))
  await page.goto(pathToFileURL(join(alone, 'Slopes.html')).href)
  await page.getByRole('heading', { name: 'Slopes' }).waitFor()
  // The button belongs to the variable's panel, so finding and pressing it shows that the figure
  // was really drawn.
  await page.getByRole('button', { name: 'a +' }).click()
  await page.close()
  rmSync(alone, { recursive: true })
})

/** A page with a program, and something of its own before it. */
const withProgram = (code: object, own = '') => {
  // JSON can stand as it is in a script. Code that held a closing script tag would end the script
  // too early, so the programs tried here must have none.
  const options = JSON.stringify({ ...code, hideCommands: true, figRef: 'figVideUnite' })
  // The page has names of its own, docs and process, that the program must live with. If the
  // program declared a global docs, the page's const would be an error and fail the test.
  return `<div id="figure"></div>${own}<script src="dist/korvantix.classic.js"></script>
    <script>
      const docs = 'of the page'
      process = { env: {} }
      kvxLoad('figure', {}, ${options})
    </script>`
}

/** What Chrome 109 lacks, which is the last one for many school computers. */
const olderBrowser = `<script>
  for (const name of ['toReversed', 'toSorted', 'toSpliced', 'with']) delete Array.prototype[name]
  for (const name of Object.getOwnPropertyNames(Set.prototype))
    if (/^(difference|intersection|union|symmetric|is)/.test(name)) delete Set.prototype[name]
  delete URL.canParse
</script>`

// The third entry of a case names the files that must not be loaded: JavaScript must do without
// Python's too. The fourth, if there is one, is put into the page before the program.
test.each([
  [
    'JavaScript',
    { javascriptCode: "addFreePoint(100, 100, 'A').setColor('red')" },
    /KvxApp|Console|python/i,
  ],
  ['Python', { pythonCode: "addFreePoint(100, 100, 'A')" }, /KvxApp|Console/i],
  [
    'other Python',
    { pythonCode: "addFreePoint(100, 100, 'A')" },
    /KvxApp|Console/i,
    // The page teaches it, and has an interpreter of its own.
    '<script src="dist/parts/python/interpreter.js"></script>',
  ],
  [
    'Python in an older browser',
    { pythonCode: "import random\naddFreePoint(100, 100, 'A')" },
    /KvxApp|Console/i,
    olderBrowser,
  ],
])(
  'a page’s program brings what it needs, and not the editor: %s',
  async (_, code, others, own = '') => {
    const page = await open('program.html', withProgram(code, own))
    // The label appears only once the page's program has run and made its point.
    await page.locator('#figure text', { hasText: 'A' }).waitFor({ state: 'attached' })
    const loaded = await page.evaluate(() =>
      performance.getEntriesByType('resource').map(({ name }) => name.split('/').pop() ?? ''),
    )
    // Shows that the list of loaded files is filled and the names are cut out rightly. Without it,
    // the next check could pass for having seen nothing.
    expect(loaded).toContainEqual(expect.stringMatching(/^install-/))
    expect(loaded.filter(name => others.test(name))).toEqual([])
    await page.close()
  },
)

test('where the page’s Python is of another version, the figure is there and the console says why', async () => {
  // Stands before the program's script, which thus meets a Python global that it did not make.
  const other = '<script>__BRYTHON__ = { use_VFS: true }</script>'
  const page = await open('program.html', withProgram({ pythonCode: 'print(1)' }, other))
  await page.locator('#figure circle').first().waitFor()
  // The error is expected here, so each try takes the messages out of the list. Left there, they
  // would fail the test in the check that follows it.
  await expect.poll(() => failed.splice(0).join()).toContain('d’une autre version')
  await page.close()
})
