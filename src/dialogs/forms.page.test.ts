/*
 * Checks the forms of the dialogs, some in a loaded app by pressing buttons, others by building
 * single fields and reading them. The tests in an app share figure(), which puts copies of
 * changeable objects behind what they can be built on. There ask() opens a form and gives a
 * promise, which is awaited after the buttons are pressed. Other answers come from alter(), and
 * answerOf() and captionOf() put them into words for the snapshots. The tests of single fields set
 * the value of an element themselves and then call read().
 */
import { expect, test, vi } from 'vitest'
import { CalcParser } from '../calculation/language/CalcParser'
import { CFoncComplexeNVar, CFoncNVar } from '../calculation/objects/CCalcul'
import { CValeur } from '../calculation/objects/CValeur'
import { CVariableBornee } from '../calculation/objects/CVariableBornee'
import { CMatrice } from '../calculation/objects/matrices'
import { CSolutionEquation } from '../calculation/objects/searches'
import type { CCb } from '../calculation/tree/CCb'
import { tellChange, tellObject } from '../editing/told'
import type { KvxApp } from '../editor/KvxApp'
import { StrokeStyle } from '../kernel/base/colors'
import { mostTextBytes } from '../kernel/base/stream'
import { getTitle } from '../kernel/base/texts'
import { CPrototype } from '../kernel/figure/CPrototype'
import { CElementBase } from '../kernel/model/CElementBase'
import { create } from '../kernel/model/record'
import { everything, points } from '../objects/everything'
import { CDroiteParEq } from '../objects/geometry/derivedLines'
import { CPointBase } from '../objects/geometry/points'
import { CCommentaire } from '../objects/texts/CCommentaire'
import { frameFigures } from '../player/figures/frames'
import { Recipe } from '../player/figures/Recipe'
import { kvxLoad } from '../player/kvxLoad'
import { loadTextes } from '../player/loadTextes'
import { anchor, lineStyle } from './anchorFields'
import { ask } from './ask'
import { describeForm } from './constructionForms'
import { recursionForm } from './constructionMacroForms'
import { constant, type Field, paragraph } from './fields'
import type { Fields, Form } from './form'
import { lineEquationForm } from './geometryForms'
import { matrixPicture, tabMat2Col, termsForm } from './matrixForms'
import { modification } from './modification'
import { functionNVarForm, solutionForm, variableForm } from './numberForms'
import { orderedList } from './OrderedList'
import { tagForm } from './tagForm'
import { textArea } from './textArea'
import { formulaFieldForm } from './textForms'
import { valueCodes } from './valueCodes'

type Input = HTMLInputElement | HTMLSelectElement | HTMLTextAreaElement

/** Answers that differ from what is there, in the order in which they are tried. */
const sums = ['+1', '-1', '*2', '/2']

/** Gives a field another answer; false where there is none to try. */
function alter(row: HTMLElement, before: readonly string[], attempt: number): boolean {
  // Disabled inputs are left out, so that no attempt is spent on what a user could not change.
  const inputs = [...row.querySelectorAll<Input>('input, select, textarea')].filter(
    input => !input.disabled,
  )
  const boxes = inputs.filter(({ type }) => /checkbox|radio/.test(type)) as HTMLInputElement[]
  // The first side of a text is a corner, whose two numbers are the same.
  const others = boxes.filter((box, i) => box.type === 'checkbox' || (i > 0 && !box.checked))
  // A row with boxes or radio buttons is altered through these alone, even if it has another input
  // too. The candidates are found anew at each call, so a radio button that an earlier attempt
  // chose is no longer among them.
  if (boxes.length > 0) {
    others[attempt]?.click()
    // Past the last candidate the click above does nothing, and false ends the caller's loop.
    return attempt < others.length
  }
  const [input] = inputs
  if (input instanceof HTMLSelectElement) {
    // A list with n options has n - 1 other answers. With 4 options and the second one chosen,
    // attempts 0, 1 and 2 select the indices 2, 3 and 0, and attempt 3 is refused. An empty list
    // is refused at once, before the modulo could divide by zero.
    if (attempt + 1 >= input.length) return false
    input.selectedIndex = (Number(before[0]) + attempt + 1) % input.length
  } else if (input?.type === 'color' && attempt === 0) input.value = '#123456'
  else if (input && attempt < sums.length) input.value = `${before[0]}${sums[attempt]}`
  else return false
  // Setting a value or an index from a script fires no event, so listeners learn of it through
  // this one. It bubbles to reach those on elements around the input; the boxes above need none,
  // since click() fires its own.
  input.dispatchEvent(new Event('input', { bubbles: true }))
  return true
}

