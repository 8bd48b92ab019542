/*
 * Checks that figures built in memory come out as TikZ pictures, as whole LaTeX documents, or as
 * single texts and formulas that LaTeX can read. Many tests fill a fresh `Recipe` with objects,
 * pass its document through `pictureOf` or `getTikz`, and search the resulting string with regular
 * expressions, so what is tested is the written code and not a typeset page. Others call
 * `latexOfText`, `mathematics` or `tikz` directly, without a whole picture around them. The texts
 * of the user interface are shared by all tests and are loaded once before them.
 */
import { beforeAll, expect, test } from 'vitest'
import { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import { RgbaColor, StrokeStyle } from '../../kernel/base/colors'
import { ObjectNatures } from '../../kernel/base/kinds'
import { addTexts, setBaseTexts, setUiLanguage } from '../../kernel/base/texts'
import { FrameStyle, WindowSize } from '../../kernel/base/values'
import type { CElementGraphique } from '../../kernel/model/CElementGraphique'
import { CObjetDuplique } from '../../objects/display/CObjetDuplique'
import { CLieuDePoints, CLieuParVariable } from '../../objects/display/loci'
import { CSurfaceDeuxLieux } from '../../objects/display/locusSurfaces'
import { CSurfacePolygone } from '../../objects/display/surfaces'
import { everything } from '../../objects/everything'
import { CCercleOA } from '../../objects/geometry/circles'
import { CRepere } from '../../objects/geometry/frame'
import { CDroiteAB } from '../../objects/geometry/lines'
import { CPointLieCercle } from '../../objects/geometry/linkedPoints'
import { CSegment } from '../../objects/geometry/segments'
import { CCommentaire } from '../../objects/texts/CCommentaire'
import { CEditeurFormule } from '../../objects/texts/CEditeurFormule'
import { CLatex } from '../../objects/texts/CLatex'
import { Recipe } from '../../player/figures/Recipe'
import base from '../../texts/base/en'
import editor from '../../texts/editor/en'
import { answers } from '../answers'
import { nommePourUnTemps } from '../names'
import { getTikz, getTikzCodeOnly } from './document'
import { mathematics } from './formulas'
import { Paper } from './Paper'
import { tikz } from './shapes'
import { latexOfText } from './texts'

// The descriptions that stand as comments in a picture, such as "free point", are compared in
// English below, so the language and its texts have to be there before any test runs.
beforeAll(() => {
  setUiLanguage('en')
  setBaseTexts(base)
  addTexts(editor)
})

/**
 * Fixes the window at 600 by 400 pixels, on which the coordinates expected below rest. Unless
 * `useFigUnity` is set, `infoLength` is the width of that window in centimetres: 12 gives 12/600 =
 * 0.02 cm for a pixel. Heights are counted from the bottom in TikZ, so the point (100, 300) lands
 * at (2, 2), since (400 − 300) · 0.02 = 2.
 */
function pictureOf({ doc }: Pick<Recipe, 'doc'>, infoLength: number, useFigUnity = false): string {
  doc.dimf = new WindowSize(600, 400)
  doc.listePr.positionne(false, doc.dimf)
  return getTikzCodeOnly(doc, { useFigUnity, infoLength, withComments: false })
}

test('every class that is drawn has commands', () => {
  // Here `tikz` itself is handed over, along with a filter for the classes to ask about. A missing
  // `default` group counts as an empty one.
  const commands = answers(tikz, object => object.estDeNature(ObjectNatures.NTtObj))
  expect(commands.default ?? []).toEqual([])
})

/** The lines of a picture that LaTeX or its drawing package would stop at. */
function unreadable(picture: string): readonly string[] {
  // A colour is readable if this same picture defines it; black is the one name that needs no
  // definition. A line that uses another name is therefore reported.
  const colours = [...picture.matchAll(/\\definecolor\{(\w+)\}/g)].map(([, name]) => name)
  const colour = `(?:${['black', ...colours].join('|')})`
  // A minus sign is followed by a blank, as in "- 3". Exponents, `NaN` and `Infinity` do not fit,
  // so a line with a coordinate like 1e-7 is reported.
  const number = '(?:- )?\\d+(?:\\.\\d+)?'
  const point = `\\(${number}, ?${number}\\)`
  const option = [
    `(?:(?:color|draw|fill|pattern color) ?= ?)?${colour}`,
    `(?:line width|opacity|rotate) ?= ?${number}(?:cm)?`,
    `(?:inner|outer) [xy]?sep ?= ?${number}(?:pt|cm)`,
    `font= (?:\\\\\\w+ )*\\\\fontsize \\{${number}cm\\} \\{${number}cm\\} ?\\\\selectfont`,
    'pattern = (?:horizontal|vertical|north (?:east|west)) lines|even odd rule',
    `dashed|dotted|dash pattern=on ${number}pt off ${number}pt(?: on ${number}pt off ${number}pt)*`,
    'align=(?:left|center|right)|(?:above|below)(?: left| right)?|left|right',
  ].join('|')
  // Brackets need at least one option, and every option in them must match the list above. An
  // object that writes a new kind of option makes the test of all classes fail until its form is
  // added there.
  const options = ` ?\\[(?:${option})(?: ?, ?(?:${option}))* ?\\] ?`
  const bow = `arc \\(${number} : ${number} : ${number}\\)`
  const part = `--${point}| ?${bow}| ?circle ?\\(${number}\\)| rectangle ${point}`
  // A clipping path has no options, while the drawing commands must have theirs. A path starts at
  // a point, goes on with any number of parts, and must end in a semicolon.
  const drawing = `\\\\(?:clip |(?:draw|fill|filldraw)${options})${point}(?:${part})*(?:--cycle)?;`
  // Regular expressions cannot count braces, so the nesting is spelled out: inside the braces of
  // the node there may be two more levels. A deeper text would be reported even if its braces
  // match.
  const text = `\\\\node at ${point}${options}\\{(?:[^{}]|\\{(?:[^{}]|\\{[^{}]*\\})*\\})*\\};`
  // The bar at the end adds an empty alternative. It is needed because a picture ends with a line
  // break, which leaves an empty last line after the split.
  const setting = '\\\\(?:begin|end|definecolor|DeclareRobustCommand|expandafter)\\b.*|'
  const known = new RegExp(`^(?:${drawing}|${text}|${setting})$`)
  return picture.split('\n').filter(line => !known.test(line))
}

test('LaTeX can read what is written of every class, in each of its styles', () => {
  const doc = everything()
  const seen = new Set<string>()
  // The same figure is used in all ten rounds, and each round overwrites the styles of the one
  // before. Codes run from 0 to 9, but `styleMarque` takes the powers of two from 1 to 512.
  for (let k = 0; k < 10; k++) {
    const looks = {
      couleur: new RgbaColor(k, 100, 200, 0.5),
      style: new StrokeStyle(doc.listePr, k, 1),
      styleMarque: 2 ** k,
      ...{ motif: k, motifFleche: k, styleRemplissage: k, encadrement: k },
    }
    for (const object of doc.listePr.col as CElementGraphique[]) {
      // Classes have different fields. The test with `in` sets those that an object already has,
      // so that no object gets a property that is foreign to its class.
      for (const [name, look] of Object.entries(looks))
        if (name in object) Object.assign(object, { [name]: look })
      // What all angle marks have in common has no sides.
      object.masque = object.className === 'CMarqueAngleAncetre'
    }
    // Most faults would recur from round to round; the set keeps each distinct line once, which
    // leaves a short list to read when the test fails.
    for (const line of unreadable(pictureOf({ doc }, 12))) seen.add(line)
  }
  expect([...seen]).toEqual([])
})

test('a figure as commands, in the centimetres asked for', () => {
  const r = new Recipe()
  const a = r.point(100, 300, { nom: 'A1' })
  const b = r.point(200, 300)
  const style = new StrokeStyle(r.list, StrokeStyle.styleTraitTrait, 2)
  r.add(CSegment, { point1: a, point2: b, couleur: new RgbaColor(255, 0, 0), style })
  r.add(CLatex, { xNom: 300, yNom: 100, chaineCommentaire: '\\frac{1}{2}' })
  // The snapshot also fixes the order of the preamble: font switches, colours, clipping, then the
  // line on `par`, which is there because the figure holds a formula. Colour names are hexadecimal
  // digits with h in place of 0, so pure red is `ffhhhh`.
  expect(pictureOf(r, 12)).toMatchInlineSnapshot(`
    "\\begin{tikzpicture}
    \\DeclareRobustCommand{\\sf}{\\csname @fontswitch\\endcsname{\\normalfont\\sffamily}{\\mathsf}}
    \\definecolor{ffhhhh}{rgb}{1,0,0}
    \\clip (12,0) rectangle (0,8);
    \\expandafter\\let\\csname par\\endcsname\\relax
    \\fill[color=black] (2,2) circle (0.06);
    \\node at (1.86, 1.92) [align=left,inner sep = 0pt, outer sep = 0pt,below right,black,font= \\sf \\fontsize {0.3cm} {0.375cm} \\selectfont] {$\\text{A}_{1}$};
    \\fill[color=black] (4,2) circle (0.06);
    \\draw [color=ffhhhh , dashed, line width = 0.8](2,2)--(4,2);
    \\node at (5.96, 6.04) [below right ,black,inner xsep =0.04cm,inner ysep =0.08cm,font= \\sf \\fontsize {0.3cm} {0.375cm}\\selectfont] {$\\displaystyle \\frac{1}{2}$};
    \\end{tikzpicture}
    "
  `)
  // Half as wide, all of it is half as large. Of a wide window, lines are no wider than in the figure.
  expect(pictureOf(r, 6)).toMatch(/line width = 0\.4].*fontsize {0\.15cm}/s)
  const options = { useFigUnity: false, infoLength: 12, withComments: false }
  // The third argument takes the place of the document's own window of 600 by 400 pixels.
  const wide = getTikzCodeOnly(r.doc, options, new WindowSize(1800, 1000))
  // Now 1800 pixels share 12 cm, so a line of 2 pixels is 0.0133 cm wide, which is 0.38 pt. Merely
  // keeping the 0.8 of the narrower window would be too thick.
  expect(wide).toContain('line width = 0.38]')
  // 100 pixels are now 3 cm, and the window is 400 pixels high.
  r.unit(a, b)
  // The scale is 3/100 = 0.03 cm for a pixel: x = 100 becomes 3, x = 200 becomes 6, and the height
  // (400 − 300) · 0.03 is 3 for both ends.
  expect(pictureOf(r, 3, true)).toContain('(3,3)--(6,3)')
})

