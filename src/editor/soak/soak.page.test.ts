import { afterEach, expect, test, vi } from 'vitest'
import { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import { construit } from '../../editing/userConstructions'
import { base64Encode } from '../../kernel/base/figureCode'
import { CMilieu } from '../../objects/geometry/derivedPoints'
import { CMacroApparition } from '../../objects/macros/showMacros'
import { CEditeurFormule } from '../../objects/texts/CEditeurFormule'
import { frameFigures } from '../../player/figures/frames'
import { kvxLoad } from '../../player/kvxLoad'
import type { KvxApp } from '../KvxApp'
import { perform, randomSteps, type Step, settled } from './randomUser'

const { VITE_SOAK = '' } = import.meta.env as Record<string, string>
/** Seeds by number, or how many minutes to go on with new ones. */
const asked = /^(\d+)m$/.exec(VITE_SOAK)
const seeds = asked || VITE_SOAK === '' ? [1, 2, 3] : VITE_SOAK.split(',').map(Number)
const until = asked ? performance.now() + 60_000 * Number(asked[1]) : 0

let container: HTMLElement | null = null
afterEach(() => container?.remove())

/** What went wrong since the last look. */
const trouble: string[] = []
const timers = new Set<unknown>()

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
      trouble.push(said.map(each => (each as Error)?.stack ?? String(each)).join(' '))
    })
  vi.spyOn(window, 'prompt').mockReturnValue('4')
  window.addEventListener('error', event => trouble.push(event.message))
  window.addEventListener('unhandledrejection', ({ reason }) => trouble.push(String(reason.stack)))
}

/** A frame, a slider's panel, a formula to type, a button: what users find in figures. */
function start(): string {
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

async function begin(): Promise<KvxApp> {
  container?.remove()
  container = document.createElement('div')
  document.body.append(container)
  const options = {
    language: 'en',
    pointsAuto: true,
    zoomOnWheel: true,
    noShortcuts: true,
    fig: start(),
  }
  const app = await kvxLoad(container, { width: 900, height: 600, idSvg: 'soak' }, options)
  if (!app) throw new Error('no editor')
  return app as KvxApp
}

/** The drawing, without what differs between two displays of one figure. */
function picture({ svg }: KvxApp): string {
  return [...svg.querySelectorAll('path, line, circle, ellipse, polyline, polygon, text, rect')]
    .filter(each => !each.closest('[visibility=hidden], [display=none], defs, .kvxExportFrame'))
    .map(each => each.outerHTML.replace(/ (id|class|clip-path|fill|style)="[^"]*"/g, ''))
    .join('\n')
}

/** Holds the figure against its own history and file; says what is not as it must be. */
async function inspect(app: KvxApp, first: string): Promise<string | null> {
  while (app.dlg.length > 0) await perform(app, ['answer', 0.5, 0.99])
  app.activeOutilCapt()
  await settled(app)
  const last = app.doc.getBase64Code()
  if (last !== base64Encode(app.gestionnaire.etat)) return 'a tool left something behind'
  if (/NaN|undefined|Infinity/.test(app.svg.innerHTML)) return 'NaN is drawn'
  if (timers.size > 0) return `${timers.size} timers go on`
  // A formula that was typed in vain is shown, but no part of the figure.
  for (const field of app.listePr.col)
    if (field instanceof CEditeurFormule) field.setEditorValue(field.calculAssocie.chaineCalcul)
  await app.ready()
  const before = picture(app)
  let undone = 0
  while (app.gestionnaire.annulationPossible()) {
    app.annule()
    undone++
  }
  await app.ready()
  if (undone < 50 && app.doc.getBase64Code() !== first) return 'undone, it is not the first figure'
  for (; undone > 0; undone--) app.refait()
  await app.ready()
  if (app.doc.getBase64Code() !== last) return 'redone, it is not the last figure'
  const after = picture(app)
  if (after !== before) {
    const shapes = new Set(after.split('\n'))
    const lost = before.split('\n').find(shape => !shapes.has(shape))
    return `redone, it looks different: ${lost ?? 'something new'} (${app.gestionnaire.labels.undo})`
  }
  const again = app.lit(app.gestionnaire.etat).getBase64Code()
  if (again !== last) return 'read, it is written differently'
  return trouble.length > 0 ? trouble.join('\n') : null
}

/** Lives through some steps; null when all is well to the end. */
async function live(steps: readonly Step[], every: number): Promise<string | null> {
  const app = await begin()
  const first = app.getBase64Code()
  trouble.length = 0
  timers.clear()
  for (const [i, step] of steps.entries()) {
    await perform(app, step)
    if ((i + 1) % every !== 0 && i + 1 < steps.length && trouble.length === 0) continue
    const wrong = await inspect(app, first)
    if (wrong !== null) return `after ${i + 1} steps: ${wrong}`
  }
  return null
}

/** Leaves out what is not needed for a failure, larger pieces first. */
async function shortest(steps: readonly Step[]): Promise<readonly Step[]> {
  let kept = steps
  const end = performance.now() + 30_000
  for (
    let size = Math.ceil(kept.length / 2);
    size >= 1;
    size = size === 1 ? 0 : Math.ceil(size / 2)
  )
    for (let from = 0; from < kept.length && performance.now() < end; ) {
      const fewer = [...kept.slice(0, from), ...kept.slice(from + size)]
      if ((await live(fewer, Number.POSITIVE_INFINITY)) === null) from += size
      else kept = fewer
    }
  return kept
}

test(
  'whatever somebody does, the figure can be undone, redone, saved and opened',
  async () => {
    watch()
    for (let i = 0; i < seeds.length || performance.now() < until; i++) {
      const seed = seeds[i] ?? i
      const steps = randomSteps(seed, 120)
      const wrong = await live(steps, 15)
      if (wrong === null) continue
      const [, count] = /after (\d+)/.exec(wrong) ?? []
      const fewest = await shortest(steps.slice(0, Number(count)))
      const told = fewest.map(([deed, ...how]) => `${deed} ${how.map(r => r.toFixed(3)).join(' ')}`)
      const now = await live(fewest, Number.POSITIVE_INFINITY)
      expect.fail(`seed ${seed}, ${wrong}\nShortest way there:\n${told.join('\n')}\n${now}`)
    }
  },
  until > 0 ? 3_600_000 : 120_000,
)
