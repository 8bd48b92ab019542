/*
 * Opens the editor's forms in a real browser page and writes down, in one snapshot, what their
 * fields show at first and what can be typed into them. The mocked `ask` opens the real dialog but
 * collects the controls as they are built, then hands them to `heard.by`. The test puts its own
 * listener there, which probes the controls with `tellTyped`, describes them with `statesOf` and
 * adds to `told`. The listener must be in place before the first form opens, and the order of
 * opening matters, because later forms leave out what earlier ones have told.
 */
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { CValeur } from '../calculation/objects/CValeur'
import { CVariableBornee } from '../calculation/objects/CVariableBornee'
import { ask } from '../dialogs/ask'
import type { Control, Field } from '../dialogs/fields'
import type { Fields, Form } from '../dialogs/form'
import { modification } from '../dialogs/modification'
import { valueCodes } from '../dialogs/valueCodes'
import { getText, getTitle } from '../kernel/base/texts'
import { WindowSize } from '../kernel/base/values'
import { create } from '../kernel/model/record'
import { everything } from '../objects/everything'
import { CRepere } from '../objects/geometry/frame'
import type { CPt } from '../objects/geometry/points'
import { CMacroConstructionIterative } from '../objects/macros/constructionMacros'
import { CMacroPause } from '../objects/macros/sequence'
import { CMacroAffectationValeurVariable } from '../objects/macros/valueMacros'
import { frameFigures } from '../player/figures/frames'
import { kvxLoad } from '../player/kvxLoad'
import type { sequence } from '../tools/sequence'
import { tools } from '../tools/tools'
import { exportAs } from './exports/exports'
import { askFrame } from './frameFigure'
import type { KvxApp } from './KvxApp'
import { chooseOptions } from './optionsDialog'
import { figureForTools, userOf } from './toolUses'

/**
 * Pairs a control on the screen with the field that built it. `field` is the form's own object and
 * not the wrapped copy, so the same field can be recognised in another form.
 */
interface Asked {
  readonly name: string
  readonly field: Field<unknown>
  readonly control: Control<unknown>
}

/** Hears of each form when it is on the screen. */
const heard = vi.hoisted(() => ({ by: (_form: Form<Fields>, _asked: readonly Asked[]) => {} }))

// Vitest moves this call above the imports, which is why `heard` has to come from `vi.hoisted`.
vi.mock('../dialogs/ask', async original => {
  const real = await original<{ ask: typeof ask }>()
  const asks: typeof ask = (owner, form, object) => {
    const asked: Asked[] = []
    const fields = Object.entries(form.fields).map(([name, field]) => {
      const build: typeof field.build = (about, now) => {
        const control = field.build(about, now)
        asked.push({ name, field, control })
        return control
      }
      // Spreading into a new object leaves the shared field untouched; otherwise each opening
      // would wrap `build` once more.
      return [name, { ...field, build }]
    })
    const answer = real.ask(owner, { ...form, fields: Object.fromEntries(fields) }, object)
    // `asked` is read as soon as the real call returns, so the controls must have been built
    // during that call.
    heard.by(form, asked)
    return answer
  }
  return { ask: asks }
})

type Above = Record<string, unknown>

/** What can be typed into a field, and is the same with the apostrophe that tablets write. */
const samples = {
  name: "m'",
  number: "sum(p',p',1,4,1)",
  equation: "m'=sum(p',p',1,4,1)",
  'equation of a line': "y=x+sum(p',p',1,4,1)",
}