test('a picture defines its colours, and has no number that is too large for LaTeX', () => {
  const r = new Recipe()
  const [o, i, j] = [r.point(300, 200), r.point(340, 200), r.point(300, 160)]
  const rep = r.add(CRepere, { o, i, j })
  // At the ends of this range t^9 is about ±1,953,125. With 40 pixels to the unit and 0.02 cm to
  // the pixel, that would be more than a million centimetres if written as it is.
  const t = r.add(CVariableBornee, { nomCalcul: 't', valeurMini: -5, valeurMaxi: 5 })
  r.add(CLieuParVariable, { pointATracer: r.at(rep, 't', 't^9'), variableGeneratrice: t })
  // At 0.02 cm for a pixel this point lies 200,000 cm to the right. The circle, segment and
  // polygon that use it each have to be brought within the limit in their own way.
  const away = r.point(10 ** 7, 10 ** 7)
  r.add(CCercleOA, { o: away, a: o })
  r.add(CSegment, { point1: o, point2: away })
  r.add(CSurfacePolygone, { bord: r.polygon(o, i, away) })
  r.add(CCommentaire, {
    chaineCommentaire: 'x',
    pointLie: o,
    couleur: new RgbaColor(4, 5, 6),
    encadrement: FrameStyle.Simple,
    effacementFond: true,
    couleurFond: new RgbaColor(1, 2, 3),
  })
  const picture = pictureOf(r, 12)
  // The blank behind a minus sign is removed first, so that sign and digits are read as one
  // number.
  const numbers = picture.replace(/- (?=\d)/g, '-').match(/-?\d+(\.\d+)?/g) ?? []
  // In centimetres: 2^14 points.
  expect(Math.max(...numbers.map(number => Math.abs(Number(number))))).toBeLessThan(575)
  const named = (form: RegExp) => new Set([...picture.matchAll(form)].map(([, name]) => name))
  const used = named(/(?:color ?|fill|draw) ?= ?(\w+)/g)
  used.delete('black')
  // Two empty sets would be equal too, so the comparison below proves something only if colours
  // were found.
  expect(used.size).toBeGreaterThan(0)
  // Equality works both ways: no colour is used without a definition, and none is defined without
  // being used.
  expect(used).toEqual(named(/definecolor\{(\w+)\}/g))
})

