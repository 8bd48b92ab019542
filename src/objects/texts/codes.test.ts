/*
 * Each test builds a small figure with Recipe, adds values and then the texts that name them, and
 * has the list work everything out. Only after that step are the strings that the texts show, or
 * their sizes, compared with what is expected. Most tests keep their cases in rows of typed text
 * and shown text, so a new case is one more row. Texts find a value by name among what stands
 * before them, so the order in which objects are added is part of each case.
 */
import { beforeAll, expect, test } from 'vitest'
import { CCalcul, CCalculComplexe, CFonc, CFoncComplexe } from '../../calculation/objects/CCalcul'
import type { CValDyn } from '../../calculation/objects/CValDyn'
import { CValeur } from '../../calculation/objects/CValeur'
import { CDerivee } from '../../calculation/objects/derivatives'
import { CCalcMat, CMatrice } from '../../calculation/objects/matrices'
import { CMesureAire, CMesureAngleGeometrique } from '../../calculation/objects/measures'
import { setBaseTexts } from '../../kernel/base/texts'
import { WindowSize } from '../../kernel/base/values'
import type { CElementBase } from '../../kernel/model/CElementBase'
import type { ClassOf } from '../../kernel/model/COb'
import { recordOf } from '../../kernel/model/record'
import { Recipe } from '../../player/figures/Recipe'
import fr from '../../texts/base/fr'
import { implemente } from '../constructions'
import { construction } from '../everything'
import { CIntDroiteDroite } from '../geometry/intersections'
import { CPolygone } from '../geometry/polygons'
import { CMacroAffichantTout } from '../macros/showMacros'
import { classRegistry } from '../registerAll'
import type { CAffLiePt } from './CAffLiePt'
import { CCommentaire } from './CCommentaire'
import { CEditeurFormule } from './CEditeurFormule'
import { CImage } from './CImage'
import { CLatex } from './CLatex'
import { CValeurAffichee } from './CValeurAffichee'
import { textClasses } from './classes'
import { definitionsIn } from './definitions'
import { latexCodes } from './latexCodes'
import { parseMarkup } from './markup'

beforeAll(() => setBaseTexts(fr))

/**
 * Gives a new figure on each call, so a test may add values or change its settings without
 * touching another test. Negative numbers are typed as differences from 0, as in 0-12.
 */
function values(): Recipe {
  const r = new Recipe()
  // Each value leads to a branch of the codes: cos(90) leaves a trace of rounding that has to
  // count as 0, 1/0 does not exist, 1.5*10^25 is beyond what is split into primes, and k is 12/5+1
  // = 3.4, which is not whole.
  const formulas = {
    n: '12',
    m: '0-12',
    h: '0-3/8',
    un: '1',
    big: '1.5*10^25',
    zero: '0',
    reste: 'cos(90)',
    rien: '1/0',
    k: 'n/5+1',
  }
  // Entries come in the order in which they are written, so n is in the figure before k, whose
  // formula uses it.
  for (const [name, formula] of Object.entries(formulas)) r.calculation(name, formula)
  // v is complex by its kind but has the value 1, so \If takes its first choice for it; w = 1+i
  // has the real part 1 too, but its imaginary part sends \If to the second.
  for (const [nomCalcul, chaineCalcul] of Object.entries({
    z: '2+i',
    w: '1+i',
    v: '0-i*i',
    y: '2-i',
  }))
    r.add(CCalculComplexe, { nomCalcul, chaineCalcul })
  r.add(CFonc, { nomCalcul: 'f', chaineCalcul: 'x^2+n*x' })
  return r
}

/**
 * Has to stay equal, letter for letter, to what latexErrorText writes, which its module keeps to
 * itself.
 */
const failed = (code: string) => `\\textcolor{red}{\\text{${code} error}}`