/** What is there before anything is entered. */
const statesOf = (row: HTMLElement) =>
  [...row.querySelectorAll<Input>('input, select, textarea')].map(input =>
    input instanceof HTMLSelectElement ? `${input.selectedIndex}` : input.value,
  )

/**
 * Puts the present answer of a row into words for a snapshot line. The kinds are told apart by the
 * first input of the row, except for radio buttons, which are found by the one that is checked.
 */
const answerOf = (row: HTMLElement) => {
  const [input] = row.querySelectorAll<Input>('input, select, textarea')
  if (input instanceof HTMLSelectElement) return input.selectedOptions[0].text
  if (input.type === 'checkbox') return (input as HTMLInputElement).checked ? 'yes' : 'no'
  const chosen = row.querySelector('[type=radio]:checked')
  // A checked radio button answers with its label, since its value would say little to a reader of
  // the snapshot. Without one, the row is taken for a plain input.
  return chosen ? (chosen.getAttribute('aria-label') ?? '') : input.value
}

/** Where one question follows from the answer to another, this is the answer. */
const answered: Readonly<Record<string, unknown>> = {
  intitule: 'Go',
  chaineCommentaire: 'text',
  remplacementValeurs1: true,
  remplacementValeurs2: true,
  absLibres: false,
  ordLibres: false,
  effacementFond: true,
  affichageFormule: true,
  alignementHorizontal: 2,
}

/**
 * Line breaks become spaces, so that a caption stays on one line of the snapshot.
 */
const captionOf = (row: Element) => row.firstElementChild?.textContent?.replaceAll('\n', ' ')

/** Everything that a form can change stands at the end of this figure, behind all that it can be built on. */
function figure(): { fig: string; count: number } {
  const doc = everything()
  const { listePr: list } = doc
  // A copy of the array, taken before anything is added, so that the loop below does not meet the
  // objects that it adds itself.
  const all = [...list.col]
  const copy = (object: CElementBase) => {
    const made = object.getClone(list, list)
    // Values are set only where the copy has a property of that name, since Object.assign would
    // otherwise give it one that its class does not know.
    for (const [name, value] of Object.entries(answered))
      if (name in made) Object.assign(made, { [name]: value })
    // The equations are parsed with the names of the variables that occur in them: x alone for a
    // solution, x and y for a line.
    if (made instanceof CSolutionEquation) made.equation = CalcParser.parse('x=1/2', list, ['x'])
    if (made instanceof CDroiteParEq) made.equation = CalcParser.parse('y=x', list, ['x', 'y'])
    list.add(made)
  }
  const names = ['x', 'y', 'z']
  const calcul = CalcParser.parse('x', list, names)
  for (const type of [CFoncNVar, CFoncComplexeNVar])
    list.add(create(type, list, { nomsVariables: names, calcul }))
  // This is the third object, after the two functions, that is added just to be built on. It has
  // to come before the copies, since the returned count skips exactly three.
  copy(all.find(object => object instanceof CVariableBornee) as CVariableBornee)
  for (const object of all) if (modification(object) !== null) copy(object)
  // A new class must not give others new names.
  const counts = new Map<string, number>()
  // Names are made from the class and a count of its own: the first CValeur becomes Valeur, the
  // second Valeur2. With one count for the whole list, one more object would rename those behind
  // it and change the snapshot. Points keep the names they have.
  for (const object of list.col.filter(each => !points(list).includes(each as CPointBase))) {
    const { className } = object
    const count = (counts.get(className) ?? 0) + 1
    counts.set(className, count)
    const name = `${className.slice(1)}${count > 1 ? count : ''}`
    Object.assign(object, 'nomCalcul' in object ? { nomCalcul: name } : { nom: name })
  }
  // The index of the first copy that is to be changed: what everything() gave, then the two
  // functions and the variable. With 200 objects at first, the copies begin at 203.
  return { fig: doc.getBase64Code(), count: all.length + 3 }
}

