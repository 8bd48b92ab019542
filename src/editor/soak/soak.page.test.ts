import { afterEach, expect, test, vi } from 'vitest'
import { operations } from '../../api/operations'
import { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import { construit } from '../../editing/userConstructions'
import { base64Encode } from '../../kernel/base/figureCode'
import { CMilieu } from '../../objects/geometry/derivedPoints'
import { CMacroApparition } from '../../objects/macros/showMacros'
import { CEditeurFormule } from '../../objects/texts/CEditeurFormule'
import { figures } from '../../player/figures/figures'
import { frameFigures } from '../../player/figures/frames'
import { Recipe } from '../../player/figures/Recipe'
import { kvxLoad } from '../../player/kvxLoad'
import type { KvxApp } from '../KvxApp'
// Here already, these open their dialogs at once, and not during the next step.
import '../exports/exports'
import '../optionsDialog'
import { perform, randomSteps, type Step, scriptable, settled } from './randomUser'

const { VITE_SOAK = '' } = import.meta.env as Record<string, string>
/** Seeds by number, or for how many minutes to go on with new ones. */
const asked = /^(\d+)m$/.exec(VITE_SOAK)
const seeds = asked || VITE_SOAK === '' ? [1, 2, 3] : VITE_SOAK.split(',').map(Number)
const until = asked ? performance.now() + 60_000 * Number(asked[1]) : 0
const firstNew = Date.now() % 1_000_000

// What is put on top is so until the next display only.
const passing = /^(get|sleep|reclass|displayOnTop)/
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
      // Pages are exported with the built program, which is not here.
      if (!text.includes('korvantix.classic.js')) trouble.push(text)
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

/** A frame, a slider's panel, a formula to type, a button: what users find in figures. */
function workshop(): string {
  const r = frameFigures.orthonormal('degree', { grid: 'dots' })
  const bounds = { valeur: 1, valeurMini: 0, valeurMaxi: 9, valeurPas: 1, dialogueAssocie: true }
  r.add(CVariableBornee, { nomCalcul: 'a', ...bounds })
  r.add(CEditeurFormule, { calculAssocie: r.calculation('b', 'a+1'), xNom: 60, yNom: 80 })
  const hidden = [r.point(420, 380, { nom: 'H', masque: true })]
  r.add(CMacroApparition, { intitule: 'Show', xNom: 60, yNom: 140, listeAssociee: hidden })
  const [a, b] = [r.point(200, 300), r.point(300, 300)]
  r.onLine(r.segment(a, b), 0.3)
  const middle = r.add(CMilieu, { point1: a, point2: b })
  const results = [middle, r.add(CMilieu, { point1: a, point2: middle })]
  const proto = construit(r.list, [a, b], results)
  proto.nom = 'Middles'
  r.doc.tablePrototypes.push(proto)
  return r.code()
}

/** The point between two others is to be constructed. */
function exercise(): string {
  const r = new Recipe()
  const [point1, point2] = [r.point(200, 200, { nom: 'A' }), r.point(400, 200, { nom: 'B' })]
  const target = r.add(CMilieu, { point1, point2, nom: 'M', masque: true })
  r.add(CMacroApparition, { intitule: '#Solution#', listeAssociee: [target] })
  return r.code()
}

/** What a seed begins with: a figure that comes with the program, or a new one, or one of those above. */
function start(seed: number): string {
  const names = Object.keys(figures)
  return [figures[names[seed % names.length]], workshop(), exercise(), ''][seed % 4]
}

async function begin(seed: number): Promise<KvxApp> {
  container?.remove()
  container = document.createElement('div')
  document.body.append(container)
  const options = {
    language: 'en',
    pointsAuto: true,
    zoomOnWheel: true,
    loadApi: true,
    // Other figures than this one are not the business of a random user.
    ...{ newFig: false, open: false, save: false },
    fig: start(seed),
  }
  const app = await kvxLoad(container, { width: 900, height: 600, idSvg: 'soak' }, options)
  if (!app) throw new Error('no editor')
  app.host = {
    asksName: true,
    async save(name, content) {
      saved = new File([content], name)
    },
  }
  return app
}

/** The drawing, without what differs between two displays of one figure. */
async function picture(app: KvxApp): Promise<string> {
  const { svg } = app
  // With the next frame the figure fills the room that the bars now leave; a browser can stop them.
  await Promise.race([new Promise(requestAnimationFrame), new Promise(r => setTimeout(r, 200))])
  await settled(app)
  return [...svg.querySelectorAll('path, line, circle, ellipse, polyline, polygon, text, rect')]
    .filter(
      each =>
        !each.closest('[visibility=hidden], [display=none], defs, .kvxExportFrame, #soakTraces'),
    )
    .map(each => each.outerHTML.replace(/ (id|class|clip-path|fill|style)="[^"]*"/g, ''))
    .join('\n')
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

/** Holds the figure against its own history and file; says what is not as it must be. */
async function inspect(app: KvxApp, first: string): Promise<string | null> {
  await closeDialogs(app)
  // Formulas are kept in the words of the language; another one may still be on its way.
  await speakEnglish(app)
  app.activeOutilCapt()
  await settled(app)
  app.getResult()
  const last = app.doc.getBase64Code()
  if (last !== base64Encode(app.gestionnaire.etat)) return 'a tool left something behind'
  if (/NaN|undefined|Infinity/.test(app.svg.innerHTML)) return 'NaN is drawn'
  if (timers.size > 0) return `${timers.size} timers go on`
  // A formula that was typed in vain is shown, but no part of the figure.
  for (const field of app.listePr.col)
    if (field instanceof CEditeurFormule) field.setEditorValue(field.calculAssocie.chaineCalcul)
  const before = await picture(app)
  let undone = 0
  for (; app.gestionnaire.annulationPossible(); undone++) {
    if (undone > 50) return `undo does nothing (${app.gestionnaire.labels.undo})`
    await closeDialogs(app)
    app.annule()
  }
  await app.ready()
  if (undone < 50 && app.doc.getBase64Code() !== first) return 'undone, it is not the first figure'
  for (; undone > 0; undone--) {
    await closeDialogs(app)
    app.refait()
  }
  await app.ready()
  if (app.doc.getBase64Code() !== last) return 'redone, it is not the last figure'
  const after = await picture(app)
  if (after !== before) {
    const [old, now] = [before, after].map(shapes => new Set(shapes.split('\n')))
    const lost = [...old].find(shape => !now.has(shape))
    const found = [...now].find(shape => !old.has(shape))
    return `redone, it looks different: ${lost?.slice(0, 300)} ${found?.slice(0, 300)} (${app.gestionnaire.labels.undo})`
  }
  const again = app.lit(app.gestionnaire.etat).getBase64Code()
  if (again !== last) return 'read, it is written differently'
  return trouble.length > 0 ? trouble.join('\n') : null
}

/** Lives through some steps; null when all is well to the end. */
async function live(
  seed: number,
  steps: readonly Step[],
  every = Number.POSITIVE_INFINITY,
): Promise<string | null> {
  const app = await begin(seed)
  let first = app.getBase64Code()
  trouble.length = 0
  timers.clear()
  saved = null
  for (const [i, step] of steps.entries()) {
    const done = await perform(app, step).catch(tell)
    if (done === 'reopen') first = app.getBase64Code()
    if ((i + 1) % every !== 0 && i + 1 < steps.length && trouble.length === 0) continue
    const wrong = await inspect(app, first).catch(error => error.stack)
    if (wrong !== null) return `after ${i + 1} steps: ${wrong}`
  }
  return null
}

/** Leaves out what is not needed for a failure, larger pieces first. */
async function shortest(seed: number, steps: readonly Step[]): Promise<readonly Step[]> {
  let kept = steps
  const end = performance.now() + 30_000
  for (
    let size = Math.ceil(kept.length / 2);
    size >= 1;
    size = size === 1 ? 0 : Math.ceil(size / 2)
  )
    for (let from = 0; from < kept.length && performance.now() < end; ) {
      const fewer = [...kept.slice(0, from), ...kept.slice(from + size)]
      if ((await live(seed, fewer)) === null) from += size
      else kept = fewer
    }
  return kept
}

test(
  'whatever somebody does, the figure can be undone, redone, saved and opened',
  async () => {
    watch()
    const failures: string[] = []
    for (let i = 0; i < seeds.length || performance.now() < until; i++) {
      const seed = asked ? firstNew + i : seeds[i]
      const steps = randomSteps(seed, 120)
      const wrong = await live(seed, steps, 15)
      if (wrong === null) continue
      const [, count] = /after (\d+)/.exec(wrong) ?? []
      const fewest = await shortest(seed, steps.slice(0, Number(count)))
      const told = fewest.map(([deed, ...how]) => `${deed} ${how.map(r => r.toFixed(3)).join(' ')}`)
      const now = await live(seed, fewest)
      failures.push(`seed ${seed}, ${wrong}\nShortest way there:\n${told.join('\n')}\n${now}`)
    }
    expect(failures.join('\n\n')).toBe('')
  },
  VITE_SOAK === '' ? 120_000 : 3_600_000,
)