test('of what goes on too far for LaTeX there is the part near the window', () => {
  const r = new Recipe()
  const away = r.point(20_300, 200)
  r.add(CSurfacePolygone, { bord: r.polygon(r.point(300, 200), r.point(300, 100), away) })
  // 20 pixels are a centimetre; twice the width of the window ends at 60.
  expect(pictureOf(r, 30)).toContain('](60,10)--(15,10)--(15,15)--(60,14.775)--cycle;')
})

test('a ring keeps its hole, whichever way round its borders run', () => {
  const r = new Recipe()
  // The two loci are circles about the same centre, with radii of 100 and 50 pixels, each traced
  // by a point linked to its circle. The first becomes the outer border, the second the hole.
  const [bord, deuxiemeLieu] = [100, 50].map(radius => {
    const cercleLie = r.add(CCercleOA, { o: r.point(300, 200), a: r.point(300 + radius, 200) })
    const pointATracer = r.add(CPointLieCercle, { cercleLie })
    return r.add(CLieuDePoints, {
      pointATracer,
      pointLieGenerateur: pointATracer,
      fermeOuNon: true,
    })
  })
  r.add(CSurfaceDeuxLieux, { bord, deuxiemeLieu })
  // With this rule a place is filled if a ray from it crosses the borders an odd number of times:
  // once within the ring, twice within the hole. TikZ's usual rule counts directions, and would
  // fill the hole if both borders ran the same way.
  expect(pictureOf(r, 12)).toMatch(/\\fill \[[^\]]*, even odd rule]/)
})