// Opens the form of each copy once per field not seen before, gives that field another answer, and
// notes how the description of the object changes. The snapshot thus shows under which caption a
// property is changed.
test('each field of a form changes what it is called, and nothing else', async () => {
  // With real random numbers, what is drawn by chance could differ from run to run, and so could
  // the snapshot.
  vi.spyOn(Math, 'random').mockReturnValue(0.25)
  // The formulas of that figure are written in French.
  await loadTextes('fr')
  const container = document.createElement('div')
  document.body.append(container)
  const size = { width: 900, height: 640, idSvg: 'forms' }
  const { fig, count } = figure()
  // The app reads the figure back from its code, so its objects are new ones, in the order in
  // which figure() left them; that is what makes count valid here.
  const app = (await kvxLoad(container, size, { language: 'en', fig })) as KvxApp
  // Figures don't keep all names.
  for (const object of app.listePr.col)
    if ('nom' in object && object.nom === '') object.nom = object.className.slice(1)
  // Presses a button of the open dialog, the first to accept and the last to give up. The timeout
  // lets waiting promises run, so that app.dlg tells afterwards whether the dialog has closed.
  const press = async (button: 'first' | 'last') => {
    app.dialogs.querySelector<HTMLElement>(`.buttons button:${button}-child`)?.click()
    await new Promise(resolve => setTimeout(resolve))
  }

  /** What a form makes of an object by another answer in one of its fields; null if it takes none. */
  async function changeBy(
    object: CElementBase,
    form: Form<Fields>,
    field: number,
  ): Promise<string | null> {
    // Not awaited here: the promise waits for an answer that is given further down, and the test
    // would hang.
    const asked = ask(app, form, object)
    const row = app.dialogs.querySelectorAll<HTMLElement>('.field')[field]
    // Taken once, before the first attempt, so that attempts do not pile up: from 3 they are 3+1,
    // 3-1, 3*2 and 3/2, not 3+1-1.
    const before = statesOf(row)
    let answer = ''
    for (
      let attempt = 0;
      app.dlg.length > 0 && !row.hidden && alter(row, before, attempt);
      attempt++
    ) {
      // Read before the press, because an accepted answer closes the dialog. A refused one leaves
      // it open, and the loop goes on with the next attempt until alter() has none left.
      answer = answerOf(row)
      await press('first')
    }
    // If no attempt was accepted, the dialog is given up, so that the promise below settles and
    // the next dialog does not open over this one.
    if (app.dlg.length > 0) await press('last')
    const values = await asked
    if (values === null) return null
    const old = tellObject(object)
    const held = object as unknown as Record<string, unknown>
    // What the object holds under the names that the form gave back. Modifying it with these after
    // the comparison undoes the change, so that the next field starts from the same object.
    const kept = Object.fromEntries(Object.keys(values).map(name => [name, held[name]]))
    app.modifie(object, values as Partial<CElementBase>)
    // Both descriptions are taken around the change, and the first difference stands for it.
    const [change] = tellChange(old, tellObject(object))
    app.modifie(object, kept as Partial<CElementBase>)
    return change ? `${captionOf(row)} ${answer}: ${change}` : null
  }

  // A set, because objects whose class, title and lines are the same need to be told once.
  const told = new Set<string>()
  const seen = new Set<string>()
  for (const object of app.listePr.col.slice(count)) {
    const form = modification(object)
    if (form === null) continue
    const lines: string[] = []
    for (const [i, [name, { label }]] of Object.entries(form.fields).entries()) {
      const field = `${name} ${label}`
      // Many forms share a field, and the name of a number stays.
      if (seen.has(field) || name === 'nomCalcul') continue
      // One after the other, since all of these dialogs open in the same app and change the same
      // figure.
      const line = await changeBy(object, form, i)
      if (line === null) continue
      // Marked as seen only when there is a line to show. A field that took no answer here is
      // tried again on a later object that has it.
      seen.add(field)
      lines.push(line)
    }
    // The title is told even if no field gave a line, so the snapshot also shows which form
    // belongs to a class whose fields were all seen before.
    told.add([`${object.className}: ${getTitle(form.title)}`, ...lines].join('\n  '))
  }
  container.remove()
  vi.restoreAllMocks()
  expect([...told].join('\n')).toMatchSnapshot()
})

/** The forms that stand by themselves; others are made for an object. */
const own = Object.values(import.meta.glob<object>(['./*Form.ts', './*Forms.ts'], { eager: true }))
  .flatMap(file => Object.values(file))
  .filter((each): each is Form<Fields> => typeof each === 'object' && 'fields' in each)

