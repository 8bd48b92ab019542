/*
 * Builds small figures with a Recipe and compares the protocol, or single descriptions, with the
 * exact English wording. Most tests go through `protocolOf`, which positions the list and then has
 * `getProtocol` describe a copy of it; `told` cuts that down to the numbered sentences. Others
 * call `infoHist` or `listePourHist` on the figure itself, where nothing is copied. Entries follow
 * the order in which objects are added, so the order of the calls in a test decides both the lines
 * and the letters given to nameless objects.
 */
import { beforeAll, expect, test } from 'vitest'
import { CFonc, CFoncNVar } from '../calculation/objects/CCalcul'
import { CDerivee, CDeriveePartielle } from '../calculation/objects/derivatives'
import { CMesureAire, CMesureLongueurLigne, CMesureX } from '../calculation/objects/measures'
import { RgbaColor } from '../kernel/base/colors'
import { type AngleUnit, uniteDegre, uniteRadian } from '../kernel/base/constants'
import { addTexts, setBaseTexts, setUiLanguage } from '../kernel/base/texts'
import { WindowSize } from '../kernel/base/values'
import { implemente } from '../objects/constructions'
import { CPointImage } from '../objects/display/images'
import { CLieuDePoints } from '../objects/display/loci'
import { CSurfacePolygone } from '../objects/display/surfaces'
import { CRotation } from '../objects/display/transformations'
import { CDroiteOm, CDroitePerpendiculaire, CMediatrice } from '../objects/geometry/derivedLines'
import {
  CCentreGravite,
  CPointDansRepere,
  CPointParMultVect,
} from '../objects/geometry/derivedPoints'
import { CRepere } from '../objects/geometry/frame'
import { CIntDroiteDroite } from '../objects/geometry/intersections'
import { CDroiteAB } from '../objects/geometry/lines'
import { CPointLieDroite, CPointLieLigne } from '../objects/geometry/linkedPoints'
import { CPointBaseEnt } from '../objects/geometry/regionPoints'
import { CVecteur } from '../objects/geometry/segments'
import { CMacroAnimationPointLie } from '../objects/macros/animations'
import { CMacroBoucleAvecAnimation } from '../objects/macros/loops'
import { CMacroPause } from '../objects/macros/sequence'
import { CCommentaire } from '../objects/texts/CCommentaire'
import { Recipe } from '../player/figures/Recipe'
import base from '../texts/base/en'
import editor from '../texts/editor/en'
import { infoHist } from './descriptions'
import { nommePourUnTemps } from './names'
import { getProtocol, listePourHist } from './protocol'
import { construit } from './userConstructions'

/**
 * Used for the figure and for the copy that `getProtocol` positions, so that both are worked out
 * for the same window.
 */
const size = new WindowSize(600, 600)

// The expected sentences are English, and the texts are shared by all tests here, so they are set
// once; the base texts come first and the editor's are added to them.
beforeAll(() => {
  setUiLanguage('en')
  setBaseTexts(base)
  addTexts(editor)
})

/**
 * The list is positioned before the protocol is made, because `copyOf` takes the figure over in
 * its present state.
 */
function protocolOf({ list }: Recipe): string {
  list.positionne(false, size)
  return getProtocol(list, size)
}

/** The sentences alone: the first line of each entry after that of the constant pi. */
const told = (recipe: Recipe) =>
  [...protocolOf(recipe).matchAll(/^\d+\. (.*)$/gm)].slice(1).map(([, line]) => line)