test('codes of LaTeX texts show values and formulas', () => {
  // On the left what is typed, on the right the LaTeX expected, blanks included. In \FracRed{n,m},
  // 12 and -12 have the divisor 12, which leaves 1 over 1 and a negative product, hence " -1". The
  // names pas and u belong to nothing: most codes then give an error text, while \Val stays as
  // typed.
  const rows: [string, string][] = [
    ['\\Val{k}+\\Val{h,1}', '3.4+- 0.4'],
    ['\\Val{n,+}\\Val{m,+}', ' +12 - 12'],
    ['\\Val{un,2,1}x\\Val{m,2,+1}y\\Val{zero,2,+0}', ' x- 12y '],
    ['\\Val{z,2,0}\\Val{y,2,+0}', '2 + i+2 - i'],
    ['\\Val{rien}\\Val{h,999}', '- 0.375'],
    ['\\ValFrac{rien}\\Decomp{rien}/\\FracRed{rien,n}/\\FracRed{n,rien}', '/ / '],
    ['\\ValFrac{h}', '\\dfrac{-3}{8}'],
    ['\\ValFrac{h,+}\\ValFrac{m,+}\\ValFrac{n,+}', ' -\\dfrac{3}{8} -12 +12'],
    ['\\ValFrac{reste}\\ValFrac{reste,+}', '0 +0'],
    ['\\Decomp{n}=\\DecompFull{m}', '2^{2}\\times 3^{1}=-2\\times2\\times3'],
    ['\\Decomp{k}=\\Decomp{big}', '3.4=1.5\\times 10^{25}'],
    ['\\Decomp{un}\\DecompFull{zero}', '10'],
    ['\\Val{big,0}=\\ValFrac{big}', '1.5\\times 10^{25}=1.5\\times 10^{25}'],
    ['\\FracRed{n,m}', ' -1'],
    ['\\FracRed{un,n,+}', ' + \\dfrac{1}{12} '],
    ['\\FracRed{n,zero}!\\FracRed{n,k}', `${failed('FracRed')}!${failed('FracRed')}`],
    ['\\If{un}{\\If{zero}{a}{\\Val{n}}}{b}', '12'],
    ['\\If{un}{\\left\\{\\Val{n}\\right.}{b}', '\\left\\{12\\right.'],
    ['\\If{w}{a}{b}\\If{v}{a}{b}', 'ba'],
    ['x=\\If{n}{a} \\Val{n}', `x=${failed('If')}`],
    [
      '\\If{pas}{a}{b}\\ValFrac{pas}\\Decomp{pas}\\FracRed{pas,n}\\FracRed{n,pas}',
      ['If', 'ValFrac', 'Decomp', 'FracRed', 'FracRed'].map(failed).join(''),
    ],
    ['\\For{f}=\\ForRep{k}', 'x^{2}+nx=\\dfrac{12}{5}+1'],
    ['\\Calc{f}', 'x \\;\\widehat{\\;\\;}\\; 2+n*x'],
    ['\\For{un}\\Calc{rien} \\For{pas}', `11/0 ${failed('For')}`],
    ['\\Val{B,1}', '\\begin{matrix}0.3 & 3.4\\\\3 & 12\\end{matrix}'],
    ['\\ValFrac{A}', '\\begin{matrix}\\frac{1}{3} & \\frac{17}{5}\\\\3 & 12\\end{matrix}'],
    ['\\For{A}', '\\begin{matrix}\\dfrac{1}{3} & k\\\\3 & n\\end{matrix}'],
    ['\\ForSimp{g}=\\ForSimpFrac{g}', '3.4x=\\dfrac{17}{5}x'],
    ['\\ForSimp{d}=\\ForSimpFrac{d}', '0.5x+3.4=\\dfrac{1}{2}x+\\dfrac{17}{5}'],
    ["\\ForRep{q}=\\For{q'}", 'f\\left(3\\right)+3.4t^{2}=k\\times 2\\times 1t^{1}'],
    ['\\CalcSimp{g}=\\Calc{g}', '\\text{3.4*x}=k*x+0*x'],
    ['\\Val{pas}\\Format{n}', '\\Val{pas}\\Format{n}'],
    ['\\Val{n}\\Lat{t}\\Lat{u}', `12 \\Lat{t} ${failed('Lat')}`],
  ]
  const all = rows.map(([text]) => text).join()
  // A code that is added to latexCodes without a row here fails, and its name is in the message.
  // The brace belongs to the search: without it \ValFrac would count as a use of \Val.
  expect(latexCodes.map(({ name }) => name).filter(name => !all.includes(`\\${name}{`))).toEqual([])
  const r = values()
  // The second term is there to vanish: simplified codes show 3.4x, while \Calc still shows 0*x.
  r.add(CFonc, { nomCalcul: 'g', chaineCalcul: 'k*x+0*x' })
  r.add(CFonc, { nomCalcul: 'd', chaineCalcul: '0.5*x+k' })
  const inT = { nomCalcul: 'q', chaineCalcul: 'f(3)+k*t^2', nomsVariables: 't' }
  // The inner call runs first, so q stands in the figure before the derivative that refers to it.
  r.add(CDerivee, { nomCalcul: "q'", fonctionAssociee: r.add(CFonc, inT) })
  const row = (...terms: string[]) => terms.map(term => r.value(term))
  r.add(CMatrice, { nomCalcul: 'A', tabVal: [row('1/3', 'k'), row('3', 'n')] })
  // A is a matrix of formulas, whose terms \For can write; B is calculated from it and shows
  // numbers, so 1/3 appears as 0.3 with one decimal.
  r.add(CCalcMat, { nomCalcul: 'B', chaineCalcul: '1*A' })
  // This text holds the code of its own tag. The last row expects that code to be inserted once,
  // as it stands, and not to be followed in an endless circle.
  r.add(CLatex, { chaineCommentaire: '\\Lat{t}', tag: 't' })
  const texts = rows.map(([chaineCommentaire]) => r.add(CLatex, { chaineCommentaire }))
  r.list.metAJourEtPositionne(false, new WindowSize(600, 400))
  // The typed text is compared as well: showing values must leave it as it was.
  expect(texts.map(text => [text.chaineCommentaire, text.chaineLatex])).toEqual(rows)
})