// Alters the lists and checkboxes of the forms and notes which other rows appear or vanish with
// each answer. Nothing is accepted: the dialogs are given up at the end.
test('an answer in a form decides what else it asks for', async () => {
  await loadTextes('fr')
  const container = document.createElement('div')
  document.body.append(container)
  const size = { width: 900, height: 640, idSvg: 'questions' }
  const { fig } = figure()
  const app = (await kvxLoad(container, size, { language: 'en', fig })) as KvxApp
  // The forms of the value codes are made by a function, once without and once with LaTeX, so the
  // glob above does not find them.
  const codes = [false, true].flatMap(latex => valueCodes(latex).map(({ form }) => form))
  // These forms are opened without an object, as for making something new.
  const forms: [Form<Fields>, CElementBase | null][] = [...own, ...codes].map(form => [form, null])
  for (const object of app.listePr.col) {
    const form = modification(object)
    // A form made for an object joins only if no form with its title is there yet, so the first
    // object of its kind stands for the others.
    if (form && !forms.some(([{ title }]) => title === form.title)) forms.push([form, object])
  }
  const told: string[] = []
  // Many forms share a field.
  const seen = new Set<string>()
  for (const [form, object] of forms) {
    const asked = ask(app, form, object)
    const rows = [...app.dialogs.querySelectorAll<HTMLElement>('.field')]
    const lines: string[] = []
    for (const row of rows) {
      // A row keeps the last answer that was tried while the rows below it are altered, so their
      // lines can depend on it.
      const before = statesOf(row)
      for (let attempt = 0; attempt < 9 && !row.hidden; attempt++) {
        // Noted before each attempt, so that a line tells the step from the previous answer and
        // not from the start.
        const hidden = rows.map(each => each.hidden)
        // The check for a list or checkbox has to come first, because alter() changes the row as
        // soon as it is called. Rows for plain text are thus left alone.
        if (!row.querySelector('select, [type=checkbox]') || !alter(row, before, attempt)) break
        const others = rows.filter((each, i) => each.hidden !== hidden[i])
        // A row that is hidden now was shown before, and is told with "no"; one that has just
        // appeared is told with "with".
        const changes = others.map(each => `${each.hidden ? 'no' : 'with'} ${captionOf(each)}`)
        const line = `${captionOf(row)} ${answerOf(row)}: ${changes.join(', ')}`
        if (changes.length > 0 && !seen.has(line)) lines.push(line)
        seen.add(line)
      }
    }
    if (lines.length > 0) told.push([getTitle(form.title), ...lines].join('\n  '))
    // The form is given up and its promise awaited before the next one opens, so that the query
    // for rows finds those of one dialog.
    app.dialogs.querySelector<HTMLElement>('.buttons button:last-child')?.click()
    await asked
  }
  container.remove()
  expect(told.join('\n')).toMatchSnapshot()
})

// Presses each button twice on a list of its own, to see that the selection after the first press
// leaves the second one something sensible to act on.
test('the buttons of an ordered list put its values where they say, twice in a row too', async () => {
  await loadTextes('en', true)
  const rows = [...'abc'].map(value => [value, value] as const)
  // Made anew for each button, since a list that was already changed would not begin with abc.
  const made = () => orderedList(['MacDispo', 'MacAExec', 'ErrNoMac'], rows, rows)
  // This first list only gives the titles and the number of buttons; the presses go to the lists
  // made inside.
  const told = [...made().element.querySelectorAll('button')].map(({ title }, i) => {
    const { element, read } = made()
    // Selected are c among the available values and b among the chosen ones. They are selected
    // once, before both presses, so the second press depends on the selection that the first one
    // leaves.
    const [available, chosen] = element.querySelectorAll('select')
    ;[available.selectedIndex, chosen.selectedIndex] = [2, 1]
    const lists = [1, 2].map(() => {
      element.querySelectorAll('button')[i].click()
      const answer = read({})
      return 'value' in answer ? answer.value.join('') : 'none'
    })
    return `${title}: ${lists.join(', ')}`
  })
  // Insert puts c before b twice: abc, acbc, accbc. Moving stops at the ends: b goes up to bac and
  // stays there. Remove takes b, then c, which has taken over the selection. An emptied list gives
  // no value, hence none.
  expect(told).toEqual([
    'Insert: acbc, accbc',
    'Add at the start: cabc, ccabc',
    'Add at the end: abcc, abccc',
    'Move up: bac, bac',
    'Move down: acb, acb',
    'Remove: ac, a',
    'Remove all: none, none',
  ])
})