test('the line through the centres of a triangle', () => {
  const r = new Recipe()
  // The square keeps the points off one line: they are (100, 400), (250, 300) and (400, 0). With a
  // plain `i` they would be aligned, and the perpendicular bisectors would be parallel and never
  // meet.
  const [a, b, c] = ['A', 'B', 'C'].map((nom, i) =>
    r.point(100 + 150 * i, 400 - 100 * i * i, { nom }),
  )
  const bisector = (point1: typeof a, point2: typeof a) => r.add(CMediatrice, { point1, point2 })
  // The inner `add` runs first, so the side stands in the list before the perpendicular that
  // refers to it: (BC) is told before d3.
  const height = (top: typeof a, from: typeof a, to: typeof a) =>
    r.add(CDroitePerpendiculaire, { a: top, d: r.add(CDroiteAB, { a: from, b: to }) })
  const o = r.add(CIntDroiteDroite, { droite1: bisector(a, b), droite2: bisector(b, c), nom: 'O' })
  const h = r.add(CIntDroiteDroite, {
    droite1: height(a, b, c),
    droite2: height(b, c, a),
    nom: 'H',
  })
  r.add(CCentreGravite, { point1: a, point2: b, point3: c, nom: 'G' })
  r.add(CDroiteAB, { a: o, b: h })
  // Only lines without a name of their own or from their points use up a letter with a number:
  // (BC), (CA) and (OH) are called by their points, so the altitudes are d3 and d4, straight after
  // the two bisectors.
  expect(told(r)).toMatchInlineSnapshot(`
    [
      "A: free point",
      "B: free point",
      "C: free point",
      "d1: perpendicular bisector of [AB] (unnamed in the figure)",
      "d2: perpendicular bisector of [BC] (unnamed in the figure)",
      "O: intersection point of line d1 and line d2",
      "(BC): line through B and C",
      "d3: line perpendicular to (BC) through A (unnamed in the figure)",
      "(CA): line through C and A",
      "d4: line perpendicular to (CA) through B (unnamed in the figure)",
      "H: intersection point of line d3 and line d4",
      "G: centroid of ABC",
      "(OH): line through O and H",
    ]
  `)
})

test('the steps of a construction that are named on the way have names of their own', () => {
  const r = new Recipe()
  const corners = ['A', 'B', 'C'].map((nom, i) =>
    r.point(100 + 150 * i, 400 - 100 * i * i, { nom }),
  )
  const [droite1, droite2] = [0, 1].map(i =>
    r.add(CMediatrice, { point1: corners[i], point2: corners[i + 1] }),
  )
  const centre = r.add(CIntDroiteDroite, { droite1, droite2, nom: 'O' })
  r.list.positionne(false, size)
  // Applies the construction to the same three corners, which appends a header, the two bisectors
  // as intermediate steps and the new centre to the list.
  implemente(r.list, construit(r.list, corners, [centre]), corners, 16)
  // The steps have no entry, yet the last sentence refers to them. `getProtocol` therefore names
  // everything in the range, not just what it lists: d1 and d2 are the first bisectors, d3 and d4
  // the steps.
  expect(told(r).at(-1)).toMatch(/line d3 and line d4/)
  // Starts just behind the first centre, so only the applied construction is seen. The end given
  // is one past the last index, which `slice` cuts off at the end of the list.
  const entries = [false, true].map(withSteps => {
    const { pointeurs } = listePourHist(r.list, centre.index + 1, withSteps, r.list.longueur())
    return pointeurs.map(({ className }) => className)
  })
  const steps = ['CMediatrice', 'CMediatrice']
  const [header, result] = ['CImplementationProto', 'CIntDroiteDroite']
  expect(entries).toEqual([
    [header, result],
    [header, ...steps, result],
  ])
  // A hidden name is not a missing one: B keeps its name and only its state changes. The range
  // runs from A to the first bisector, four nameable objects, so no state is null.
  corners[1].nomMasque = true
  const { namemaskstate } = listePourHist(r.list, corners[0].index, false, droite1.index)
  expect(namemaskstate).toEqual([false, true, false, false])
})