test('the factors and terms of a formula are written as by hand, whichever code shows them', () => {
  // What rounding has left of 1 is a 1.
  const numbers = ['0', '0.1*3/0.3', '0-1', '2', '0-2']
  // What stands for each of them: without a 0, without the digit of 1, with a sign that joins it
  const rows: Record<string, string[]> = {
    '0': ['', '1', '-1', '2', '-2'],
    '1': ['0', '', '-', '2', '-2'],
    '+': ['+0', '+1', '-1', '+2', '-2'],
    '+0': ['', '+1', '-1', '+2', '-2'],
    '+1': ['+0', '+', '-', '+2', '-2'],
  }
  const r = new Recipe()
  r.calculation('one', '1')
  for (const [i, number] of numbers.entries()) r.calculation(`n${'abcde'[i]}`, number)
  // The star stands for the name of the value. Each beginning ends where the option follows, so
  // one table serves all three codes. With nc = -1 and the option +1, \FracRed{nc,one,+1} reduces
  // to 1 over 1 with a minus, the digit is left out, and "-" remains.
  const shown = Object.keys(rows).flatMap(option =>
    ['\\Val{*,2,', '\\ValFrac{*,', '\\FracRed{*,one,'].map(code => {
      const text = (i: number) => `${code.replace('*', `n${'abcde'[i]}`)}${option}}`
      const texts = numbers.map((_, i) => r.add(CLatex, { chaineCommentaire: text(i) }))
      return { code, option, texts }
    }),
  )
  r.list.metAJourEtPositionne(false, new WindowSize(600, 400))
  for (const { code, option, texts } of shown) {
    // The codes put blanks in different places, such as "+2" from \Val and " +2" from \FracRed,
    // and LaTeX ignores them in formulas.
    const written = texts.map(({ chaineLatex }) => chaineLatex.replaceAll(' ', ''))
    // Code and option stand on both sides only so that a failure tells which case it was.
    expect([code, option, ...written]).toEqual([code, option, ...rows[option]])
  }
})

