import { afterEach, expect, test, vi } from 'vitest'
import { operations } from '../../api/operations'
import { base64Decode, base64Encode } from '../../kernel/base/figureCode'
import type { CKorvantixDoc } from '../../kernel/figure/CKorvantixDoc'
import type { KvxAppLecteur } from '../../player/KvxAppLecteur'
import { kvxLoad } from '../../player/kvxLoad'
import { changesWhenReopened } from '../../player/reopened'
import type { KvxApp } from '../KvxApp'
// Here already, these open their dialogs at once, and not during the next step.
import '../exports/exports'
import '../optionsDialog'
import { type Habits, randomSteps, type Step } from './acts'
import { call, pageHabits } from './hostPage'
import { habits, perform, settled } from './randomUser'
import { scriptable } from './scripts'
import { start } from './starts'

const { VITE_SOAK = '' } = import.meta.env as Record<string, string>
/** Among all other tests it is soon done. */
const isBrief = VITE_SOAK === ''
/** Seeds by number, or for how many minutes to go on with new ones. */
const asked = /^(\d+)m$/.exec(VITE_SOAK)
const seeds = asked || isBrief ? [1, 2, 3, 4] : VITE_SOAK.split(',').map(Number)
const until = asked ? performance.now() + 60_000 * Number(asked[1]) : 0
const firstNew = Date.now() % 1_000_000

// What is put on top is so until the next display only.
const passing = /^(get|sleep|displayOnTop)/
scriptable.push(...Object.entries(operations).filter(([name]) => !passing.test(name)))

let container: HTMLElement | null = null
afterEach(() => container?.remove())

/** What the user has saved; the last file is chosen when one is wanted. */
let saved: File | null = null

function chooseLastFile(chooser: HTMLInputElement): void {
  const isWanted = saved !== null && chooser.accept.includes(saved.name.split('.')[1])
  const files = new DataTransfer()
  if (isWanted) files.items.add(saved as File)
  chooser.files = files.files
  chooser.dispatchEvent(new Event(isWanted ? 'change' : 'cancel'))
}

/** What went wrong since the last look. */
const trouble: string[] = []
const timers = new Set<unknown>()

function tell(error: Error): void {
  trouble.push(String(error.stack))
}

function watch(): void {
  const { setInterval: begin, clearInterval: end } = window
  window.setInterval = ((...given: Parameters<typeof setInterval>) => {
    const timer = begin(...given)
    timers.add(timer)
    return timer
  }) as typeof setInterval
  window.clearInterval = ((timer?: number) => {
    timers.delete(timer)
    end(timer)
  }) as typeof clearInterval
  for (const way of ['error', 'warn'] as const)
    vi.spyOn(console, way).mockImplementation((...said) => {
      const text = said.map(each => (each as Error)?.stack ?? String(each)).join(' ')
      // Pages are exported with the built program, which is not here; some orders and names are none.
      if (!/korvantix.classic.js|Reclassifying|Il y a :/.test(text)) trouble.push(text)
    })
  vi.spyOn(window, 'prompt').mockReturnValue('4')
  const { click } = HTMLElement.prototype
  HTMLElement.prototype.click = function (this: HTMLElement) {
    if (this instanceof HTMLInputElement && this.type === 'file') chooseLastFile(this)
    else click.call(this)
  }
  window.addEventListener('error', event => trouble.push(event.message))
  window.addEventListener('unhandledrejection', ({ reason }) => tell(reason))
}

interface Failure {
  /** What was done, the last thing last. */
  readonly story: readonly string[]
  readonly wrong: string
}

/** Somebody who does things with a figure. */
interface Life {
  readonly doc: CKorvantixDoc
  /** Does one thing, and tells what. */
  act(step: Step): Promise<string>
  /** What is not as it must be after some of them. */
  inspect(): Promise<string | null>
}

/** What the figure shows that is not so. */
async function untrue(doc: CKorvantixDoc): Promise<string | null> {
  const { macroEnCours, macrosActives, passagers } = doc.listePr
  // What moves, blinks or is uncovered for a time is in no file.
  if (macroEnCours !== null || macrosActives.size + passagers.size > 0) return null
  if (doc.masquesVisibles) return null
  const [change] = await changesWhenReopened(doc)
  return change ? `opened anew it differs, ${change}` : null
}

/** Some classes that are there for others to build on have no numbers of their own. */
const drawsNumbers = ({ svg }: KvxApp) => !/NaN|undefined|Infinity/.test(svg.innerHTML)

/** The user of an editor. */
async function user(place: HTMLElement, fig: string): Promise<Life> {
  const options = {
    language: 'en',
    pointsAuto: true,
    zoomOnWheel: true,
    loadApi: true,
    // Other figures than this one are not the business of a random user.
    newFig: false,
    open: false,
    save: false,
    fig,
  }
  const app = await kvxLoad(place, { width: 900, height: 600, idSvg: 'soak' }, options)
  if (!app) throw new Error('no editor')
  app.host = {
    asksName: true,
    async save(name, content) {
      saved = new File([content], name)
    },
  }
  let first = app.getBase64Code()
  const isSound = drawsNumbers(app)
  return {
    get doc() {
      return app.doc
    },
    async act(step) {
      // The history is held against this figure in the words that formulas have in English.
      if (step[0] === 'reopen') await speakEnglish(app)
      const done = await perform(app, step)
      if (done === 'reopen') first = app.getBase64Code()
      return done
    },
    inspect: async () => (isSound && !drawsNumbers(app) ? 'NaN is drawn' : inspect(app, first)),
  }
}