test('a rotated triangle, whose objects get names for the protocol alone', () => {
  const r = new Recipe()
  const vertices = [r.point(100, 400), r.point(400, 420), r.point(300, 100)]
  const centre = r.point(350, 350)
  r.unit(vertices[0], vertices[1])
  const transformation = r.add(CRotation, { centre, angle: r.angle('60') })
  const image = r.polygon(
    ...vertices.map(antecedent => r.add(CPointImage, { antecedent, transformation })),
  )
  r.add(CSurfacePolygone, { bord: image, nom: 'inside' })
  r.add(CMesureAire, { nomCalcul: 's', polygoneAssocie: image })
  r.add(CPointLieLigne, { ligneLiee: image, abscisse: 0.5 })
  // Taken before the first protocol, to be compared once names have been given.
  const before = r.code()
  // Letters are handed out in the order of the list: A to D for the free points, E to G for the
  // images and H for the linked point. The surface and the area have names already and get no
  // remark.
  expect(told(r)).toMatchInlineSnapshot(`
    [
      "A: free point (unnamed in the figure)",
      "B: free point (unnamed in the figure)",
      "C: free point (unnamed in the figure)",
      "D: free point (unnamed in the figure)",
      "length AB",
      "rotation with center D, angle 60",
      "E: image of point A under the rotation with center D, angle 60 (unnamed in the figure)",
      "F: image of point B under the rotation with center D, angle 60 (unnamed in the figure)",
      "G: image of point C under the rotation with center D, angle 60 (unnamed in the figure)",
      "polygon EFG",
      "inside: surface bounded by polygon EFG",
      "s",
      "H: point linked to polygon EFG (unnamed in the figure)",
    ]
  `)
  // The names went to the copy, so the code of the figure must not have changed.
  expect(r.code()).toBe(before)
  // The panel that lists them names them, too, while it is open.
  const text = protocolOf(r)
  // This names the objects of the figure itself. The text must still be the same, with its remarks
  // about unnamed objects, so the copy has to be named afresh as if these names were not there.
  nommePourUnTemps(r.list)
  expect(protocolOf(r)).toBe(text)
})

test('angles that hold in any unit are told in that of the figure', () => {
  const r = new Recipe()
  const centre = r.point(100, 100, { nom: 'O' })
  // In degrees arccos(-1) is 180 and arccos(0) is 90, in radians pi and pi/2. The third formula
  // needs brackets in radians, since 1/pi/2 would be another number; the last contains no angle to
  // convert and stays as it is.
  const angles = ['2*arccos(-1)/5', '-arccos(0)', '1/arccos(0)', '60*cos(0)'].map(formula =>
    r.add(CRotation, { centre, angle: r.angle(formula) }),
  )
  // The unit is read when the sentence is made, so the same rotations can be asked twice. The
  // pattern removes all up to the angle, which ends the sentence.
  const toldIn = (unit: AngleUnit) => {
    r.list.uniteAngle = unit
    return angles.map(rotation => infoHist(rotation).replace(/.* angle /, ''))
  }
  expect(toldIn(uniteDegre)).toEqual(['2*180/5', '-90', '1/90', '60*cos(0)'])
  expect(toldIn(uniteRadian)).toEqual(['2*pi/5', '-pi/2', '1/(pi/2)', '60*cos(0)'])
})