test('codes of comments, left as they were typed where they name nothing', () => {
  // h is -0.375, so it reads - 0.38 with the usual two decimals and - 0.4 with one. A value that
  // does not exist leaves nothing, but a name that is unknown, or a code that is broken by a line
  // end or not closed, stays as typed.
  const rows: [string, string][] = [
    ['#Val(k) #Val( h , 1 ) #Val(n,+) #Val(m,1,+)', '3.4 - 0.4 + 12 - 12'],
    ['#Val(rien)#For(k)', 'n/5+1'],
    ['#Val(k,+)#Val(h,+)', '+ 3.4- 0.38'],
    // In Arabic the sign of a value stays before it, also behind a look; other letters see to that themselves.
    ['قيمة #G#Val(m)#N\n#Val(m)', 'قيمة #G\u202A- 12\u202C\u200F#N\n- 12'],
    ['#Val(m) cm قيمة', '- 12 cm قيمة'],
    ['قيمة #G#Val(m)#Nn+1 = 0', 'قيمة #G\u202A- 12\u202C#Nn+1 = 0'],
    ['قيمة f = #Val(m) ثم #Val(h,1,+)', 'قيمة f = - 12 ثم \u202A- 0.4\u202C\u200F'],
    ['#Val(pas) #Val(n\n) #Val(n', '#Val(pas) #Val(n\n) #Val(n'],
    ['#Val(f) #Val(A) #For(f)', '#Val(f) #Val(A) x^2+n*x'],
    // A measure has no formula.
    ['#For(AOB)', '#For(AOB)'],
    ['#Val(AOB)#For(AOB)', '45'],
  ]
  const r = values()
  const [a, o, b] = [
    r.point(9, 0, { nom: 'A' }),
    r.point(0, 0, { nom: 'O' }),
    r.point(9, 9, { nom: 'B' }),
  ]
  r.add(CMesureAngleGeometrique, { a, o, b })
  // #Val leaves a matrix as typed, just as it does a function; only \Val in LaTeX texts can write
  // one.
  r.add(CMatrice, { nomCalcul: 'A', tabVal: [[r.value('1'), r.value('2')]] })
  const texts = rows.map(([chaineCommentaire]) => r.add(CCommentaire, { chaineCommentaire }))
  // A value named like another counts for the texts after it alone.
  r.calculation('k', '99')
  const last = r.add(CCommentaire, { chaineCommentaire: '#Val(k)' })
  r.list.metAJourEtPositionne(false, new WindowSize(600, 400))
  expect(texts.map(text => [text.chaineCommentaire, text.chaineAAfficher])).toEqual(rows)
  expect(last.chaineAAfficher).toBe('99')
})

test('a code may have the apostrophe that tablets write', () => {
  const r = values()
  r.add(CFonc, { nomCalcul: "f'", chaineCalcul: '2*x' })
  r.calculation("k'", '7')
  // The values are named with the straight apostrophe and the texts use the curved one, so they
  // meet only if both count as the same. The comment shows the formula as 2*x, LaTeX as 2x.
  const shown = [
    r.add(CCommentaire, { chaineCommentaire: '#Val(k’) #For(f’)' }),
    r.add(CLatex, { chaineCommentaire: '\\Val{k’}\\For{f’}' }),
  ]
  r.list.metAJourEtPositionne(false, new WindowSize(600, 400))
  expect(shown.map(text => text.rendChaineAffichage())).toEqual(['7 2*x', '72x'])
})