/** What a field takes that is typed into, with a question mark if that can be nothing, and which numbers. */
function tellTyped(name: string, { element, read }: Control<unknown>, above: Above): string[] {
  const inputs = [element, ...element.querySelectorAll('input')].filter(
    each => each instanceof HTMLInputElement,
  )
  const typed = inputs.filter(({ type, disabled }) => type === 'text' && !disabled)
  if (typed.length === 0) return []
  // Probing overwrites the inputs, so their contents are kept here and put back at the end.
  const before = inputs.map(({ value, checked }) => ({ value, checked }))
  // Where a box is ticked, a number can be beside the point.
  for (const input of inputs) if (input.type === 'checkbox') input.checked = false
  const answerTo = (text: string) => {
    for (const input of typed) input.value = text
    return read(above)
  }
  // An accepted number gives an empty text, so the result serves both as the reason and as a yes
  // or no in `filter` and `every`.
  const wrongWith = (x: number) => {
    const answer = answerTo(`${x}`)
    return 'error' in answer ? `${getText(answer.error)}${answer.more ?? ''}` : ''
  }
  const told: string[] = []
  // The order of `samples` counts: the first kind that is accepted names the field, and the rest
  // are not tried.
  for (const [kind, text] of Object.entries(samples)) {
    const answer = answerTo(text)
    if ('error' in answer) continue
    const curved = answerTo(text.replaceAll("'", '’'))
    const canLack = 'value' in answerTo('') ? '?' : ''
    if ('error' in curved) told.push(`${kind}${canLack} without ’`)
    else told.push((`${curved.value}`.includes('’') ? 'text' : kind) + canLack)
    // Where the figure is read in French, formulas call the function of this name.
    if (kind === 'name' && 'error' in answerTo('integrale')) told.push('of no function')
    // Formulas are asked for after the letters in them.
    above[name] ??= answer.value
    break
  }
  const refused = [-1, 0, 1, 1e9].filter(wrongWith)
  // If 1, 4 and 20 are refused as well, the field is not taken for one that wants numbers, and
  // nothing is told of limits. With a range of 3 to 10 all four probes are refused, but 4 passes,
  // so the limits are told.
  if (refused.length > 0 && ![1, 4, 20].every(wrongWith)) {
    // In signs that keep their order in every language.
    const reasons = [...new Set(refused.map(wrongWith))].join().replace(/[\u2066-\u2069]/g, '')
    // The invisible direction marks are gone by now, so the two limits can be found in the
    // message. The skipped first item is the whole match; without a match `least` stays undefined.
    const [, least, most] = /([\d.]+) (?:–|and) ([\d.]+)/.exec(reasons)?.map(Number) ?? []
    const allowed = reasons.replace(/^Incorrect value \((.*)\)$/, '$1')
    if (least === undefined) told.push(`not ${refused.join(' or ')}: ${allowed}`)
    else {
      // Checks that the message tells the truth and that both limits belong to the range: for "1
      // and 50" the probes are 0, 1, 50 and 51, and just the middle two may pass.
      const ends = [least - 1, least, most, most + 1].map(x => wrongWith(x) === '')
      expect(ends, reasons).toEqual([false, true, true, false])
      told.push(allowed)
    }
  }
  for (const [i, input] of inputs.entries()) Object.assign(input, before[i])
  // The last thing read is then the restored content and not a probe.
  read(above)
  return told
}