/** A page with a figure in it. */
async function page(place: HTMLElement, fig: string): Promise<Life> {
  const options = { language: 'en', fig, isEditable: false, loadApi: true }
  const app: unknown = await kvxLoad(place, { width: 900, height: 600, idSvg: 'soak' }, options)
  const player = app as KvxAppLecteur
  const [doc] = player.docs
  return {
    doc,
    act: step => call(player, doc.idDoc, step),
    async inspect() {
      const code = doc.getBase64Code()
      if (player.createList(code).documentProprietaire?.getBase64Code() !== code)
        return 'read, it is written differently'
      return trouble.length > 0 ? trouble.join('\n') : null
    },
  }
}

async function closeDialogs(app: KvxApp): Promise<void> {
  while (app.dlg.length > 0) await perform(app, ['answer', 0.5, 0.99])
}

/** Another language waits for dialogs to be answered, and on a busy machine one opens late. */
async function speakEnglish(app: KvxApp): Promise<void> {
  let isDone = false
  const done = app.setLanguage('en').finally(() => {
    isDone = true
  })
  while (!isDone) {
    await closeDialogs(app)
    await settled(app)
  }
  await done
}

/** Holds the figure against its own history and file. */
async function inspect(app: KvxApp, first: string): Promise<string | null> {
  await closeDialogs(app)
  // Formulas are kept in the words of the language; another one may still be on its way.
  await speakEnglish(app)
  app.activeOutilCapt()
  await settled(app)
  app.getResult()
  const last = app.doc.getBase64Code()
  if (last !== base64Encode(app.gestionnaire.etat)) return 'a tool left something behind'
  if (timers.size > 0) return `${timers.size} timers go on`
  const draws = String(app.gestionnaire.presentDraws())
  let undone = 0
  for (; app.gestionnaire.annulationPossible(); undone++) {
    if (undone > 50) return `undo does nothing (${app.gestionnaire.labels.undo})`
    await closeDialogs(app)
    app.annule()
  }
  await app.ready()
  // The language that was picked in the options is saved with the figure, and no step of its history.
  const begun = Object.assign(app.lit(base64Decode(first)), { language: app.doc.language })
  if (undone < 50 && app.doc.getBase64Code() !== begun.getBase64Code())
    return 'undone, it is not the first figure'
  for (; undone > 0; undone--) {
    await closeDialogs(app)
    app.refait()
  }
  await app.ready()
  if (app.doc.getBase64Code() !== last) return 'redone, it is not the last figure'
  if (String(app.gestionnaire.presentDraws()) !== draws) return 'redone, it has other random values'
  const again = app.lit(app.gestionnaire.etat).getBase64Code()
  if (again !== last) return 'read, it is written differently'
  return trouble.length > 0 ? trouble.join('\n') : untrue(app.doc)
}

const isPage = (seed: number) => seed % 3 === 0

/** Lives through some steps; null when all is well to the end. */
async function live(
  seed: number,
  steps: readonly Step[],
  every = Number.POSITIVE_INFINITY,
): Promise<Failure | null> {
  container?.remove()
  container = document.createElement('div')
  document.body.append(container)
  const life = await (isPage(seed) ? page : user)(container, start(seed))
  trouble.length = 0
  timers.clear()
  saved = null
  const story: string[] = []
  for (const [i, step] of steps.entries()) {
    story.push((await life.act(step).catch(tell)) ?? step[0])
    let wrong = await untrue(life.doc).catch(error => String(error.stack))
    const isTime = (i + 1) % every === 0 || i + 1 === steps.length || trouble.length > 0
    if (wrong === null && isTime) wrong = await life.inspect().catch(error => error.stack)
    if (wrong !== null) return { story, wrong }
  }
  return null
}

/** What a failure is about, in its first words: on the way to it there can be others. */
const kindOf = ({ wrong }: Failure) => (wrong.match(/[a-z]{3,}/gi) ?? []).slice(0, 5).join()

/** Leaves out what is not needed for a failure, larger pieces first. */
async function shortest(seed: number, steps: readonly Step[], failure: Failure): Promise<Failure> {
  let [kept, found] = [steps.slice(0, failure.story.length), failure]
  const end = performance.now() + 30_000
  for (let size = Math.ceil(kept.length / 2); size >= 1; size = size === 1 ? 0 : (size + 1) >> 1)
    for (let from = 0; from < kept.length && performance.now() < end; ) {
      const fewer = [...kept.slice(0, from), ...kept.slice(from + size)]
      const now = await live(seed, fewer)
      if (now === null || kindOf(now) !== kindOf(failure)) from += size
      else [kept, found] = [fewer.slice(0, now.story.length), now]
    }
  return found
}

test(
  'whatever somebody does, the figure can be undone, redone, saved and opened',
  async () => {
    watch()
    /** One for each kind: seeds that come upon the same again would take as long to shorten. */
    const failures = new Map<string, string>()
    for (let i = 0; i < seeds.length || performance.now() < until; i++) {
      const seed = asked ? firstNew + i : seeds[i]
      const ways: Habits = isPage(seed) ? pageHabits : habits
      const steps = randomSteps(seed, isBrief ? 80 : 120, ways)
      const failure = await live(seed, steps, 15)
      if (failure === null || failures.has(kindOf(failure))) continue
      const { story, wrong } = await shortest(seed, steps, failure)
      const told = [`Seed ${seed}, the shortest way there:`, ...story, wrong].join('\n')
      failures.set(kindOf(failure), told)
    }
    expect([...failures.values()].join('\n\n')).toBe('')
  },
  isBrief ? undefined : 3_600_000,
)
