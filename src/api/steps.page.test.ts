/*
 * Plays programs with pauses in a page that holds a player, not an editor, and checks what is on
 * the screen while each pause lasts. One list of steps is filmed twice, once awaiting each pause
 * and once calling everything in a row, and both films must agree. The other tests cover a user
 * who drags or presses a button while steps are held back, a repeating timer button, and several
 * figures in one page.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { dragPoint } from '../player/drag'
import { kvxLoad } from '../player/kvxLoad'
import { changesWhenReopened } from '../player/reopened'
import type { ScriptedPlayer } from '../player/scripting'

// Also restores setTimeout if film() stops before its own mockRestore, and removes the containers,
// which the tests leave in the page.
afterEach(() => {
  vi.restoreAllMocks()
  document.body.replaceChildren()
})

/** What a program does, from one pause to the next. */
const steps: readonly ((app: ScriptedPlayer) => void)[] = [
  app => {
    app.addFreePoint(1, 1, 'A')
    app.addFreePoint(3, 2, 'B')
    app.addSegment({ a: 'A', b: 'B', tag: 'ab' })
  },
  app => {
    app.setFreePointPosition('A', 100, 200)
    app.setColor('ab', 'red')
  },
  app => {
    app.addCalc('k', '2')
    app.addLatex('\\frac{\\Val{k}}{3}', 2, 4)
    app.addSurface({ edge: app.addCircleOA({ o: 'A', a: 'B', tag: 'circle' }), fillStyle: '/' })
  },
  app => {
    // The formula of the step before shows k, so it has to change from 2/3 to 7/3.
    app.giveFormulaTo('k', '7')
    app.setHidden('B')
  },
  app => {
    app.setVisible('B')
    app.setMarked('A')
    app.activateTraceMode(true)
  },
  app => app.setFreePointPosition('A', 150, 150),
  app => {
    const a = app.getPointByName('A')
    // Moves the point through its own method, not an operation; the call after it is there for
    // what depends on A, such as the segment and the circle.
    a.placeEn(170, 130)
    app.updateDependantDisplay(a)
  },
  app => app.addVariable('v', 5, 0, 10, 1, true),
  // Its trace goes.
  app => app.reDisplay(),
  app => app.zoomFig(0, 0, 1.5),
  app => app.activateTraceMode(false),
  app => app.reclassMax('ab'),
  app => {
    // There is nothing behind it any more.
    app.deleteAfter('ab')
    app.setColor('ab', 'green')
  },
  app => app.deleteElt('circle'),
  app => app.setLinkPointPoint('B', 'A'),
  app => app.deleteElt('A'),
]

/** All that can be seen, in its order. */
function picture(svg: SVGElement): string[] {
  // Groups without content draw nothing, so they may differ between films.
  const seen = [...svg.querySelectorAll('*')].filter(e => e.localName !== 'g' || e.firstChild)
  return seen.map(element => {
    // Ids and names can differ between two figures of one page that look the same.
    const attributes = [...element.attributes].filter(({ name }) => !/^(id|name)$/.test(name))
    const looks = attributes.map(({ name, value }) => `${name}=${value}`).join(' ')
    // Text is taken from elements without child elements only, as an outer one would repeat it.
    // Hatch references lose their numbering: url(#a-hatch3) becomes url(hatch).
    return `${element.localName} ${looks} ${element.firstElementChild ? '' : element.textContent}`
      .replace(/#?[\w-]*hatch[\d-]+/g, 'hatch')
      .trim()
  })
}

/** What is on the screen during each pause. */
async function film(waits: boolean): Promise<string[][]> {
  const container = document.createElement('div')
  document.body.append(container)
  const options = { isEditable: false, loadApi: true, figRef: 'figRepOrthonorm' } as const
  const app = (await kvxLoad(container, { width: 600, height: 400 }, options)) as ScriptedPlayer
  const shots: string[][] = []
  // Kept before the spy replaces it, since the mock still has to start real timers.
  const { setTimeout } = window
  const timer = vi.spyOn(window, 'setTimeout').mockImplementation(((run: () => void, ms = 0) => {
    // sleep counts in seconds, so sleep(0.05) is recognised by its 50 ms timer; the shot shows the
    // screen as the pause begins.
    if (ms === 50) shots.push(picture(app.docs[0].svg as SVGElement))
    return setTimeout(run, ms)
  }) as typeof setTimeout)
  for (const step of steps) {
    step(app)
    const paused = app.sleep(0.05)
    // Without waiting, the next step is called while the pause still runs, and the player has to
    // hold its effect back.
    if (!waits) continue
    await paused
    expect(await changesWhenReopened(app.docs[0])).toEqual([])
  }
  // In the film that does not wait, held back steps play out here, so the spy may be removed only
  // afterwards.
  await app.ready()
  timer.mockRestore()
  return shots
}

test('each step of a program is seen, whether it waits or not', async () => {
  const expected = await film(true)
  // Every pause must give a different picture; a step that changes nothing visible would make the
  // comparison below say less.
  expect(new Set(expected.map(String)).size).toBe(steps.length)
  expect(await film(false)).toEqual(expected)
})

test('what the user drags is seen at once, and ends steps that would show it where it was', async () => {
  const container = document.createElement('div')
  document.body.append(container)
  const options = { isEditable: false, loadApi: true, figRef: 'figVide' } as const
  const app = (await kvxLoad(container, { width: 600, height: 400 }, options)) as ScriptedPlayer
  const [a, b] = [app.addFreePoint(100, 100, 'A'), app.addFreePoint(200, 100, 'B')]
  // Not awaited: each minute-long pause holds back the colour that follows while the test goes on.
  app.sleep(60)
  app.setColor('B', 'red')
  app.sleep(60)
  app.setColor('B', 'blue')
  await expect.poll(() => b.g?.isConnected).toBe(true)
  // Tells whether the drawn point changed at once, before anything is awaited.
  const drag = (point: typeof a) => {
    const before = point.g.outerHTML
    dragPoint(point).moveTo({ x: 150, y: 250 })
    return point.g.outerHTML !== before
  }
  const black = b.g.outerHTML
  expect(drag(a)).toBe(true)
  // Dragging A does not bring forward the waiting colours of B.
  expect(b.g.outerHTML).toBe(black)
  // It can be taken where it is seen, not where a later step will show it.
  app.setFreePointPosition('B', 500, 300)
  expect(b.distancePoint(200, 100, true)).toBeCloseTo(0)
  drag(b)
  // Dragging B ends the pauses, so this does not take two minutes. The held back move to 500, 300
  // does not win over the drag: B stays at 150, 250.
  await app.ready()
  expect(b.distancePoint(150, 250, true)).toBe(0)
  app.addZoomButtons(2)
  app.sleep(60)
  app.setColor('B', 'green')
  app.sleep(60)
  // Searched afresh on each poll, because the button may not be drawn yet.
  const button = () =>
    [...container.querySelectorAll('text')].find(({ textContent }) => textContent === 'Zoom +')
  await expect.poll(button).toBeDefined()
  button()?.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }))
  await app.ready()
  expect(await changesWhenReopened(app.docs[0])).toEqual([])
})