test('codes go on naming the same, whatever that is called by now', () => {
  const r = values()
  // Points with y = x² are never three on a line, so the angle exists.
  const [a, o, b] = ['A', 'O', 'B'].map((nom, i) => r.point(i, i * i, { nom }))
  r.add(CMesureAngleGeometrique, { a, o, b })
  const [n, m] = ['n', 'm'].map(
    name => r.list.col.find(value => value.getNom() === name) as CCalcul,
  )
  const tagged = r.add(CLatex, { chaineCommentaire: 'x', tag: 't' })
  // Blanks around a name have to survive a renaming. Q names nothing and stays. Only the first
  // group of \If is a name: the other two are text, even where they read like names.
  const texts = [
    r.add(CCommentaire, { chaineCommentaire: '#Val(AOB) #Val( n ,3)#For(m) #Val(Q)' }),
    r.add(CLatex, { chaineCommentaire: '\\Val{AOB}\\FracRed{m, n}\\Lat{t}\\If{n}{n}{m}' }),
  ]
  const shown = () => texts.map(text => text.chaineCommentaire)
  const before = shown()
  const names = ['O', 'n', 'm', 't']
  // All names change before the figure is updated once. As n and m trade names, replacing one
  // after the other in the text would turn both into the same; each code has to follow its own
  // object.
  const rename = ([vertex, first, second, tag]: readonly string[]) => {
    o.donneNom(vertex)
    n.donneNom(first)
    m.donneNom(second)
    tagged.tag = tag
    r.list.metAJour()
  }
  rename(["O'1", 'm', 'n', 't2'])
  expect(shown()).toEqual([
    "#Val(AO'1B) #Val( m ,3)#For(n) #Val(Q)",
    "\\Val{AO'1B}\\FracRed{n, m}\\Lat{t2}\\If{m}{n}{m}",
  ])
  rename(names)
  expect(shown()).toEqual(before)
  // What has lost its name is still called by it.
  tagged.tag = ''
  expect(shown()).toEqual(before)
})

test('a value stands between its words, with as many decimals as were asked for', () => {
  const r = new Recipe('radian')
  // The angle has the tangent 60/30 = 2, which is 63.43° or 1.11 radians. The figure counts in
  // radians, so the first display needs its degree sign to show degrees.
  const [a, o, b] = [r.point(60, 0), r.point(0, 0), r.point(30, 60)]
  const rows: [CValDyn, object, string][] = [
    [r.calculation('a', '22/7'), { nombreDecimales: 3 }, 'x = 3.143 cm'],
    [r.calculation('b', '22/7'), { nombreDecimales: 0 }, 'x = 3 cm'],
    [
      r.add(CCalculComplexe, { nomCalcul: 'z', chaineCalcul: '1/3+i/7' }),
      { nombreDecimales: 3 },
      'x = 0.333 + 0.143 i cm',
    ],
    // A figure that has come to count in radians
    [r.add(CMesureAngleGeometrique, { a, o, b }), { postChaine: '°' }, 'x = 63.43°'],
    [r.add(CMesureAngleGeometrique, { a, o, b }), { postChaine: '' }, 'x = 1.11'],
  ]
  // The look of a row comes last, so that its own ending replaces " cm".
  const texts = rows.map(([valeurAssociee, look]) =>
    r.add(CValeurAffichee, { valeurAssociee, enTete: 'x = ', postChaine: ' cm', ...look }),
  )
  // The same texts are positioned twice, so the second round also proves that they are written
  // anew when the decimal sign changes.
  for (const decimalDot of [true, false]) {
    r.list.decimalDot = decimalDot
    r.list.positionne(false, new WindowSize(600, 400))
    expect(texts.map(text => text.chaineAAfficher)).toEqual(
      rows.map(([, , shown]) => (decimalDot ? shown : shown.replaceAll('.', ','))),
    )
  }
})