/** What the figure of these tests has nowhere, though others do. */
const odd: Readonly<Record<string, unknown>> = {
  dureeAnimation: 30,
  frequenceAnimationMacro: 25,
  frequenceAnimation: 25,
  dureePause: 45,
}

// Accepts the form of each copy as it opens and compares what it gives with what the object holds.
// A field that starts with something else would change an object whose user only pressed the
// button.
test('a form that nobody changes gives what an object has', async () => {
  await loadTextes('fr')
  const container = document.createElement('div')
  document.body.append(container)
  const size = { width: 900, height: 640, idSvg: 'unchanged' }
  const { fig, count } = figure()
  const app = (await kvxLoad(container, size, { language: 'en', fig })) as KvxApp
  const told: string[] = []
  for (const object of app.listePr.col.slice(count)) {
    const form = modification(object)
    if (form === null) continue
    for (const [name, value] of Object.entries(odd))
      if (name in object) Object.assign(object, { [name]: value })
    const asked = ask(app, form, object)
    // The second press is for a form that refuses its own start: it closes the dialog, so that the
    // promise settles.
    for (const button of ['first', 'last']) {
      app.dialogs.querySelector<HTMLElement>(`.buttons button:${button}-child`)?.click()
      await new Promise(resolve => setTimeout(resolve))
    }
    // A form that was given up gives null and adds nothing to compare.
    for (const [name, value] of Object.entries((await asked) ?? {})) {
      const now = (object as unknown as Record<string, unknown>)[name]
      // Other objects were taken at random for this one.
      if (typeof now !== 'object' && value !== now)
        told.push(`${object.className}, ${name}: ${now} → ${value}`)
    }
  }
  container.remove()
  expect(told).toEqual([])
})

// Builds the fields directly, without a dialog, and goes through the options of their lists. No
// option may be an object at or behind the place of the one being changed, and no two options may
// give the same value.
test('an object is built on what stands before it, and each choice is another one', async () => {
  await loadTextes('fr')
  const { listePr: list } = everything()
  // The places where a choice comes too late, and where two choices are the same. Collecting them
  // lets one run show all such places.
  const [late, same] = [new Set<string>(), new Set<string>()]
  const all = [...list.col]
  // Of each there is another one behind all.
  for (const object of all) list.add(object.getClone(list, list))
  for (const object of all) {
    // The answers of the fields further up, by name, since what a field reads may depend on them.
    const above: Record<string, unknown> = {}
    for (const [name, field] of Object.entries(modification(object)?.fields ?? {})) {
      const now = (object as unknown as Record<string, unknown>)[name]
      const { element, read } = field.build({ list, object, ask: async () => null }, now)
      const answer = read(above)
      if ('value' in answer) above[name] = answer.value
      // The field can be a list itself or hold one inside, and querySelectorAll does not find the
      // element it is called on.
      const select = [element, ...element.querySelectorAll('select')].find(
        each => each instanceof HTMLSelectElement,
      )
      // Without a list nothing is offered, and both checks below pass.
      const offered = [...(select?.options ?? [])].map((_, i) => {
        Object.assign(select as HTMLSelectElement, { selectedIndex: i })
        // An ordered list adds it at its end.
        select?.dispatchEvent(new Event('dblclick'))
        const chosen = read(above)
        // A refused choice counts as null, so two refused ones are told as the same choice.
        return 'value' in chosen ? chosen.value : null
      })
      const place = `${object.className}, ${name}`
      // The object itself counts as late too, since it cannot be built on itself.
      const isLate = (each: unknown) => each instanceof CElementBase && each.index >= object.index
      // Flattened, because an ordered list gives an array of objects instead of one.
      if (offered.flat().some(isLate)) late.add(place)
      // A set compares objects and arrays by identity: the same object offered twice is found,
      // while two arrays count as different even with equal contents.
      if (new Set(offered).size < offered.length) same.add(place)
    }
  }
  expect([[...late], [...same]]).toEqual([[], []])
})

