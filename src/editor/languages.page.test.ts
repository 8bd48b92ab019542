/*
 * Checks what a change of language does to formulas, undo, dialogs, reading direction and the
 * names that a function may have. The tests load figures through `load`, which gives each a new
 * element and keeps it in `places`; that list is emptied after a test, so `places[0]` is the first
 * figure that the running test has loaded. Two things are kept apart: the language of the
 * interface, which the editors of a page share, and that of the formulas, which in a player is the
 * one it was loaded with.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { giveFormula2Calc } from '../calculation/language/CalcParser'
import { CCalcul } from '../calculation/objects/CCalcul'
import { ask } from '../dialogs/ask'
import { functionForm } from '../dialogs/numberForms'
import { infoHist } from '../editing/descriptions'
import { base64Decode } from '../kernel/base/figureCode'
import { CalcNatures } from '../kernel/base/kinds'
import { getText, getUiLanguage, type Language, setBaseTexts } from '../kernel/base/texts'
import { CImplementationProto } from '../kernel/figure/CImplementationProto'
import { create } from '../kernel/model/record'
import { everything } from '../objects/everything'
import { CPointBase } from '../objects/geometry/points'
import { CEditeurFormule } from '../objects/texts/CEditeurFormule'
import { Recipe } from '../player/figures/Recipe'
import { type KvxApp, type KvxAppLecteur, kvxLoad, type LoadOptions } from '../player/kvxLoad'
import { editorTables } from '../player/parts'
import { baseTables } from '../texts/baseTables'
import { icon } from './icons'

let places: HTMLElement[] = []

function load(options: LoadOptions) {
  const place = document.createElement('div')
  document.body.append(place)
  places.push(place)
  return kvxLoad(place, { width: 800, height: 600 }, options)
}

// The texts are shared by all tests of the page, and a test may leave them in another language.
beforeEach(() => setBaseTexts(baseTables.fr))
afterEach(() => {
  for (const place of places) place.remove()
  places = []
  // Otherwise the fixed `Math.random` and the slow Arabic table would reach into the tests that
  // follow.
  vi.restoreAllMocks()
})

const calculations = (app: KvxApp) =>
  app.listePr.col.filter(
    object => object instanceof CCalcul && object.nomCalcul !== 'pi',
  ) as CCalcul[]

test('a figure of every class goes through all languages and comes back as it was', async () => {
  // With real chance, a value that depends on it would differ at every recalculation, and the
  // comparison with `known` would fail.
  vi.spyOn(Math, 'random').mockReturnValue(0.5)
  const fig = everything().getBase64Code()
  const app = (await load({ language: 'fr', fig, displayOnLoad: false })) as KvxApp
  // An object that does not exist gives false instead of a number, so a change of existence is
  // noticed as well.
  const values = () =>
    app.listePr.col
      .filter(object => object.estDeNatureCalcul(CalcNatures.NTteValR))
      .map(object => [object.getNom(), object.existe && object.rendValeur()])
  const [first, known] = [app.getBase64Code(), values()]
  const texts = new Set<string>()
  // French comes last because the figure was loaded in it: only then can the final code be
  // compared with the first.
  for (const language of ['en', 'de', 'ar', 'es', 'fr'] as const) {
    // The point becomes a step before the language changes and is undone after it, so undo has to
    // bring back a state that was recorded under the previous language.
    app.ajouteElement(create(CPointBase, app.listePr, { x: 50, y: 50 }))
    app.gestionnaire.enregistreFigureEnCours('PtLib')
    await app.setLanguage(language)
    app.annule()
    // A dialog that was closed with "OK" and no change
    app.gestionnaire.enregistreFigureEnCours('ModifObj')
    // Recording an unchanged figure must add no step, as a new step would end the chance to redo.
    // The point goes and comes once more under the new language.
    expect(app.gestionnaire.refairePossible(), language).toBe(true)
    app.refait()
    app.annule()
    for (const each of calculations(app)) {
      texts.add(each.chaineCalcul)
      // What is shown can be typed.
      if (each.nomCalcul !== 'unfinished')
        expect(giveFormula2Calc(app.listePr, each, each.chaineCalcul), each.chaineCalcul).toBe(true)
    }
    // Values are compared twice: after a recalculation in place, and after the figure was written
    // to its code and read again.
    app.calculate()
    expect(values(), language).toEqual(known)
    app.ouvre(base64Decode(app.getBase64Code()))
    expect(values(), language).toEqual(known)
  }
  // Without this the test could pass if no formula were ever translated: the English `if` must
  // have been shown in some round.
  expect(texts).toContain('max(x,y)-if(x<y,1,2)')
  expect(app.getBase64Code()).toBe(first)
})

test('figures of one page speak their own languages, and its editor the one it began with', async () => {
  const figure = new Recipe()
  // The sum of 1 and 2 is 3 at first, so the 10 expected below (1+2+3+4) can only come from the
  // formula that is typed.
  const calculAssocie = figure.calculation('a', 'somme(k,k,1,2,1)')
  figure.add(CEditeurFormule, { calculAssocie })
  const fig = figure.code()
  const player = (language: Language) =>
    load({ language, isEditable: false, fig }) as Promise<unknown> as Promise<KvxAppLecteur>
  // All three begin to load before any is awaited, so that their languages could get mixed up.
  const loads = [
    load({ language: 'en', fig }) as Promise<KvxApp>,
    player('fr'),
    player('de'),
  ] as const
  const [app, ...players] = await Promise.all(loads)
  const [french, german] = players.map(({ docs }) => docs[0].listePr)
  // Each row has a list, a formula in its own language, and the same one in the language of
  // another figure, which must be refused.
  for (const [list, typed, other] of [
    [app.listePr, 'sum(k,k,1,4,1)', 'somme(k,k,1,4,1)'],
    [french, 'somme(k,k,1,4,1)', 'summe(k,k,1,4,1)'],
    [german, 'summe(k,k,1,4,1)', 'sum(k,k,1,4,1)'],
  ] as const) {
    const field = list.col.at(-1) as CEditeurFormule
    field.setEditorValue(other)
    expect(field.validation(true), other).toBe(false)
    field.setEditorValue(typed)
    expect(field.validation(true), typed).toBe(true)
    expect(field.calculAssocie.chaineCalcul).toBe(typed)
    expect(field.calculAssocie.rendValeur()).toBe(10)
  }
  // The two players have not changed the words of the interface, though they were loaded with
  // other languages.
  expect([getUiLanguage(), getText('Annuler')]).toEqual([
    'en',
    (await editorTables.en()).default.Annuler,
  ])
  app.remove()
  // Several editors speak that of the last one that asks for any.
  for (const language of ['de', 'es', undefined]) await load({ language, fig })
  // Three entries are expected: the removed editor has left none and the players have no such
  // element. The editor loaded in German has turned to Spanish, and the one that asks for nothing
  // joins in.
  const spoken = [...document.querySelectorAll<HTMLElement>('.kvxEditor')].map(({ lang }) => lang)
  expect(spoken).toEqual(['es', 'es', 'es'])
})

test('of two languages chosen in haste the last one stays, however slow the first', async () => {
  const app = (await load({ language: 'en' })) as KvxApp
  const arabic = editorTables.ar
  // The real function was taken out before, since `editorTables.ar` now leads to this one, which
  // would call itself.
  vi.spyOn(editorTables, 'ar').mockImplementation(async () => {
    await new Promise(resolve => setTimeout(resolve, 200))
    return arabic()
  })
  await Promise.all([app.setLanguage('ar'), app.setLanguage('de')])
  expect([getUiLanguage(), places[0].querySelector<HTMLElement>('.kvxEditor')?.dir]).toEqual([
    'de',
    'ltr',
  ])
  // What a tool has applied is told in the reader's words.
  const applied = create(CImplementationProto, app.listePr, { nomProto: 'Carre' })
  expect(infoHist(applied)).toContain(getText('Carre'))
  // Who fills in a dialog by now is not disturbed, not by another editor of the page either.
  const other = (await load({ language: 'de' })) as KvxApp
  // Not awaited yet: the promise stays open as long as the dialog does.
  const asked = ask(app, functionForm)
  const words = getText('Annuler')
  await other.setLanguage('es')
  // Time enough for a change that wrongly does not wait for the dialog to show itself.
  await new Promise(resolve => setTimeout(resolve, 200))
  expect([getUiLanguage(), getText('Annuler')]).toEqual(['de', words])
  places[0].querySelector<HTMLElement>('dialog .buttons button:last-child')?.click()
  await asked
  await expect.poll(getUiLanguage).toBe('es')
})

test('the arrows of "Undo" and "Redo" follow the direction of reading', async () => {
  const app = (await load({ language: 'en' })) as KvxApp
  const arrows = (['Annuler', 'Refaire', 'ZoomPlus'] as const).map(icon)
  // Computed styles need elements that are in the page, and the direction is that of the editor
  // element. `ZoomPlus` is there for comparison, as it must not turn.
  places[0].querySelector('.kvxEditor')?.append(...arrows)
  const turned = () => arrows.map(arrow => getComputedStyle(arrow).transform !== 'none')
  expect(turned()).toEqual([false, false, false])
  await app.setLanguage('ar')
  expect(turned()).toEqual([true, true, false])
})

test('a function has no name that formulas of another language know', async () => {
  const { listePr: list } = (await load({ language: 'fr' })) as KvxApp
  const control = functionForm.fields.nomCalcul.build(
    { list, object: null, ask: async () => null },
    undefined,
  )
  // The name `u` is free and has to pass; without it, a field that refuses everything would
  // satisfy the test.
  const refused = ['fakt', 'sum', 'nCr', 'u'].filter(name => {
    ;(control.element as HTMLInputElement).value = name
    return 'error' in control.read({})
  })
  expect(refused).toEqual(['fakt', 'sum', 'nCr'])
})