/** What is there before anything is entered; of several things the chosen one is in brackets. */
const statesOf = ({ element }: Control<unknown>) =>
  [element, ...element.querySelectorAll<HTMLElement>('input, select, textarea')].flatMap(input => {
    if (input instanceof HTMLSelectElement) {
      const offered = [...input.options].map(({ text, selected }) =>
        selected ? `[${text}]` : text,
      )
      // A long list of numbers is shortened to its first, chosen and last entry. With 1 to 20 and
      // 5 chosen it gives "1 … [5] … 20"; the set drops the repeat if the chosen one is at an end.
      // The first entry need not be a number.
      const isRow = offered.length > 8 && offered.every((text, i) => i === 0 || /^\[?\d/.test(text))
      const ends = [0, input.selectedIndex, offered.length - 1]
      return isRow ? [...new Set(ends)].map(i => offered[i]).join(' … ') : offered
    }
    if (input instanceof HTMLTextAreaElement) return input.value
    if (!(input instanceof HTMLInputElement)) return []
    if (input.type === 'radio') return input.checked ? `${input.ariaLabel}` : []
    return input.type === 'checkbox' ? (input.checked ? 'yes' : 'no') : input.value
  })

/** At the end of the figure stand a second one of all that is chosen by its name, and macros for others. */
function addSeconds({ listePr: list }: KvxApp): void {
  const point = list.col.find(each => (each as CPt).nom === 'A')
  // Goes over a copy, since the loop itself adds to the list.
  for (const object of [...list.col]) {
    const isFrame = object instanceof CRepere
    if (!isFrame && !('nomCalcul' in object && object.getNom() !== 'pi')) continue
    const second = object.getClone(list, list)
    // A second frame gets the point A as its `o`; anything else gets an underscore after its name,
    // so that `k` is joined by `k_`.
    Object.assign(second, isFrame ? { o: point } : { nomCalcul: `${object.nomCalcul}_` })
    list.add(second)
  }
  const variableAssociee = list.col.find(each => each instanceof CVariableBornee)
  const valeurAssociee = new CValeur(list, 1)
  for (const macro of [
    create(CMacroPause, list, { intitule: 'Wait' }),
    create(CMacroAffectationValeurVariable, list, {
      intitule: 'Give',
      variableAssociee,
      valeurAssociee,
    }),
    create(CMacroConstructionIterative, list, { intitule: 'Build', proto: list.constructions[0] }),
  ])
    list.add(Object.assign(macro, { masque: true }))
}

/** The forms that stand by themselves; others are made for an object. */
const own = Object.values(
  import.meta.glob<object>(['../dialogs/*Form.ts', '../dialogs/*Forms.ts'], { eager: true }),
)
  .flatMap(file => Object.values(file))
  .filter((each): each is Form<Fields> => typeof each === 'object' && 'fields' in each)

const titleOf = ({ title }: Form<Fields>) => getTitle(title).replaceAll('\n', ' ')

let app: KvxApp
/**
 * `app` is assigned later, inside the test, so a function is passed that looks it up when needed.
 */
const { take, choose, dialog, answer, useOf } = userOf(() => app)

test('each form begins with what is usual, and takes what it says', async () => {
  localStorage.clear()
  // With a fixed number, whatever is drawn by chance comes out the same in every run.
  vi.spyOn(Math, 'random').mockReturnValue(0.25)
  await page.viewport(1200, 700)
  const container = document.createElement('div')
  document.body.append(container)
  const size = { width: 1200, height: 640, idSvg: 'figure' }
  // The language matters beyond the snapshot: `tellTyped` looks for English wording in the
  // messages.
  const options = { pointsAuto: true, language: 'en', fig: figureForTools() } as const
  app = (await kvxLoad(container, size, options)) as KvxApp
  addSeconds(app)

  const told: string[] = []
  const titles = new Set<string>()
  /** Many forms share a field. */
  const known = new Map<unknown, string>()
  heard.by = (form, asked) => {
    const above: Above = {}
    const same: string[] = []
    const lines: string[] = []
    for (const { name, field, control } of asked) {
      // Fields are read in their order, so a later one finds the values of those before it in
      // `above`.
      const now = control.read(above)
      if ('value' in now) above[name] = now.value
      const caption = (field.caption ?? getTitle(field.label)).replaceAll('\n', ' ')
      const typed = tellTyped(name, control, above)
      const states = statesOf(control).join(', ')
      const takes = typed.length > 0 && `(${typed.join(', ')})`
      const line = [`${caption}:`, states, takes].filter(Boolean).join(' ')
      if (known.get(field) === line) same.push(caption)
      else lines.push(line)
      // The first description stays the one compared with. A field that differs in a later form is
      // written out there, without replacing it.
      known.set(field, known.get(field) ?? line)
    }
    const title = titleOf(form)
    // A title that is new is told even if its fields are all known; a repeated one needs at least
    // one new line.
    if (titles.has(title) && lines.length === 0) return
    titles.add(title)
    if (same.length > 0) lines.push(`and as before: ${same.join(', ')}`)
    told.push([title, ...lines].join('\n  '))
  }
  for (const tool of tools) {
    const { form } = tool as Partial<ReturnType<typeof sequence>>
    if (form) {
      // Not awaited, because the answer is given in the next line.
      void ask(app, form)
      await answer('last')
      continue
    }
    const steps = useOf(tool)
    // Who only presses the figure has answered nothing.
    const last = steps.findLastIndex(step => typeof step === 'function')
    if (last < 0) continue
    await choose(tool.name)
    // Stops before the last answer, so that its dialog is still open. With a press, an answer and
    // another press, just the first press is made, and the loop below then answers whatever
    // dialogs appear.
    for (const step of steps.slice(0, last)) await take(step)
    while (dialog()) await answer('last')
  }
  // Others belong to texts, or only change what is there.
  const codes = [false, true].flatMap(latex => valueCodes(latex).map(({ form }) => form))
  const changing = everything().listePr.col.flatMap(object => modification(object) ?? [])
  for (const form of [...own, ...codes, ...changing]) {
    // `titles` grows while this loop runs, so of several objects whose forms share a title just
    // the first is opened.
    if (changing.includes(form) && titles.has(titleOf(form))) continue
    void ask(app, form)
    await answer('last')
  }
  // How much of the window is left for the figure depends on the number of tools.
  app.doc.dimMinFig = new WindowSize(1200, 800)
  app.gestionnaire.recordBeside('OptionsFig')
  app.gestionnaire.renouvelle()
  await app.ready()
  // Kept as functions, so that a dialog is opened after the one before it has been answered.
  for (const open of [
    () => askFrame(app, frameFigures.empty(), false),
    () => exportAs(app, 'CodeTikz'),
    () => exportAs(app, 'ExportHTML'),
    () => exportAs(app, 'SavePNGWithUnity'),
    () => chooseOptions(app),
  ]) {
    void open()
    // The dialog may appear some time after the call, so it is waited for.
    await expect.poll(dialog).not.toBeNull()
    await answer('last')
  }
  // Done before the comparison, so the page is cleared even if the snapshot differs.
  container.remove()
  expect(told.join('\n')).toMatchSnapshot()
})