test('fields of several parts begin with what there is', () => {
  const { doc, list } = new Recipe()
  const commentaire = 'Turns a point#1:Which one?'
  const [a, b] = ['a', 'b'].map(nom => Object.assign(new CPrototype(list), { nom, commentaire }))
  doc.tablePrototypes = [a, b]
  const about = { list, object: null, ask: async () => null }
  // Builds a field on a value and reads it at once, as if the user touched nothing. A refusal
  // gives false, which none of the expected values equals.
  const keeps = <T>({ build }: Field<T>, now?: T) => {
    const answer = build(about, now).read({})
    return 'value' in answer && answer.value
  }
  // An order with a repeat, so that a field that sorts its values or drops duplicates would fail.
  const levels = [b, a, b]
  expect(keeps(recursionForm.fields.tableProto, levels)).toEqual(levels)
  // Two rows of three different values, 1 2 3 and 4 5 6, so that rows and columns that are swapped
  // show.
  const tabVal = [1, 4].map(first => [0, 1, 2].map(k => new CValeur(list, first + k)))
  expect(keeps<unknown>(termsForm({ tabVal }).fields.tabVal, tabVal)).toEqual(tabVal)
  const dashes = new StrokeStyle(list, StrokeStyle.styleTraitTrait, 3)
  expect(keeps(lineStyle, dashes)).toEqual(dashes)
  // No value is passed here, so the field has to take the text from the prototype that the form
  // was made for.
  expect(keeps(describeForm(a).fields.commentaire)).toBe(commentaire)
})

// The variables of a formula are found by the names that hold when it is read, not by those that
// held when the field was built.
test('a formula means what it says, whatever its variables come to be called', async () => {
  await loadTextes('en', true)
  const { list } = new Recipe()
  const names = ['x', 'y']
  const object = create(CFoncNVar, list, { nomsVariables: names, chaineCalcul: 'x-2*y' })
  const field = functionNVarForm().fields.calcul.build(
    { list, object, ask: async () => null },
    object.calcul as CCb,
  )
  // The second round swaps the names. Had the variables kept their places, x-2*y would come back
  // as y-2*x.
  for (const nomsVariables of [names, ['y', 'x']]) {
    const answer = field.read({ nomsVariables })
    expect('value' in answer && answer.value.chaineTapee(nomsVariables)).toBe('x-2*y')
  }
})

// Tries a tag of an object and a name of a prototype in the same way. One field knows its owner
// from the object it is built for, the other from the argument of describeForm().
test('a name that another one has is refused, but not its own', () => {
  const { doc, list } = new Recipe()
  for (const tag of ['a', 'b']) list.add(create(CPointBase, list, { tag }))
  doc.tablePrototypes = ['a', 'b'].map(nom => Object.assign(new CPrototype(list), { nom }))
  const about = { list, object: list.getByTag('a'), ask: async () => null }
  for (const { label, build } of [
    tagForm.fields.tag,
    describeForm(doc.tablePrototypes[0]).fields.nom,
  ]) {
    const { element, read } = build(about, 'a')
    const isTaken = (name: string) => {
      Object.assign(element, { value: name })
      return 'error' in read({})
    }
    // The owner keeps a, b belongs to the other one, and c is free. The label tells which field
    // failed.
    expect(['a', 'b', 'c'].map(isTaken), label).toEqual([false, true, false])
  }
})

test('a field for an equation takes nothing else', async () => {
  await loadTextes('en', true)
  const { list } = frameFigures.orthonormal('degree', {})
  const about = { list, object: null, ask: async () => null }
  // Types a text into a new field and tells whether it is accepted. The unknown is passed as an
  // answer from above, for the field of the solution.
  const takes = (field: Field<CCb>, typed: string) => {
    const { element, read } = field.build(about, undefined)
    Object.assign(element, { value: typed })
    return 'value' in read({ inconnue: 'x' })
  }
  const [line, solved] = [lineEquationForm, solutionForm].map(({ fields }) => fields.equation)
  // The square suits a solution but no line. Refused by both are an equation without a variable, a
  // text without an equals sign, another comparison, and an equals sign inside one side of an
  // equation.
  const typed: Readonly<Record<string, readonly [ofLine: boolean, solved: boolean]>> = {
    '2*x+1=3': [true, true],
    'x^2=2': [false, true],
    '1=2': [false, false],
    'x-1': [false, false],
    'x<1': [false, false],
    'x=x=1': [false, false],
    '1=(x=1)': [false, false],
    'x=0.1234567890123': [false, false],
  }
  for (const [text, fits] of Object.entries(typed))
    expect([takes(line, text), takes(solved, text)], text).toEqual(fits)
  // Two variables are allowed for a line, which the table leaves out because its texts have x at
  // most.
  expect(takes(line, 'x+2*y=3')).toBe(true)
})