test('texts and pictures are gone while their point is, or the value that they show', () => {
  const r = new Recipe()
  // The two segments are parallel, 50 pixels apart, so their intersection never exists.
  const [droite1, droite2] = [0, 50].map(y => r.segment(r.point(0, y), r.point(90, y)))
  const absent = r.add(CIntDroiteDroite, { droite1, droite2 })
  const [value, none] = [r.calculation('a', '1'), r.calculation('b', '1/0')]
  // The classes keep their value in differently named fields; giving both lets one loop build them
  // all.
  const shown = { valeurAssociee: value, calculAssocie: value }
  const [there, gone] = [r.point(9, 9), absent].map(pointLie =>
    textClasses.map(type => r.add<CAffLiePt>(type, { ...shown, pointLie } as object)),
  )
  gone.push(r.add(CValeurAffichee, { valeurAssociee: none }))
  r.add(CLatex, { chaineCommentaire: 'x', pointLie: absent, tag: 't' })
  const other = r.add(CLatex, { chaineCommentaire: 'a\\Lat{t}b' })
  r.list.positionne(false, new WindowSize(600, 400))
  const existing = [there, gone].map(texts => texts.filter(({ existe }) => existe))
  expect(existing.map(texts => texts.length)).toEqual([textClasses.length, 0])
  // The tagged text is gone with its point, so nothing is inserted, but the blanks that \Lat sets
  // around its content remain.
  expect(other.chaineLatex).toBe('a  b')
})

test('a name that stands twice in a text or formula follows twice, also where a construction is applied', () => {
  const r = new Recipe()
  const [a, o, b, c] = ['A', 'O', 'B', 'C'].map((nom, i) => r.point(i, i * i, { nom }))
  const [n, k] = ['n', 'k'].map(name => r.calculation(name, '2'))
  const angle = r.add(CMesureAngleGeometrique, { a, o, b })
  const latex = '\\Val{AOB}\\Val{n}\\ForSimp{n}\\Val{AOB}'
  const texts = [
    r.add(CCommentaire, { chaineCommentaire: '#Val(AOB)#Val(n)#For(n,2)#Val(AOB)' }),
    r.add(CLatex, { chaineCommentaire: latex }),
    r.add(CValeurAffichee, { valeurAssociee: angle, enTete: 'AOB, AOB: ', postChaine: 'AOB(AOB)' }),
  ]
  // Goes through all registered classes and keeps those whose formula is typed and which need
  // nothing else, so a new class of that kind is tested without being listed. The first object of
  // each is only a trial to ask these questions.
  const formulas = [...classRegistry.values()].flatMap(type => {
    const object = new type(r.list)
    const isTyped = object instanceof CCalcul && !object.estConstant()
    if (!isTyped || recordOf(object).all.some(({ required }) => required)) return []
    const own = { nomCalcul: `c${type.className}`, chaineCalcul: 'AOB+n*AOB-n' }
    return [r.add(type as ClassOf<CCalcul>, own)]
  })
  const written = ['chaineCommentaire', 'enTete', 'postChaine', 'chaineCalcul']
  // A field that an object lacks is undefined, which join writes as nothing, so all four fields
  // can be read from any of them.
  const told = (objects: readonly CElementBase[]) =>
    objects.map(object => written.map(field => object[field as never]).join(''))
  const before = told([...texts, ...formulas])
  // Plain replacement is enough because the letter n stands in these texts only as the name. A
  // word with an n in it would spoil the comparison.
  const renamed = (points: string, value: string) =>
    before.map(text => text.replaceAll('AOB', points).replaceAll('n', value))
  const show = () => r.list.metAJourEtPositionne(false, new WindowSize(600, 400))
  show()
  const proto = construction(r.list, [a, o, b, n], angle, ...texts, ...formulas)
  // The sources are replaced in the order given to the construction: A by B, O by itself, B by C
  // and n by k, so AOB turns into BOC. The first new object is the angle, which slice leaves out.
  const { objects } = implemente(r.list, proto, [b, o, c, k], 16)
  show()
  expect(told(objects.slice(1))).toEqual(renamed('BOC', 'k'))
  o.donneNom('K')
  n.donneNom('m')
  show()
  expect(told([...texts, ...formulas])).toEqual(renamed('AKB', 'm'))
})