test('a program repeats something from one press of its button to the next, and no longer than its figure', async () => {
  const container = document.createElement('div')
  document.body.append(container)
  const options = { isEditable: false, loadApi: true, figRef: 'figVide' } as const
  const app = (await kvxLoad(container, { width: 600, height: 400 }, options)) as ScriptedPlayer
  // Only intervals are faked; setTimeout stays real, so that awaiting ready() does not hang on a
  // clock the test has to advance.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  const repeated = vi.fn()
  const button = app.addTimerButton(repeated, 2)
  await app.ready()
  const timesAfterPress = () => {
    button.g.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }))
    vi.advanceTimersByTime(7000)
    return repeated.mock.calls.length
  }
  // With a period of 2 seconds, 7 seconds hold ticks at 2, 4 and 6. The first press starts them
  // (3), the second stops them (still 3), the third starts them again (6).
  expect([timesAfterPress(), timesAfterPress(), timesAfterPress()]).toEqual([3, 3, 6])
  // The third press left the interval running, so setting the figure anew has to clear it.
  await app.setFig({ id: app.docs[0].idDoc })
  expect(vi.getTimerCount()).toBe(0)
  vi.useRealTimers()
})

test('a program draws in each of the figures of its page', async () => {
  const [container, beside] = [0, 1].map(() => document.createElement('div'))
  document.body.append(container, beside)
  const options = {
    isEditable: false,
    loadApi: true,
    figRef: 'figVide',
    decimalDot: false,
    zoomOnWheel: true,
  } as const
  const app = (await kvxLoad(container, { width: 600, height: 400 }, options)) as ScriptedPlayer
  const [first] = app.getDocsIds()
  const sizes = () =>
    [...document.querySelectorAll('svg[id]')].map(({ clientWidth, clientHeight }) => [
      clientWidth,
      clientHeight,
    ])
  const circles = () => [container, beside].map(place => place.querySelectorAll('circle').length)
  app.addFreePoint(100, 100, 'A')
  // A new id adds a second figure and makes it the one that operations act on, as getFigDim shows.
  await app.setFig({ container: beside, id: 'second', width: 300, height: 200 })
  expect(app.getFigDim()).toEqual([300, 200])
  for (const x of [50, 90]) app.addFreePoint(x, 100)
  app.addCalc('k', '1/2')
  app.addText('#Val(k)', 50, 50)
  await app.ready()
  // The first figure keeps its one point and the second has two; with decimalDot off, 1/2 is shown
  // as 0,5.
  expect([circles(), beside.textContent]).toEqual([[1, 2], expect.stringContaining('0,5')])

  app.setApiDoc(first)
  app.setFreePointPosition('A', 120, 130)
  app.addFreePoint(200, 200, 'B')
  await app.ready()
  expect(circles()).toEqual([2, 2])
  expect(() => app.setApiDoc('nowhere')).toThrow('No doc with id nowhere')
  const fig = app.getBase64Code()
  // An id already in use replaces that figure: it takes the code of the first one and the new
  // size, and no third svg appears.
  await app.setFig({ id: 'second', fig, width: 350, height: 250 })
  expect([circles(), sizes()]).toEqual([
    [2, 2],
    [
      [600, 400],
      [350, 250],
    ],
  ])
  // Leaves a single figure without points; as no size is given, it measures 500 by 300.
  await app.setFig({ container, removeAllDoc: true })
  expect([app.docs.length, circles(), app.getFigDim()]).toEqual([1, [0, 0], [500, 300]])
})