test('a number that is kept names nothing that can change, and can have a comma', async () => {
  await loadTextes('en', true)
  const r = new Recipe()
  // The name c exists in the list, so its refusal below is not that of an unknown name.
  r.calculation('c', '3').positionne(false)
  const about = { list: r.list, object: null, ask: async () => null }
  const size = constant('Larg', { min: 0, max: 9, whole: false })
  for (const { build } of [variableForm.fields.valeurMaxi, size]) {
    const { element, read } = build(about, undefined)
    const told = ['2^2', 'c', '2*c'].map(value => {
      Object.assign(element, { value })
      const answer = read({})
      return 'value' in answer && answer.value
    })
    // A calculation out of plain numbers is accepted and kept as its result, 4. What names c is
    // refused, alone or within a product.
    expect(told).toEqual([4, false, false])
  }
  const { element, read } = size.build(about, undefined)
  Object.assign(element, { value: '0,5' })
  expect(read({})).toEqual({ value: 0.5 })
})

test('a matrix has so many rows, then columns, and makes a scatter plot if these are two', () => {
  const r = new Recipe()
  // One row of three numbers, so that swapped counts would read 3 × 1.
  const { caption } = matrixPicture([[1, 2, 3]], r.list)
  expect(caption?.textContent).toBe('1 × 3')
  // Three rows of two and two rows of three: both matrices have six cells, and only the first has
  // two columns.
  const [tall, wide] = [3, 2].map(rows => {
    const row = Array.from({ length: 5 - rows }, () => r.value('1'))
    return r.add(CMatrice, { nomCalcul: `m${rows}`, tabVal: Array(rows).fill(row) })
  })
  for (const matrix of [tall, wide]) matrix.positionne(false)
  expect(tabMat2Col(r.list)).toEqual([tall])
})

test('a pupil writes into no calculation that was given', () => {
  const r = new Recipe()
  const [given, own] = ['a', 'b'].map(name => r.calculation(name, '1'))
  // The calculation that is left out stands first in the list, so a field that ignored isOwn and
  // began with the first one would give it.
  const isOwn = (object: CElementBase) => object !== given
  const about = { list: r.list, object: null, ask: async () => null, isOwn }
  const { read } = formulaFieldForm.fields.calculAssocie.build(about, undefined)
  expect(read({})).toEqual({ value: own })
})

test('a text is refused where it is longer than a figure can store', async () => {
  await loadTextes('en', true)
  const about = { list: new Recipe().list, object: null, ask: async () => null }
  for (const field of [paragraph('Info'), ...[false, true].map(latex => textArea('Info', latex))]) {
    const { element, read } = field.build(about, undefined)
    // The text area is either inside the element or the element itself, and querySelector looks
    // only inside.
    const area = element.querySelector('textarea') ?? element
    // Two bytes each
    const fits = (letters: number) => {
      Object.assign(area, { value: 'é'.repeat(letters) })
      return 'value' in read({})
    }
    // Rounded down, because half a letter cannot be stored: a limit of 7 bytes would hold 3 such
    // letters, 6 bytes, and a fourth would need 8.
    const most = Math.floor(mostTextBytes / 2)
    expect([fits(most), fits(most + 1)]).toEqual([true, false])
  }
})

test('a text that goes to another side begins there, but one of a construction keeps its place', () => {
  const { list } = new Recipe()
  const object = create(CCommentaire, list, { decX: 7, decY: 8, alignementVertical: 1 })
  const about = { list, object, ask: async () => null }
  const offset = { decX: 0, decY: 0 }
  // Those of a row go from left to right, and the first row lies above the point.
  for (const [button, value, alignementVertical] of [
    [3, 2, 1],
    [5, 0, 1],
    [2, 0, 2],
    [8, 0, 0],
  ])
    for (const keepsOffset of [false, true]) {
      // Together with the vertical alignment of the object, 1, the value 0 stands for button 5, so
      // a click on that one moves nothing.
      const { element, read } = anchor({ keepsOffset }).build(about, 0)
      document.body.append(element)
      element.querySelectorAll('input')[button].click()
      element.remove()
      // The offset goes back to zero only if the side really changes and the field does not have
      // to keep it. Otherwise the answer leaves out decX and decY, and the object keeps its 7 and
      // 8.
      const moved = button !== 5 && !keepsOffset ? offset : {}
      expect(read({})).toEqual({ value, also: { alignementVertical, ...moved } })
    }
})