test('the lines of a grid leave room for the axis that they lie over', () => {
  const r = new Recipe()
  const [o, i, j] = [r.point(300, 200), r.point(400, 200), r.point(300, 100)]
  r.add(CDroiteAB, { a: o, b: i })
  r.add(CRepere, { o, i, j, quadrillageHorizontal: true })
  // The scale is 0.01 cm for a pixel, so the grid line through `i` stands at x = 4 and the axis at
  // y = 2. The line is written in two pieces that stop 0.02 cm on either side of the axis. The
  // lookahead leaves out the semicolon.
  expect(pictureOf(r, 6).match(/\(4,.*--.*(?=;)/g)).toEqual(['(4,4)--(4,2.02)', '(4,1.98)--(4,0)'])
})

test('what the figure shows is drawn with its name and colour, and nothing else', () => {
  const r = new Recipe()
  r.point(700, 100, { nom: 'Away' })
  const couleur = new RgbaColor(255, 0, 0)
  // The original is hidden, yet its duplicate is shown and takes both name and colour from it. The
  // colour must therefore be defined although the object that owns it is not drawn.
  const elementDuplique = r.point(100, 100, { nom: 'Hidden', couleur, masque: true })
  r.add(CObjetDuplique, { elementDuplique })
  r.point(200, 100, { nom: 'Unseen', nomMasque: true })
  r.doc.couleurFond = new RgbaColor(0, 0, 255)
  // Objects without a name have one for as long as the picture is written, and `forget` takes it
  // away again. Such names must not turn up as labels in the picture.
  const forget = nommePourUnTemps(r.list)
  const picture = pictureOf(r, 12)
  forget()
  const said = /\\(?:definecolor\{|text\{|fill\[color=)(\w+)/g
  const found = [...picture.matchAll(said)].map(([, word]) => word)
  // In order: the definitions of the background and of red, the filled background, the duplicate
  // with its label, and the point whose name is hidden. "Away" is missing because x = 700 lies
  // outside the window.
  expect(found).toEqual(['hhhhff', 'ffhhhh', 'hhhhff', 'ffhhhh', 'Hidden', 'black'])
})

// Plain signs that mean something to LaTeX are escaped, and the empty braces behind `\\` keep a
// bracket such as [AB] from being read as a length. A text with Arabic runs from right to left as
// a whole, and its Latin runs are turned back one by one. Direction marks in the text hold "- 3"
// together, where otherwise the sign and the number are turned separately.
test.each([
  ['50 % of A_1 & {B}', '50 \\% of A\\_1 \\& \\{B\\}'],
  ['~ ^ \\', '\\textasciitilde{} \\textasciicircum{} \\textbackslash{}'],
  ['−2 ≤ x', '\\textminus{}2 $\\le $ x'],
  ['#Gالطول#N (AB) هو', '\\textRL{\\textbf{الطول} \\textLR{(AB)} هو}'],
  ['الطول #GAB#N = 3', '\\textRL{الطول \\textLR{\\textbf{AB} = 3}}'],
  ['هو -3 (حيث f(x) = 2)', '\\textRL{هو \\textLR{-}\\textLR{3} (حيث \\textLR{f(x) = 2})}'],
  ['هو \u202A- 3\u202C\u200F', '\\textRL{هو \\textLR{- 3}}'],
  ['الطول = 3', '\\textRL{الطول \\textLR{=} \\textLR{3}}'],
  ['x  |\n  1', 'x~ \\textbar{}\\\\{}~ 1'],
  ['length\n[AB]', 'length\\\\{}[AB]'],
  ['#Gbold#N x#H(2)', '\\textbf{bold} x\\textsuperscript{2}'],
  ['#Iitalic#N #Uline#N x#L(2)', '\\textit{italic} \\underline{line} x\\textsubscript{2}'],
])('the text %j means the same in LaTeX', (text, latex) => {
  expect(latexOfText(text)).toBe(latex)
})

test('signs that LaTeX does not know become commands, in texts and formulas', () => {
  const r = new Recipe()
  // Neighbouring raised signs are gathered into one exponent: three characters become `^{-12}`.
  // Separate exponents would be an error in LaTeX.
  r.add(CLatex, { xNom: 300, yNom: 100, chaineCommentaire: 'x⁻¹²∈ℝ\\text{ où a₁ ∥ é أو ٣}' })
  r.add(CCommentaire, {
    xNom: 300,
    yNom: 200,
    chaineCommentaire: '⅓ ① ☂\ufe0f ＼ж e\u0301 2ᵉʳ ✗☑Τ',
  })
  const picture = pictureOf(r, 12)
  expect(picture).toContain(
    '{$x\\ensuremath{^{-12}}\\ensuremath{\\in }\\ensuremath{\\mathbb{R} }' +
      '\\text{ où a\\ensuremath{_{1}} \\ensuremath{\\parallel } é \\AR{أو ٣}}$}',
  )
  // A sign without a counterpart becomes a square, as the umbrella does. The letter e with a
  // separate accent is joined into one character.
  expect(picture).toContain(
    '{\\text{1⁄3} \\text{\\textcircled{1}} \\ensuremath{\\square }{} \\text{\\textbackslash{}}ж é ' +
      '2\\ensuremath{^{\\text{er}}} \\text{\\usefont{U}{pzd}{m}{n}\\char55}' +
      '\\ensuremath{\\rlap{$\\square$}\\checkmark }\\text{T}}',
  )
})

test('a picture brings the commands that documents can lack, and a document the packages that it needs', () => {
  const r = new Recipe()
  r.add(CCommentaire, { xNom: 300, yNom: 200, chaineCommentaire: '60°, نعم' })
  // This picture has to be written before the point with a prime is added, because it serves as
  // the case without such a sign.
  const plain = pictureOf(r, 12)
  r.point(300, 300, { nom: "A'" })
  // Languages keep their other signs: Spanish makes a comma of the decimal point.
  const plainSigns = /let\\csname language@active\\string(.)/g
  // In the first picture no sign needs its plain meaning back; in the second, the label of the new
  // point brings in the prime and nothing else.
  const found = [plain, pictureOf(r, 12)].map(each => [...each.matchAll(plainSigns)])
  expect(found.map(all => all.map(([, sign]) => sign))).toEqual([[], ["'"]])
  // The digit stands right behind `\rm`, which is still the whole command, since a name of letters
  // ends at the first character that is not a letter.
  const columns = '\\begin{array}{c>{\\bf}c}1&\\rm2\\end{array}'
  r.add(CLatex, { xNom: 300, yNom: 100, chaineCommentaire: columns })
  const picture = pictureOf(r, 12)
  expect(picture).toMatch(/tikzpicture}\n\\providecommand{\\degres}.*60.*\\degres{}/s)
  const switches = [...picture.matchAll(/\\DeclareRobustCommand{\\(\w+)}/g)].map(([, name]) => name)
  // The order is that of the table of switches and not of their use. `\sf` is in none of the texts
  // typed here; it comes from the font option of the nodes.
  expect(switches).toEqual(['rm', 'sf', 'bf'])
  const options = { useFigUnity: false, infoLength: 12, withComments: false }
  expect(getTikz(r.doc, options)).toMatch(/{arabic}{babel}.*{array}.*{fontspec}/s)
})

test.each([
  ['\\cancel{x}', 'cancel'],
  ['\\ce{H2O}', 'mhchem'],
  ['\\mathscr{C}', 'mathrsfs'],
  ['\\ket{x}', 'braket'],
  ['\\begin{array}{c}\\cellcolor{red}x\\end{array}', 'colortbl'],
  ['\\begin{array}{c}x\\\\\\hdashline y\\end{array}', 'arydshln'],
])('a document with %s loads the package that has it, and others do without', (formula, name) => {
  // The plain formula "x" is the counter-check: a package that were loaded for every document
  // would give true twice.
  const packages = ['x', formula].map(chaineCommentaire => {
    const r = new Recipe()
    r.add(CLatex, { xNom: 300, yNom: 100, chaineCommentaire })
    const text = getTikz(r.doc, { useFigUnity: false, infoLength: 12, withComments: false })
    return [...text.matchAll(/usepackage(?:\[.*?\])?\{(\w+)\}/g)].map(([, loaded]) => loaded)
  })
  expect(packages.map(loaded => loaded.includes(name))).toEqual([false, true])
})

test('any document knows formulas, hatchings, letters of every size and accents', () => {
  const { doc } = new Recipe()
  const text = getTikz(doc, { useFigUnity: false, infoLength: 12, withComments: false })
  // The hyphen in the class of characters is needed for `fix-cm`, and the second alternative for
  // `patterns`, which is a TikZ library and not a package.
  const loaded = text.matchAll(/\\use(?:package|tikzlibrary)(?:\[.*?\])?\{([\w-]+)\}/g)
  const needed = ['tikz', 'amsmath', 'amssymb', 'amsfonts', 'patterns', 'fix-cm', 'inputenc']
  expect([...loaded].map(([, name]) => name)).toEqual(expect.arrayContaining(needed))
})

test('who asks for comments is told what each object is, before the commands that draw it', () => {
  const r = new Recipe()
  const [point1, point2] = [r.point(100, 300, { nom: 'A' }), r.point(200, 300, { nom: 'B' })]
  r.point(100, 100, { nom: 'Hidden', masque: true })
  r.add(CSegment, { point1, point2 })
  r.add(CCommentaire, { xNom: 300, yNom: 200, chaineCommentaire: 'x', nom: 'text' })
  const options = { useFigUnity: false, infoLength: 12, withComments: true }
  const picture = getTikzCodeOnly(r.doc, options, new WindowSize(600, 400))
  // Each match pairs a comment with the command on the very next line. A named point has two
  // commands, for the dot and for its label, and its comment stands before the first alone, hence
  // one entry with `fill`.
  const told = [...picture.matchAll(/^% (.*)\n\\(\w+)/gm)].map(([, words, command]) => [
    words,
    command,
  ])
  expect(told).toEqual([
    ['A: free point', 'fill'],
    ['B: free point', 'fill'],
    ['segment [AB]', 'draw'],
    ['text: text Angle: 0', 'node'],
  ])
})

test('the formula of a field is written as it was typed, unless the page typesets it, behind its label', () => {
  const r = new Recipe()
  const calculAssocie = r.calculation('k', '1/(1+1)')
  const isAsTyped = [false, true].map(affichageFormule => {
    const field = r.add(CEditeurFormule, { calculAssocie, affichageFormule })
    // `tikz` is called directly here. `getTikzCodeOnly` would have positioned a copy of the figure
    // itself, so that step has to be done by hand before the commands are asked for.
    r.list.positionne(false, r.doc.dimf)
    const commands = tikz(field, new Paper(r.doc.dimf, 0.02))
    expect(commands.match(/\b(left|right)(?= ,)/g)).toEqual(['left', 'right'])
    return commands.includes('{1/(1+1)}')
  })
  expect(isAsTyped).toEqual([true, false])
})

test('what is written in a formula stays inside it', () => {
  const r = new Recipe()
  r.add(CLatex, {
    xNom: 300,
    yNom: 100,
    chaineCommentaire: '50\\% % half\n\n\\frac{1}{2} \\\\% end',
  })
  // A percent sign makes LaTeX skip the rest of its line: the last one would swallow the closing
  // `$};` of the node. The empty line has to go as well, since a paragraph cannot end within a
  // formula. The escaped `\%` is an ordinary sign and stays.
  expect(pictureOf(r, 12)).toContain('50\\% \n\\frac{1}{2} \\\\{}&\\end{aligned}$};')
})

test.each([
  ["A'12", "\\text{A'}_{12}"],
  ["Δ'", "\\Delta '"],
  ['(d1)', '\\text{(d}_{1})'],
])('the name %s is the same in LaTeX', (nom, written) => {
  // Digits at the end of a name, or just before a closing parenthesis, become an index, while a
  // prime stays in front of it. A Greek letter is written as a command of formulas, outside
  // `\text`.
  const r = new Recipe()
  r.point(100, 300, { nom })
  expect(pictureOf(r, 12)).toContain(`{$${written}$}`)
})

test('no name that a file holds becomes a command', () => {
  const r = new Recipe()
  r.point(100, 300, { nom: 'A}$\\input{x}1}$\\input{x}' })
  r.point(200, 300, { nom: 'α}$\\input{x}' })
  // Written unchanged, the brace and the dollar sign in these names would end the label early, and
  // what follows would be read as a command. The search includes the backslash, so the bare
  // letters may still appear.
  expect(pictureOf(r, 12)).not.toContain('\\input')
})

// Definitions are carried out before the result is judged, so a command that is put together by
// `\def` is met in its final form. `\let` keeps the meaning of that moment: `\w` still gives
// `z_{4}` after `\v` has changed. A command that is not let through is written out as text. TeX
// reads two carets and a code as one character, which is why a blank is put between them.
test.each([
  ['\\text{\\input{x}}', '\\text{\\text{\\textbackslash{}input}{x}}'],
  ['\\text{\\begin{input}{x}}', '\\text{\\text{\\textbackslash{}begin\\{input\\}}{x}}'],
  ['\\def\\x#1#2{#1{input}}\\x\\begin2', '\\text{\\textbackslash{}begin\\{input\\}}'],
  ['\\def\\x#1{#1^}\\label{a}\\x^5cinput', '^ ^5cinput'],
  ['\u1fef\\verb|$}|', '\\text{\\textquoteleft}\\texttt{\\$\\}}'],
  ['\\text{^^5cinput{x}}', '\\text{^ ^5cinput{x}}'],
  ['\\^^69nput{x}', '\\^ ^69nput{x}'],
  ['\\begin{align*}a&=b\\end{align*}', '\\begin{aligned}a&=b\\end{aligned}'],
  ['{$} plot file {x} {\\)}', '{\\$} plot file {x} {)}'],
  ['\\class{a}{x}\\lt\\bbox[red]{\\mathds{R}}', '{x}<{\\mathbb{R}}'],
  ['\\unicode{x5c}input{x}\\in\\style{}put{x}', '\\text{\\textbackslash{}input}{x}'.repeat(2)],
  ['3€\\text{ d’été}', '3\\text{€}\\text{ d’été}'],
  ['60°\\text{ = 60°}', '60\\text{°}\\text{ = 60°}'],
  ['#Val(b) \\#', '\\#Val(b) \\#'],
  ['\\char"41 \\text{"a"}', '\\char"41 \\text{\\char34{}a\\char34{}}'],
  ['30^{°}+\\frac1π\\hatθ\\mathrm°C', '30^{\\circ }+\\frac1{π}\\hat{θ}\\mathrm{\\text{°}}C'],
  ['\\color{#00ff7f}{x}', '\\color[HTML]{00FF7F}{x}'],
  ['\\def\\R{\\mathbb R}\\text{si $x^{2}$}\\in\\R', '\\text{si $x^{2}$}\\in\\mathbb R'],
  [
    '\\newcommand{\\d}[2][x]{\\frac{#2}{d#1}}\\let\\a\\alpha\\def\\alpha(#1){\\a#1}\\sqrt\\d[t]{\\alpha(b)}',
    '\\sqrt{\\frac{\\alpha b}{dt}}',
  ],
  ['\\newcommand{\\v}[2][x]{#1_{#2}}\\v{3}\\let\\w\\v\\def\\v{y}\\w[z]4', 'x_{3}z_{4}'],
  ['\\text{si $é=1$}a\\', '\\text{si $\\text{é}=1$}a\\ '],
  ['\\displaylines{a\\cr b}', '\\begin{gathered}a\\cr b\\end{gathered}'],
  ['\\pmatrix{1&{2}\\cr 3&4}', '\\begin{pmatrix}1&{2}\\cr 3&4\\end{pmatrix}'],
  [
    '\\colorbox{red}{$y$}\\\\b\\\\[2pt]',
    '\\begin{aligned}&\\colorbox{red}{$y$}\\\\{}&b\\\\[2pt]&\\end{aligned}',
  ],
  [
    '\\begin{array}{c}x\\\\[2pt] y\\\\ [AB]\\end{array}',
    '\\begin{array}{c}x\\\\[2pt] y\\\\{} [AB]\\end{array}',
  ],
  ['\\begin{array}{c}a\\\\\\left\\{b\\right.\\end{array}', null],
])('the formula %j stands alone, and runs nothing', (latex, written) => {
  // A row with null expects its formula back unchanged.
  expect(mathematics(latex)).toBe(`$${written ?? latex}$`)
})

test('a formula whose braces do not match is a text', () => {
  expect(mathematics('x{a')).toBe('x\\{a')
  // In a text, LaTeX has no fractions.
  expect(mathematics('\\text{\\frac12}')).not.toContain('$')
  // There are as many closing braces as opening ones, but the first closes what was never opened.
  // Counting alone would let this pass as a formula.
  expect(mathematics('a$} plot file {x')).toBe('a\\$\\} plot file \\{x')
  expect(mathematics('a} plot file {x}')).toBe('a\\} plot file \\{x\\}')
  expect(mathematics('\\end{array} plot file {x}')).not.toContain('$')
  // Each expansion of this definition leaves two more to do, so it would never end. The result has
  // to be a text, without dollar signs.
  expect(mathematics('\\def\\x{\\x\\x}\\x')).not.toContain('$')
  expect(mathematics('\r{\n}} {')).not.toMatch(/[$\r]/)
})

test('what one formula defines is known in those behind it', () => {
  const r = new Recipe()
  const definitions = '\\newcommand{\\norm}[1]{|#1|}\\let\\e\\beta'
  // The order matters: the definitions have to stand before the formula that uses them. The first
  // object still writes an empty formula, and in the second `\norm{\e}` is resolved to `|\beta|`,
  // so the picture itself needs neither definition.
  for (const chaineCommentaire of [definitions, 'b\\norm{\\e}', 'c'])
    r.add(CLatex, { xNom: 300, yNom: 100, chaineCommentaire })
  const written = [...pictureOf(r, 12).matchAll(/\{(\$.*\$)\};/g)].map(([, formula]) => formula)
  expect(written).toEqual(['$$', '$ b|\\beta|$', '$c$'])
})