test('a curve with its tangent, and a button that animates it, with all details', () => {
  const r = new Recipe()
  const [o, i, j] = [
    r.point(300, 300, { nom: 'O' }),
    r.point(340, 300, { nom: 'I' }),
    r.point(300, 260, { nom: 'J', fixed: true }),
  ]
  const rep = r.add(CRepere, { o, i, j })
  const f = r.add(CFonc, { nomCalcul: 'f', chaineCalcul: 'x^2/4-1' })
  r.add(CDerivee, { nomCalcul: "f'", fonctionAssociee: f })
  // X stands halfway from O to I, so its abscissa on the line and the measured x1 are both 0.5.
  const x = r.onLine(r.add(CDroiteAB, { a: o, b: i }), 0.5, { nom: 'X' })
  r.add(CMesureX, { nomCalcul: 'x1', repereAssocie: rep, pointMesure: x })
  const m = r.add(CPointDansRepere, {
    rep,
    abs: r.value('x1'),
    ord: r.value('f(x1)'),
    nom: 'M',
    tag: 'moving',
  })
  r.add(CLieuDePoints, { pointATracer: m, pointLieGenerateur: x, nom: 'curve' })
  // The tangent at M: its slope is the derivative taken at x1. It has no name, so the protocol
  // calls it d1.
  r.add(CDroiteOm, { o: m, rep, m: r.value("f'(x1)") })
  const couleurFond = new RgbaColor(255, 255, 0)
  const background = { effacementFond: true, couleurFond }
  r.add(CCommentaire, {
    chaineCommentaire: 'x = #Val(x1)',
    pointLie: m,
    nom: 'text',
    ...background,
  })
  r.add(CMacroAnimationPointLie, { pointLieAssocie: x, intitule: 'Go', nom: 'button' })
  // Each entry opens with its sentence; the lines below it are indented by two spaces. The tag
  // comes first, then the full description if it says more than the sentence, then the details of
  // display. O has nothing to add to "free point", so that is not repeated, while M has a tag and
  // a frame to tell.
  expect(protocolOf(r)).toMatchInlineSnapshot(`
    "Protocol of the figure
    1. pi = 3.14159265359
      pi: calculation
      pi = 3.14159265359
      Current value: 3.14159265359
    2. O: free point
      Color: rgba(0,0,0,1), font size: 16, name offset: (0, 0), point style: "O" (free)
      Position in pixels: (300, 300)
    3. I: free point
      Color: rgba(0,0,0,1), font size: 16, name offset: (0, 0), point style: "O" (free)
      Position in pixels: (340, 300)
    4. J: free point
      Color: rgba(0,0,0,1), font size: 16, name offset: (0, 0), point style: "O" (pinned down)
      Position in pixels: (300, 260)
    5. frame (O, I, J)
      frame (O, I, J)
      x-coordinate of the origin: 0
      y-coordinate of the origin: 0
      Unit on the x-axis: 1
      Unit on the y-axis: 1
      Color: rgba(0,0,0,1)
      Thickness: 1, line style: "-"
    6. f(x) = x^2/4-1
      f: function defined by
      f(x) = x^2/4-1
    7. f': derivative of function f
    8. (OI): line through O and I
      Color: rgba(0,0,0,1), font size: 16, name position: 0.95, name offset: (0, 0)
      Thickness: 1, line style: "-"
    9. X: point linked to line (OI)
      Color: rgba(0,0,0,1), font size: 16, name offset: (0, 0), point style: "O" (free), abscissa: 0.5
    10. x1: x-coordinate of X relative to frame (O, I, J)
      x1: x-coordinate of X
      relative to frame (O, I, J)
      Current value: 0.5
    11. M: point with coordinates (x1, f(x1))
      Tag: moving
      M: point with coordinates (x1, f(x1))
      relative to frame (O, I, J)
      Color: rgba(0,0,0,1), font size: 16, name offset: (0, 0), point style: "O"
    12. curve: point locus of M generated by X
      Color: rgba(0,0,0,1)
      Thickness: 1, line style: "-"
    13. d1: line with slope f'(x1) through M relative to frame (O, I, J) (unnamed in the figure)
      Color: rgba(0,0,0,1), font size: 13, name position: 0.95, name offset: (0, 0)
      Thickness: 1, line style: "-"
    14. text: text
      text: text linked to M
      Angle: 0
      Color: rgba(0,0,0,1)
      Font size: 16, horizontal alignment: right, vertical alignment: bottom
      Background color: rgba(255,255,0,1)
      Border: none
      Offset: (0, 0)
      Text alignment: left
      Content:
      x = #Val(x1)
    15. button: Go
      button: macro animating X
      Color: rgba(0,0,0,1)
      Absolute position: (0, 0)
      Font size: 16, horizontal alignment: right, vertical alignment: bottom
      Offset: (0, 0)
      Cyclic animation: no
      Animation frequency: 50
      Number of points for animation: 50
      Animation duration: 0
      Direction reversed: no
      Return to the start at the end: yes
      One cycle only: no
    "
  `)
})