test('a heading goes on naming the points of its value', () => {
  const r = new Recipe()
  const [a, b, c] = ['A', 'B', 'C'].map((nom, i) => r.point(i, i * i, { nom }))
  const triangle = r.add(CPolygone, { colPoints: [a, b, c, a] })
  // ABC1 is another name that merely begins like the triangle's and must not change with it.
  const display = r.add(CValeurAffichee, {
    valeurAssociee: r.add(CMesureAire, { polygoneAssocie: triangle }),
    enTete: 'Area of ABC, not of ABC1: ',
    postChaine: ' (ABC)',
  })
  for (const [nom, heading, end] of [
    ['D', 'Area of DBC, not of ABC1: ', ' (DBC)'],
    ['A', 'Area of ABC, not of ABC1: ', ' (ABC)'],
  ]) {
    a.donneNom(nom)
    r.list.positionne(false, new WindowSize(600, 400))
    expect([display.enTete, display.postChaine]).toEqual([heading, end])
  }
})

test('a formula field without a label has the name of what is typed there', () => {
  const r = new Recipe()
  const labels = [CCalcul, CCalculComplexe, CFonc, CFoncComplexe].map((type, i) => {
    const calculAssocie = r.add(type, { nomCalcul: 'abfg'[i], chaineCalcul: '1' })
    return r.add(CEditeurFormule, { calculAssocie }).rendChaineAffichage()
  })
  expect(labels).toEqual(['$a = $', '$b = $', '$f(x) = $', '$g(x) = $'])
})

test('decimal commas of values stand without a blank in LaTeX', () => {
  const r = values()
  r.list.decimalDot = false
  const valeurAssociee = r.calculation('v', '0-3/2')
  r.add(CMatrice, { nomCalcul: 'A', tabVal: [[r.value('0.5'), r.value('1')]] })
  const texts = [
    r.add(CLatex, { chaineCommentaire: '\\Val{k}=\\For{k}' }),
    r.add(CLatex, { chaineCommentaire: '\\Val{A}\\Decomp{v}' }),
    r.add(CCommentaire, { chaineCommentaire: '$(1,#Val(k))$' }),
    r.add(CCommentaire, { chaineCommentaire: '#Val(k)' }),
    r.add(CValeurAffichee, { valeurAssociee, enTete: '$x=', postChaine: '$' }),
    r.add(CValeurAffichee, { valeurAssociee, enTete: '$x$ ' }),
  ]
  // This second k comes after the texts, so they go on showing 3.4. In LaTeX a bare comma is
  // followed by a gap, which braces prevent; the comma typed between coordinates keeps it.
  r.calculation('k', '0.5')
  r.list.metAJourEtPositionne(false, new WindowSize(600, 400))
  expect(texts.map(text => text.chaineAAfficher)).toEqual([
    '3{,}4=\\dfrac{n}{5}+1',
    '\\begin{matrix}0{,}5 & 1\\end{matrix}- 1{,}5',
    '$(1,3{,}4)$',
    '3,4',
    '$x=- 1{,}5$',
    '$x$ - 1,5',
  ])
})

test('a figure needs the typesetter as soon as one of its texts does', () => {
  const classes = [...textClasses, CMacroAffichantTout]
  const needing = (text: string, postChaine = '') =>
    classes.filter(type => {
      // Each class has a figure of its own, as a text that needs the typesetter would otherwise
      // answer for the next ones.
      const r = new Recipe()
      const value = r.calculation('a', '1')
      const words = { chaineCommentaire: text, intitule: text, enTete: text, postChaine }
      r.add<CAffLiePt>(type, { ...words, valeurAssociee: value, calculAssocie: value } as object)
      return r.list.useLatex
    })
  expect(needing('a=')).toEqual([CLatex])
  expect(needing('$a=$', '$')).toEqual(classes.filter(type => type !== CImage))
})

