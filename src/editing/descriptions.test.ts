/*
 * Checks the descriptions over one object of many kinds and over the languages. Snapshots hold
 * which class answers for which, further tests look for gaps in the sentences, and the last ones
 * compare sentences before and after `spelt` and `directed`. Texts and language are settings
 * shared by the whole module, so a test that depends on them sets them first.
 */
import { expect, test, vi } from 'vitest'
import { ObjectNatures } from '../kernel/base/kinds'
import { addTexts, setBaseTexts, setUiLanguage, supportedLanguages } from '../kernel/base/texts'
import { CPrototype } from '../kernel/figure/CPrototype'
import type { CElementBase } from '../kernel/model/CElementBase'
import { CListeObjets } from '../kernel/model/CListeObjets'
import { CTransformation } from '../objects/display/transformations'
import { everything } from '../objects/everything'
import { editorTables } from '../player/parts'
import fr from '../texts/base/fr'
import english from '../texts/editor/en'
import { answers, calledBy } from './answers'
import { chIndSource } from './applicable'
import { getNom, getTypeName } from './describe/composedNames'
import { info, infoHist } from './describe/infoHist'
import { complementInfo } from './describe/transformations'
import { compHist } from './descriptions'
import { directed, embedded, spelt } from './sentence'

// The snapshots change when a class gains or loses an answer of its own, which makes a fallback to
// its base visible.
test('no class answers as its base by accident', () => {
  const isDrawn = (object: CElementBase) => object.estDeNature(ObjectNatures.NTtObj)
  expect(answers(infoHist)).toMatchSnapshot('infoHist')
  expect(answers(info)).toMatchSnapshot('info')
  expect(answers(compHist)).toMatchSnapshot('compHist')
  expect(answers(getNom, isDrawn)).toMatchSnapshot('getNom')
  // `getTypeName` and `complementInfo` are run with texts in place, from here on.
  setBaseTexts(fr)
  addTexts(english)
  expect(calledBy(getTypeName, isDrawn)).toMatchSnapshot('getTypeName')
  expect(answers(complementInfo, o => o instanceof CTransformation)).toMatchSnapshot(
    'complementInfo',
  )
})

test('no description lacks a word in any language', async () => {
  // A warning on the console counts as a failure as well, in the last line of the test.
  const missing = vi.spyOn(console, 'warn')
  setBaseTexts(fr)
  const objects = everything().listePr.col
  // With the same two names everywhere, an unnamed object can't put "null" into a sentence and
  // hide a real gap.
  for (const object of objects) Object.assign(object, { nom: 'A', nomCalcul: 'a' })
  for (const language of supportedLanguages) {
    addTexts((await editorTables[language]()).default)
    const told = [info, infoHist, compHist].flatMap(tell => objects.map(object => tell(object)))
    // Besides "undefined" and "null", two spaces after a letter betray an empty word, and two line
    // breaks an empty line. Matrix columns also stand three spaces apart, but after digits.
    expect(told.filter(text => /undefined|null|\p{L} {2}|\n\n/u.test(text))).toEqual([])
  }
  expect(missing).not.toHaveBeenCalled()
})

test('a construction asks for each of its sources by what that is', async () => {
  addTexts((await editorTables.fr()).default)
  const { listePr: list } = everything()
  // Maps the words of the question to the classes that get it.
  const asked: Record<string, string[]> = {}
  for (const object of list.col) {
    const sources = new CListeObjets()
    sources.add(object)
    // The object is the only source of its prototype, so the question at index 0 is about it.
    const proto = CPrototype.fromFigure(list, CPrototype.mixtes, 1, sources, new CListeObjets())
    const kind = chIndSource(proto, 0)
    // The set drops repeats, for a class can occur several times in the list.
    asked[kind] = [...new Set([...(asked[kind] ?? []), object.className])]
  }
  // What has no name there is never a source.
  const { '': _, ...named } = asked
  expect(named).toMatchSnapshot()
})

test('in Arabic, short words join the next one, and names and formulas keep their direction', () => {
  setUiLanguage('ar')
  // Makes the rows below readable: the angle brackets stand for the invisible characters that open
  // and close a left-to-right stretch.
  const isolated = (text: string) => text.replaceAll('⟨', '\u2066').replaceAll('⟩', '\u2069')
  for (const [built, read] of [
    ['M : نقطة مرتبطة بـ مستقيم (AB)', '⟨M⟩ : نقطة مرتبطة بمستقيم ⟨(AB)⟩'],
    ['نصف مستقيم [OA) مرورا بـ نقطة1', 'نصف مستقيم ⟨[OA)⟩ مرورا بـ نقطة1'],
    ['مستقيم مواز لـ المتجهة AB', 'مستقيم مواز للمتجهة ⟨AB⟩'],
    ['M : منتصف لـ [AB]', '⟨M⟩ : منتصف ⟨[AB]⟩'],
    ['سطح حدوده c1, A و B', 'سطح حدوده ⟨c1⟩، ⟨A⟩ و ⟨B⟩'],
    ['F(x) = z+x (دالة عقدية)', '⟨F(x) = z+x⟩ (دالة عقدية)'],
    ['القيمة :\n- 1   2', 'القيمة:\n⟨- 1   2⟩'],
  ])
    expect(directed(spelt(built))).toBe(isolated(read))
  // Brackets that point outwards belong to the interval and are isolated with it.
  expect(directed(']-∞;+∞[')).toBe(isolated('⟨]-∞;+∞[⟩'))
  // Lists are searched by the first letter.
  expect(directed('d1')).toBe('d1')
  // Works line by line: the one with Arabic words is wrapped as right-to-left, and the bare
  // formula stays as it is.
  expect(embedded('M : نقطة\nx = 2')).toBe('\u2067M : نقطة\u2069\nx = 2')
  // In a language written from left to right no marks are added.
  setUiLanguage('fr')
  expect(directed(spelt('M : point, A'))).toBe('M : point, A')
})

test('what is put together from the same parts reads as the language wants it', () => {
  for (const [language, built, read] of [
    [
      'fr',
      'point d’intersection de le cercle c et de la droite (AB)',
      'du cercle c et de la droite',
    ],
    ['fr', 'droite parallèle à le vecteur AB', 'parallèle au vecteur AB'],
    ['es', 'punto ligado a el segmento [AB]', 'ligado al segmento [AB]'],
    ['es', 'recta que pasa por O y I', 'por O e I'],
    ['de', 'M : Punkt', 'M: Punkt'],
    ['en', 'M : random matrix 2x3', 'M: random 2x3 matrix'],
    ['en', 'G : barycenter of (A;1) (B;f(1,2))', 'G: barycenter of (A, 1), (B, f(1, 2))'],
  ] as const) {
    // The language must be set before `spelt`, whose rules depend on it. Some rows give just the
    // part of the sentence that changes, hence `toContain`.
    setUiLanguage(language)
    expect(spelt(built)).toContain(read)
  }
})
