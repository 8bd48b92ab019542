/*
 * Builds figures whose objects ask for huge amounts of computing, and checks that such an object
 * gives up while the rest still works. Most tests fill a `figure`, write it to bytes and open it
 * again through `reopened`, then look at `existe` and `work` in the new list. Others go on to move
 * a variable, run start-up macros or press a loop. The helpers of `figure` add objects in the
 * order in which they depend on each other, so an index found while building also serves after
 * reopening.
 */
import { beforeAll, expect, test, vi } from 'vitest'
import { CalcParser } from '../calculation/language/CalcParser'
import { type CCalcul, CFonc } from '../calculation/objects/CCalcul'
import { CVariableBornee } from '../calculation/objects/CVariableBornee'
import { CDerivee } from '../calculation/objects/derivatives'
import { CCalcMat, CMatriceParForm } from '../calculation/objects/matrices'
import { CMesureX } from '../calculation/objects/measures'
import { CIntegrale, CMaxFonc } from '../calculation/objects/searches'
import { CSuiteRec } from '../calculation/objects/sequences'
import { CSomme } from '../calculation/objects/sums'
import { BinaryInputStream } from '../kernel/base/stream'
import { setBaseTexts } from '../kernel/base/texts'
import { WindowSize } from '../kernel/base/values'
import { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import { CPrototype } from '../kernel/figure/CPrototype'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { CListeObjets } from '../kernel/model/CListeObjets'
import { mostWork } from '../kernel/model/work'
import { frameFigures } from '../player/figures/frames'
import { startFigure } from '../player/figureView'
import fr from '../texts/base/fr'
import { CObjetDuplique } from './display/CObjetDuplique'
import { CLieuDePoints } from './display/loci'
import { CMilieu, CPointDansRepere } from './geometry/derivedPoints'
import type { CRepere } from './geometry/frame'
import { CDroiteAB } from './geometry/lines'
import { CLieuObjetParVariable } from './geometry/objectLoci'
import type { CPt } from './geometry/points'
import type { CMacro } from './macros/CMacro'
import { CMacroConstructionIterative } from './macros/constructionMacros'
import { CMacroBoucleAvecAnimation } from './macros/loops'
import { pressSurMacro } from './macros/press'
import { CMacroSuiteMacros } from './macros/sequence'
import { CMacroIncrementationVariable } from './macros/valueMacros'
import { CCommentaire } from './texts/CCommentaire'
import { CLatex } from './texts/CLatex'

beforeAll(() => setBaseTexts(fr))

/** A figure in a frame; what it holds is written in a line each. */
function figure() {
  const r = frameFigures.orthonormal('radian', {})
  const repereAssocie = r.list.getByTag('rep') as CRepere
  // The first line through two points found in the list serves as the axis on which the points of
  // all curves run.
  const axis = r.list.col.find(object => object instanceof CDroiteAB) as CDroiteAB
  let curves = 0
  // Indices from 0 to 4999 make 5000 terms a sum, so one sum within another has 25,000,000.
  const numbers = { indiceMin: r.value('0'), indiceMax: r.value('4999') }
  const between = { a: r.value('0'), b: r.value('3') }
  return {
    r,
    f: (nomCalcul: string, chaineCalcul: string) => r.add(CFonc, { nomCalcul, chaineCalcul }),
    matrix: (nomCalcul: string, size: number) =>
      r.add(CMatriceParForm, {
        nomCalcul,
        nbrow: r.value(`${size}`),
        nbcol: r.value(`${size}`),
        calcul: CalcParser.parse('1/(i+j)', r.list, ['i', 'j']),
      }),
    comment: (chaineCommentaire: string) => r.add(CCommentaire, { chaineCommentaire }),
    text: (chaineCommentaire: string, tag = '') => r.add(CLatex, { chaineCommentaire, tag }),
    variable: (nomCalcul: string, valeur = 1) =>
      r.add(CVariableBornee, { nomCalcul, valeur, valeurMini: 0, valeurMaxi: 5000, valeurPas: 1 }),
    // The cast lets a derivative be passed on as the function of the next one.
    derivative: (nomCalcul: string, fonctionAssociee: CFonc) =>
      r.add(CDerivee, { nomCalcul, fonctionAssociee }) as unknown as CFonc,
    sequence: (fonctionAssociee: CFonc, terms: number) =>
      r.add(CSuiteRec, {
        nomCalcul: 'u',
        fonctionAssociee,
        premierTerme: r.value('0.3'),
        nombreTermes: r.value(`${terms}`),
      }),
    greatest: (fonctionAssociee: CFonc) =>
      r.add(CMaxFonc, { nomCalcul: 'm', fonctionAssociee, ...between }),
    integral: (fonctionAssociee: CFonc) =>
      r.add(CIntegrale, { nomCalcul: 'm', fonctionAssociee, ...between, n: r.value('200') }),
    sum: (nomCalcul: string, indice: CVariableBornee, terme: CCalcul | CSomme) =>
      r.add(CSomme, { nomCalcul, indice, terme, ...numbers }),
    /** The curve of a formula in X. */
    curve(formula: string, nombreDePoints = 5000) {
      // A point on the axis gives the value of X through its measure, and the locus follows the
      // plotted point as that one moves. For the first curve `sin(a*X)` becomes `sin(a*x1)`; the
      // counter gives each further curve a measure name of its own.
      const pointLieGenerateur = r.onLine(axis, 2)
      const nomCalcul = `x${++curves}`
      // The measure goes in before the formulas are made, because they refer to it by name.
      r.add(CMesureX, { nomCalcul, pointMesure: pointLieGenerateur, repereAssocie })
      const [abs, ord] = [nomCalcul, formula.replaceAll('X', nomCalcul)].map(text => r.value(text))
      const pointATracer = r.add(CPointDansRepere, { rep: repereAssocie, abs, ord })
      return r.add(CLieuDePoints, { pointATracer, pointLieGenerateur, nombreDePoints })
    },
    copies: (elementAssocie: CElementGraphique, variableGeneratrice: CVariableBornee, n: number) =>
      r.add(CLieuObjetParVariable, {
        elementAssocie,
        variableGeneratrice,
        nombreTraces: r.value(`${n}`),
      }),
  }
}

type Figure = ReturnType<typeof figure>

/**
 * Goes through the bytes, so the tests see a figure computed afresh on opening and not the state
 * left by building it. The window has to be set before `startFigure`, which works with it.
 */
const reopened = (doc: CKorvantixDoc): CKorvantixDoc => {
  const again = new CKorvantixDoc('fig')
  again.read(new BinaryInputStream(doc.getBytes()))
  again.dimf = new WindowSize(900, 600)
  startFigure(again)
  return again
}

/** f0, f1, … each made of the one before. */
function chain({ f }: Figure, count: number, first: string, next: (before: string) => string) {
  // The functions are named f0 to f(count - 1), and the last is returned. If each calls the one
  // before twice, f29 leads to 2^29 calls of f0, over 500 million.
  let last = f('f0', first)
  for (let i = 1; i < count; i++) last = f(`f${i}`, next(`f${i - 1}`))
  return last
}

// Each row builds a figure and returns the object that should not exist after reopening. The first
// one would need 5000 points times 400 times 400 terms, which is 800 million.
test.each<[string, (f: Figure) => CElementBase]>([
  ['a curve of sums of sums', f => f.curve('somme(somme(sin(i*j*X),i,1,400,1),j,1,400,1)')],
  [
    '40 curves of sums',
    f => {
      // One curve has 5000 points of 1000 terms, 5 million in all, and 40 have 200 million. The
      // test looks at the last, which comes after the work of the others.
      f.f('f', 'somme(sin(k*x),k,1,1000,1)')
      return Array.from({ length: 40 }, (_, i) => f.curve(`f(X+${i})`))[39]
    },
  ],
  ['a sequence of sums', f => f.sequence(f.f('f', 'somme(sin(k*x),k,1,199999,1)/10^6'), 100_000)],
  ['a search among sums', f => f.greatest(f.f('f', 'somme(sin(k*x),k,1,199999,1)'))],
  ['an integral of sums', f => f.integral(f.f('f', 'somme(sin(k*x),k,1,199999,1)'))],
  [
    'sums through the figure',
    f => {
      const [k, m] = [f.variable('k'), f.variable('m')]
      return f.sum('t', m, f.sum('s', k, f.r.calculation('p', 'k*m')))
    },
  ],
  [
    'a curve in 100,000 states',
    f => {
      // Each state of `a` needs the whole curve again: 100,000 times 5000 points.
      const a = f.variable('a')
      return f.copies(f.curve('sin(a*X)'), a, 100_000)
    },
  ],
  [
    'a formula in 100,000 states',
    f => {
      const a = f.variable('a')
      return f.copies(f.text('\\Val{a,9}'), a, 100_000)
    },
  ],
  ['a text 250,000 times', f => f.copies(f.comment('a'), f.variable('a'), 250_000)],
  [
    'five more drawings of 200,000 points',
    f => {
      // The five copies repeat the drawing of one locus, a million points together, and the last
      // of them is the one checked.
      const elementDuplique = f.copies(f.r.point(1, 1), f.variable('a'), 200_000)
      return Array.from({ length: 5 }, () => f.r.add(CObjetDuplique, { elementDuplique }))[4]
    },
  ],
  [
    'functions of functions and a derivative',
    f => {
      f.derivative(
        'g',
        chain(f, 30, 'x/2+1', before => `${before}(${before}(x))`),
      )
      return f.r.calculation('s', 'g(1)')
    },
  ],
  [
    'formulas that rewrite formulas',
    f => {
      // Written out in full, each function holds the one before twice, so f29 would contain f0
      // 2^29 times. The text asks for such rewriting, not just for a value.
      chain(f, 30, 'x+1', before => `${before}(x)+${before}(x+1)`)
      f.r.calculation('s', 'core(f29(1))')
      return f.text('\\ForSimp{f29}\\ForRep{f29}\\For{s}')
    },
  ],
  [
    'derivatives of derivatives',
    f => {
      // Product and quotient rules make each formula longer than the one it comes from, and the
      // text shows the sixth derivative a hundred times.
      let last = f.f('g0', '(x^2+1)/(x^3-2)*sin(x*exp(x))')
      for (let i = 1; i < 30; i++) last = f.derivative(`g${i}`, last)
      return f.text('\\For{g6}'.repeat(100))
    },
  ],
  [
    'texts of texts',
    f => {
      // Each text names the one before 99 times. Already t1 would hold 99 times 99 values, 9,801,
      // and every further text multiplies that by 99 again.
      f.r.calculation('s', '1')
      const texts = Array.from({ length: 40 }, (_, i) =>
        f.text(`\\Val{s}\\Lat{t${i - 1}}`.repeat(99), `t${i}`),
      )
      return texts[1]
    },
  ],
  [
    'powers of large matrices',
    f => {
      // A plain product of two such matrices takes 300^3 multiplications, 27 million, and the
      // formula needs many products.
      f.matrix('A', 300)
      return f.r.add(CCalcMat, { nomCalcul: 'B', chaineCalcul: 'A^200*A^200*A^200' })
    },
  ],
])('%s leave the rest of the figure alone', (_, fill) => {
  const built = figure()
  const heavy = fill(built)
  // The light curve is added after the heavy object, so it shows whether anything is left for what
  // comes later in the list. As the last object it is found by `at(-1)`.
  built.f('light', 'sin(x)')
  built.curve('light(X)', 500)
  const { col } = reopened(built.r.doc).listePr
  expect([col[heavy.index].existe, col.at(-1)?.existe]).toEqual([false, true])
})

/** Of what the dialogs accept, the largest that a class might use, and its share of what it may do. */
test.each<[string, number, (f: Figure) => CElementBase]>([
  [
    'a curve of an integral',
    30,
    f => {
      f.f('f', 'sin(x)/(x+20)')
      f.f('g', 'integrale(f(t),t,0,x)')
      return f.curve('g(X)')
    },
  ],
  ['a sequence', 10, f => f.sequence(f.f('f', '3.9*x*(1-x)'), 100_000)],
  [
    'a sequence of integrals',
    30,
    f => f.sequence(f.f('f', 'integrale(exp(-t^2),t,0,x)+0.5'), 10_000),
  ],
  ['a curve of an integral over leaps', 10, f => f.curve('integrale(intgr(10*t),t,0,X)')],
  ['a normal law', 30, f => f.curve('integrale(exp(-t^2/2)/sqrt(2*pi),t,0,X)')],
  [
    'the last of eight Fourier series',
    20,
    f => {
      // For each x, `s` asks for a(0) to a(10), eleven integrals that do not depend on x. Eight
      // curves of 200 points ask for them 17,600 times.
      f.f('f', 'x^2')
      f.f('a', 'integrale(f(t)*cos(x*t),t,-pi,pi)/pi')
      f.f('s', 'a(0)/2+somme(a(k)*cos(k*x),k,1,10,1)')
      return Array.from({ length: 8 }, (_, i) => f.curve(`s(X)+${i}`, 200))[7]
    },
  ],
  [
    'a sum through the figure',
    10,
    f => {
      const k = f.variable('k')
      return f.sum('s', k, f.r.calculation('t', '1/(k+1)^2'))
    },
  ],
  [
    'a family of curves',
    50,
    f => {
      // 500 curves of 500 points each make 250,000 points.
      const a = f.variable('a')
      return f.copies(f.curve('sin(a*X)', 500), a, 500)
    },
  ],
  ['a matrix', 10, f => f.matrix('A', 316)],
  [
    'a table of numbers',
    100,
    f => {
      // The inner locus is itself copied by the outer one, which gives 100 times 100 texts.
      const [a, b] = [f.variable('a'), f.variable('b')]
      f.r.calculation('c', 'a+100*b')
      return f.copies(f.copies(f.comment('#Val(c,2)'), a, 100), b, 100)
    },
  ],
  [
    'a sixth derivative',
    10,
    f => {
      let last = f.f('g0', '(x^2+1)/(x^3-2)')
      for (let i = 1; i < 7; i++) last = f.derivative(`g${i}`, last)
      return f.r.calculation('s', 'g6(1)')
    },
  ],
])('%s of the largest size is computed', (_, share, fill) => {
  const built = figure()
  const { index } = fill(built)
  // The share counts in 200ths of `mostWork`: 10 allows 5 percent of it, 100 allows half. The
  // object must exist and stay within that share.
  const { existe, work } = reopened(built.r.doc).listePr.col[index]
  expect([existe, (200 * work) / mostWork <= share]).toEqual([true, true])
})

test('what was too heavy comes back, and has left no trace of its attempts', () => {
  const built = figure()
  const n = built.variable('n', 5000)
  built.curve('somme(sin(k*X),k,1,n,1)')
  const { listePr: list } = reopened(built.r.doc)
  // From `n` on the list holds the variable, the point on the axis, its measure, the plotted point
  // and the curve. The measure is skipped, and the check of the name below confirms where the
  // slice begins.
  const [slider, x, , point, curve] = list.col.slice(list.col.findIndex(o => o.getNom() === 'n'))
  // A locus moves these two points while it samples. Their state is compared at the end, so an
  // attempt that was broken off must have put them back.
  const state = () => ([x, point] as CPt[]).map(({ existe, x, y }) => [existe, x, y])
  const before = state()
  expect([n.nomCalcul, curve.existe]).toEqual(['n', false])
  // With n = 5 the curve takes 25,000 terms and is drawn; with 5000 it takes 25 million and has to
  // vanish again.
  for (const [value, drawn] of [
    [5, true],
    [5000, false],
  ] as const) {
    ;(slider as CVariableBornee).donneValeur(value)
    list.positionneDependantsDe(false, new WindowSize(900, 600), slider)
    expect(curve.existe).toBe(drawn)
  }
  expect(state()).toEqual(before)
})

test('constructions at the start share the work of one recomputation', () => {
  const { r } = figure()
  const { list, doc } = r
  const ends = [r.point(10, 10), r.point(500, 300)]
  // What is added from here on is the model for the prototype; the two ends before it are its
  // sources and go first into `all`.
  const start = list.longueur()
  const [point1, point2] = ends
  const middle = r.add(CMilieu, { point1, point2 })
  const pointLieGenerateur = r.onLine(r.segment(point1, point2), 0.3)
  const pointATracer = r.add(CMilieu, { point1: pointLieGenerateur, point2: middle })
  const locus = r.add(CLieuDePoints, { pointATracer, pointLieGenerateur, nombreDePoints: 5000 })
  const [all, results] = [new CListeObjets(), new CListeObjets()]
  for (const object of [...ends, ...list.col.slice(start)]) all.add(object)
  for (const object of [middle, locus]) results.add(object)
  const proto = CPrototype.fromFigure(list, CPrototype.mixtes, 2, all, results)
  doc.tablePrototypes.push(proto)
  // Takes the model out of the figure again once the prototype holds it, so that the constructions
  // come from the macros alone.
  list.col.length = start
  // 40 macros of 2000 passes ask for 80,000 passes, each with several objects and a locus of 5000
  // points. Every other macro takes the two ends in reverse.
  const macros = Array.from({ length: 40 }, (_, i) =>
    r.add(CMacroConstructionIterative, {
      intitule: `${i}`,
      proto,
      nbIter: 2000,
      nbSourcesPourIter: 1,
      listeAssociee: i % 2 ? [...ends].reverse() : ends,
    }),
  )
  list.macroDemarrage = r.add(CMacroSuiteMacros, { listeAssociee: macros })
  // Errors reported while the figure opens are expected here, so the console is silent for just
  // that call.
  const quiet = vi.spyOn(console, 'error').mockImplementation(() => {})
  const { col } = reopened(doc).listePr
  quiet.mockRestore()
  expect(col.length).toBeLessThan(100_000)
  // At least 2000 middles means as many as one macro makes in full, and none of those counted may
  // be without existence. The bound on the length above shows that not everything was built.
  const built = col.filter(object => object instanceof CMilieu && object.estElementFinal)
  expect([built.length >= 2000, built.every(object => object.existe)]).toEqual([true, true])
})

test('a press on a loop is answered soon, however many steps each of its values takes', () => {
  const { r, variable } = figure()
  const [changed, variableAssociee] = [variable('v'), variable('w')]
  r.calculation('h', 'somme(somme(sin(i*j*v),i,1,400,1),j,1,400,1)')
  const step = r.add(CMacroIncrementationVariable, { variableAssociee: changed })
  const hundred = (macro: CMacro) =>
    r.add(CMacroSuiteMacros, { listeAssociee: Array.from({ length: 100 }, () => macro) })
  // For each value of `w` the step runs 100 times 100 times, so a full loop would take some 50
  // million steps. `h` depends on `v` with 160,000 terms, which makes recomputing it at each step
  // far too slow.
  const macroFinBoucle = hundred(hundred(step))
  const loop = { variableAssociee, macroFinBoucle, animationVisible: false }
  r.list.positionneFull(false, r.doc.dimf)
  pressSurMacro(r.add(CMacroBoucleAvecAnimation, loop))
  // No timer can fire between the press and this stop, so whatever `v` has reached was done by the
  // press itself. It starts at 1 and ends at its maximum of 5000, which the 10,000 steps for one
  // value of `w` are enough to reach.
  r.list.arreteMacros()
  expect(changed.valeur).toBe(5000)
})