test('a text lies in its box, whatever stands above and below its lines', () => {
  const r = new Recipe()
  const text = r.add(CCommentaire, { chaineCommentaire: 'a#H(2)\nb#L(1)\nc' })
  r.list.metAJourEtPositionne(false, new WindowSize(600, 400))
  // Counts the heights at which a point is inside the box: 3 × 16 + 2 × 2 = 52, and 2 × 16/3 more
  // for the small letters, makes 62.67, so 63 pixels. The range has to reach beyond the box.
  const heights = Array.from({ length: 100 }, (_, y) => text.distancePoint(1, y, false))
  // Three lines of 16 px, 2 px apart, two of them with a third of a line for small letters
  expect(heights.filter(distance => distance === 0)).toHaveLength(Math.ceil(52 + 32 / 3))
})

test('a picture keeps its proportions at any width: its own, in pixels or in lengths of the figure', () => {
  const r = new Recipe()
  const end = r.point(20, 0)
  r.unit(r.point(0, 0), end)
  const natural = { width: 60, height: 30 }
  // From what is asked to the width expected: 0 keeps the picture's own 60, a negative number is
  // pixels, and a positive one is lengths of the figure, here 2 × 20 = 40.
  const widths = { 0: 60, [-90]: 90, 2: 40 }
  const pictures = Object.keys(widths).map(asked =>
    r.add(CImage, { ...natural, largeur: new CValeur(r.list, Number(asked)) }),
  )
  r.list.positionne(false, new WindowSize(600, 400))
  expect(pictures.map(({ emprise: { width, height } }) => [width, height])).toEqual(
    Object.values(widths).map(width => [width, width / 2]),
  )
  // Where the length is dragged, what is measured in it follows.
  end.x = 30
  r.list.recalcule(r.list.dependantsPourCapture(end), false, false, new WindowSize(600, 400))
  // Keys that are whole numbers from 0 up come first in an object, so the pictures stand in the
  // order 0, 2, -90. The middle one is now 2 × 30 = 60 wide; the others do not depend on the
  // length.
  expect(pictures.map(({ emprise }) => emprise.width)).toEqual([60, 60, 90])
})

test('definitions are found among the rest', () => {
  // The first row ends in a group that is not closed: what was found before it counts, the rest
  // does not. As the search keeps its position between calls, the second row also proves that it
  // begins at the start again.
  const rows: [string, string][] = [
    ['\\newenvironment{e}{(}{)}\\left.\\def\\b{c', '\\newenvironment{e}{(}{)}'],
    ['a\\def\\R{\\mathbb{R}}b', '\\def\\R{\\mathbb{R}}'],
    ['\\def\\p#1#2{(#1;#2)} \\p12', '\\def\\p#1#2{(#1;#2)}'],
    ['x\\newcommand{\\v}[1][u]{\\vec{#1}}\\v', '\\newcommand{\\v}[1][u]{\\vec{#1}}'],
    [
      '\\let\\a=\\alpha\\a\\definecolor{c}{rgb}{1,0,0}x',
      '\\let\\a=\\alpha\\definecolor{c}{rgb}{1,0,0}',
    ],
  ]
  expect(rows.map(([latex]) => [latex, definitionsIn(latex)])).toEqual(rows)
})

test('styles, small letters and the sign itself in a line', () => {
  const plain = { flags: 0, level: 0, small: false }
  // A # that begins no known look stays in the text.
  expect(
    parseMarkup('AB = #Val(AB,2)')
      .spans.map(({ text }) => text)
      .join(''),
  ).toBe('AB = #Val(AB,2)')
  expect(parseMarkup('a#G#Ib#Nc#H(2)d##e#Hf#').spans).toEqual([
    { ...plain, text: 'a' },
    { ...plain, text: 'b', flags: 3 },
    { ...plain, text: 'c' },
    { ...plain, text: '2', level: 1, small: true },
    { ...plain, text: 'd' },
    { ...plain, text: '#e' },
    { ...plain, text: 'Hf', small: true },
  ])
})