test('descriptions say what is true', () => {
  const r = new Recipe()
  const [o, i, j] = [
    r.point(300, 300, { nom: 'O' }),
    r.point(340, 300, { nom: 'I' }),
    r.point(300, 260, { nom: 'J' }),
  ]
  // An origin at (10, 1) and units of 2 and 3 make the coordinates of E differ from its whole
  // numbers 3 and -1: 10 + 3 · 2 = 16 and 1 - 1 · 3 = -2.
  const [uniteX, uniteY, abscisseOrigine, ordonneeOrigine] = ['2', '3', '10', '1'].map(number =>
    r.value(number),
  )
  const rep = r.add(CRepere, { o, i, j, uniteX, uniteY, abscisseOrigine, ordonneeOrigine })
  const vect = r.add(CVecteur, { point1: o, point2: i })
  r.calculation('a', '3')
  const g = r.add(CFoncNVar, { nomCalcul: 'g', chaineCalcul: 'x*y' })
  const chance = r.calculation('chance', 'rand(0)')
  // Gives `chance` the value that the last check looks for. The objects added below are described
  // without being positioned again.
  r.list.positionne(true, size)
  // The cases are chosen for wording that could go wrong: a sum as coefficient needs brackets,
  // index 1 means the second variable y, and a point on a vector must not be said to lie on a
  // line. The last calculation is given its state by hand, to stand for one that was given up.
  const told = [
    r.add(CPointBaseEnt, { rep, abs: 3, ord: -1, nom: 'E' }),
    r.add(CPointParMultVect, { antecedent: o, vect, coef: r.value('a+1'), nom: 'M' }),
    r.add(CDeriveePartielle, { nomCalcul: 'h', fonctionAssociee: g, indiceVariableDerivation: 1 }),
    r.add(CPointLieDroite, { droiteLiee: vect, nom: 'V' }),
    r.add(CMesureLongueurLigne, { nomCalcul: 'l', ligneAssociee: r.polygon(o, i, j) }),
    // Old figures can have lost what it runs through.
    r.add(CMacroBoucleAvecAnimation, {
      nom: 'loop',
      variableAssociee: null,
      macroAvantBoucles: r.add(CMacroPause, { intitule: 'wait' }),
      macroFinBoucle: r.add(CMacroPause, { intitule: 'rest' }),
    }),
    Object.assign(r.calculation('long', '1'), { existe: false, work: Number.POSITIVE_INFINITY }),
  ].map(object => infoHist(object))
  // `infoHist` keeps its line breaks. The loop leaves out the variable it has lost, and endless
  // work is reported instead of the plain "Doesn't exist".
  expect(told).toEqual([
    'E: free point with integer coordinates (16, - 2) relative to frame (O, I, J)',
    'M: point such that vector OM = (a+1) · vector OI',
    'h: partial derivative of g\nwith respect to y',
    'V: point linked to vector OI',
    "l: perimeter of polygon OIJ\nDoesn't exist",
    'loop: loop macro with animation\nMacro run before the first loop: wait\nMacro run at the end of each loop: rest',
    'long: calculation\nlong = 1\nTakes too long to compute',
  ])
  // A random number cannot be written down here, so the object is asked for it; the copy must
  // carry over the same number rather than draw a new one.
  expect(getProtocol(r.list, size)).toContain(`Current value: ${chance.rendChaineValeur(12)}`)
})

test('the protocol ends at 4000 objects, and says so', () => {
  const r = new Recipe()
  // The constant pi counts too, so this adds points until the list holds exactly 4000 objects, the
  // largest number told in full.
  while (r.list.longueur() < 4000) r.point(0, 0, { nom: 'A' })
  expect(protocolOf(r)).toMatch(/^Protocol of the figure\n/)
  // Object 4001 changes the title and is left out itself; entry 4000 is still there, which pins
  // the limit from both sides.
  r.point(0, 0, { nom: 'last' })
  const protocol = protocolOf(r)
  expect(protocol).toMatch(/^Protocol restricted to the first 4000 objects\n/)
  expect(protocol).toContain('\n4000. A: ')
  expect(protocol).not.toContain('last')
})
