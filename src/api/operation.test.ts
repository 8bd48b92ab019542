/*
 * Checks the scripting operations by running them on small figures in memory, without a page
 * element to draw in. Most tests start from points A at (0, 0) and B at (10, 0) with a Scene
 * around their list, pass an array of arguments to an operation's run, and look at the object,
 * value or error that comes out. An operation whose result is to be drawn hands it back without
 * adding it, so a test that builds further has to add the object and have the list positioned. The
 * helper runIn does both after each call.
 */
import { beforeAll, expect, test, vi } from 'vitest'
import { compHist } from '../editing/descriptions'
import { RgbaColor, StrokeStyle } from '../kernel/base/colors'
import { uniteDegre } from '../kernel/base/constants'
import { asWritten } from '../kernel/base/numbers'
import { PointMotifs } from '../kernel/base/styles'
import { setBaseTexts } from '../kernel/base/texts'
import { type Position, WindowSize } from '../kernel/base/values'
import { CElementBase } from '../kernel/model/CElementBase'
import type { CCercle } from '../objects/geometry/circles'
import { CRepere } from '../objects/geometry/frame'
import type { CPt } from '../objects/geometry/points'
import type { CMarqueSegment } from '../objects/geometry/segmentMark'
import { Recipe } from '../player/figures/Recipe'
import fr from '../texts/base/fr'
import type { Operation } from './operation'
import { operations as api } from './operations'
import { type OptionName, styleNames } from './options'
import { Scene, type Scripted } from './Scene'

beforeAll(() => setBaseTexts(fr))

/**
 * Each call makes a fresh list, so a point of one figure is a stranger in another even under the
 * same name. Operations can find A by its name and B by its name or its tag. The app of the scene
 * holds nothing but the list, which is all that the operations called here can count on.
 */
function figure() {
  const r = new Recipe()
  const [a, b] = [r.point(0, 0, { nom: 'A' }), r.point(10, 0, { nom: 'B', tag: 'end' })]
  const scene = new Scene({ listApi: r.list } as Scripted, r.list)
  return { scene, a, b }
}

test('scripts build with the code of the tools, however they pass their arguments', () => {
  const { scene, a, b } = figure()
  const look = { nom: 'I', motif: PointMotifs.croix, point1: a, point2: b, decY: 3 }
  for (const given of [
    ['A', 'B', 'I', '', '+'],
    ['A', 'B', 'I', null, '+'],
    [{ a: 'A', b: 'end', name: 'I', pointStyle: 'cross' }],
    [['A', b, 'I', 'black', '+']],
    [[{ a, b, name: 'I', pointStyle: '+' }]],
  ])
    expect(api.addMidpoint.run(scene, given)).toMatchObject(look)
  // A list of points is an array itself and must not be mistaken for the array that may wrap all
  // the arguments. Given plainly, wrapped once more, as the option points or followed by a color,
  // it yields the same two points.
  for (const given of [[['A', b]], [[['A', b]]], [{ points: ['A', b] }], [['A', b], 'red']])
    expect(api.addBrokenLine.run(scene, given)).toMatchObject({ colPoints: [a, b] })
  const style = { style: StrokeStyle.styleTraitTrait, strokeWidth: 2 }
  expect(api.addSegment.run(scene, ['A', 'B', 'red', '--', 2])).toMatchObject({ style })
})

/** What takes a style, and where the protocol says which one it has. */
const styled: Record<keyof typeof styleNames, [operation: keyof typeof api, said: RegExp]> = {
  pointStyle: ['addMidpoint', /point style: "(.*?)"/],
  lineStyle: ['addSegment', /line style: "(.*?)"/],
  arrowStyle: ['addVector', /Arrow style: (.*)/],
  fillStyle: ['addSurfaceCircle', /fill style: "(.*?)"/],
  angleMarkStyle: ['addAngleMark', /Mark style: (.*)/],
  segmentMarkStyle: ['addSegmentMark', /$/],
  border: ['addLinkedText', /Border: (.*)/],
  hAlign: ['addLinkedText', /horizontal alignment: (\w+)/],
  vAlign: ['addLinkedText', /vertical alignment: (\w+)/],
  textAlign: ['addLinkedText', /Text alignment: (\w+)/],
}

test('scripts call styles by names that mean what the protocol says of them', () => {
  const { scene, a, b } = figure()
  const elt = api.addSegment.run(scene, ['A', 'B']) as CElementBase
  const c = api.addCircleOA.run(scene, ['A', 'B']) as CElementBase
  // An object passed as an option is accepted only if the figure contains it, so the segment and
  // the circle join the list before they are used as elt and c.
  for (const object of [elt, c]) scene.list.add(object)
  const told = Object.entries(styled).map(([option, [operation, said]]) => {
    const names = Object.keys(styleNames[option as keyof typeof styleNames])
    const meant = names.map(name => {
      // One set of options serves all rows. Each operation takes what it needs from it, and only
      // the style under test changes from name to name.
      const given = { a, b, o: a, c, elt, r: 20, text: 'text', [option]: name }
      const made = api[operation].run(scene, [given]) as CMarqueSegment
      // The pattern for segmentMarkStyle, /$/, matches but captures nothing, so group 1 is
      // undefined and the number in motif is told instead. That is why its line of the snapshot
      // reads x = 3.
      return `${name} = ${said.exec(compHist(made))?.[1] ?? made.motif}`
    })
    return `${option}: ${meant.join(', ')}`
  })
  // Names that mean the same have to land on the same style, as square and [] both give box. A
  // style name that is added, renamed or bound to another style changes this text.
  expect(told).toMatchInlineSnapshot(`
    [
      "pointStyle: square = box, [] = box, round = O, O = O, cross = +, + = +, mult = x, x = x, littleround = o, o = o, diamond = <>, <> = <>, pixel = pixel, . = pixel, biground = Big O, OO = Big O, bigmult = X, X = X",
      "lineStyle: line = -, - = -, dot = ., . = ., dashdash = --, -- = --, dashdotdot = -.., -.. = -.., dashdotdotdot = -..., -... = -..., dashdashdash = -- -, --- = -- -",
      "arrowStyle: longfull = BigFull, shortfull = LittleFull>, long = BigEmpty, short = LittleEmpty",
      "fillStyle: vert = |, hor = -, / = /, \\ = \\, fill = opaque, transp = transparent",
      "angleMarkStyle: simple = simple, simple- = simple-, simple-- = simple--, simple--- = simple---, simplex = simplex, full = full, full- = full-, full-- = full--, full--- = full---, fullx = fullx",
      "segmentMarkStyle: - = 0, -- = 1, --- = 2, x = 3",
      "border: none = none, simple = simple, 3D = raised",
      "hAlign: left = left, center = center, right = right",
      "vAlign: top = top, middle = middle, bottom = bottom",
      "textAlign: left = left, center = center, right = right",
    ]
  `)
})

/** What a call cannot do without, or what it says of a style: the others can be left out. */
type Needed =
  | 'a'
  | 'b'
  | 'o'
  | 'points'
  | 'd'
  | 'd2'
  | 'c'
  | 'c2'
  | 'edge'
  | 'poly'
  | 'elt'
  | 'elt2'
  | 'calc'
  | 'transf'
  | 'mat'
  | 'x'
  | 'y'
  | 'r'
  | 'val'
  | 'min'
  | 'max'
  | 'step'
  | 'z'
  | 'k'
  | 'text'
  | 'latex'
  | 'nameCalc'
  | 'formula'
  | 'eventName'
  | 'callBack'
/**
 * An option that is neither needed nor a style falls in here. The rows below are a Record over
 * this type, so the type checker asks for a new row as soon as OptionName grows.
 */
type Optional = Exclude<OptionName, Needed | keyof typeof styled>

test('what a call can say besides is in what it makes', () => {
  const { scene, a, b } = figure()
  const { doc, list } = scene
  doc.dimf = new WindowSize(600, 400)
  // Positions are computed after each addition because what is built next starts from coordinates
  // that must already be known.
  const add = <T extends CElementBase>(made: unknown) => {
    list.add(made as T)
    list.positionneFull(false, doc.dimf)
    return made as T
  }
  // With B at (10, 0) and this point at (0, 10), both axes are 10 pixels long from A. The point is
  // placed while no frame exists, so its numbers still count as pixels.
  const frame = { o: a, a: b, b: add(api.addFreePoint.run(scene, [0, 10])) }
  const rep = add<CRepere>(api.addSystemOfAxis.run(scene, [frame]))
  // One circle goes round A through B, the other round B through A. Both have a radius of 10 and
  // they cross twice, which the rows for name2 and tag2 rely on.
  const [c, c2] = [a, b].map(o => add(api.addCircleOA.run(scene, [{ o, a: o === a ? b : a }])))
  const p = add(api.addLinkedPointCircle.run(scene, [{ c, x: 1, y: 0 }]))
  const d = add(api.addLineAB.run(scene, [a, b]))
  const text = { text: 'text', a }
  // The midpoint of p and B moves as p runs round its circle, so it has a locus. Here x is the
  // number of points, 20.
  const locus = { a: add(api.addMidpoint.run(scene, [p, b])), b: p, x: 20 }
  const variable = { nameCalc: 'v', val: 1, min: 0, max: 9, step: 1 }
  // A row names the operation, the options and what the result must contain. The grid options
  // cross over: verticalGrid turns on quadrillageHorizontal, and horizontalGrid turns on
  // quadrillageVertical.
  const rows: Record<Optional, readonly [keyof typeof api, object, object]> = {
    name: ['addMidpoint', { a, b, name: 'I' }, { nom: 'I' }],
    name2: ['addIntCircleCircle', { c, c2, name: 'K', name2: 'L' }, [{ nom: 'K' }, { nom: 'L' }]],
    tag: ['addText', { text: 'text', x: 1, y: 2, tag: 't' }, { tag: 't' }],
    tag2: ['addIntCircleCircle', { c, c2, tag: 'k', tag2: 'l' }, [{ tag: 'k' }, { tag: 'l' }]],
    rep: ['addPointXY', { x: 1, y: 2, rep }, { rep }],
    varName: ['addFunc', { nameCalc: 'f', formula: 't^2', varName: 't' }, { nomsVariables: 't' }],
    hidden: ['addSegment', { a, b, hidden: true }, { masque: true }],
    hiddenName: ['addMidpoint', { a, b, name: 'J', hiddenName: true }, { nomMasque: true }],
    absCoord: ['addFreePoint', { x: 7, y: 8, absCoord: true }, { x: 7, y: 8 }],
    // B is one of them already.
    smartIntersect: [
      'addIntLineCircle',
      { d, c, smartIntersect: false },
      [{ nom: '' }, { nom: '' }],
    ],
    dialog: ['addVariable', { ...variable, dialog: true }, { dialogueAssocie: true }],
    verticalGrid: [
      'addSystemOfAxis',
      { ...frame, verticalGrid: true },
      { quadrillageHorizontal: true, quadrillageVertical: false },
    ],
    horizontalGrid: [
      'addSystemOfAxis',
      { ...frame, horizontalGrid: true },
      { quadrillageHorizontal: false, quadrillageVertical: true },
    ],
    dottedGrid: ['addSystemOfAxis', { ...frame, dottedGrid: true }, { pointilles: true }],
    closed: ['addPointLocus', { ...locus, closed: true }, { fermeOuNon: true }],
    opaque: ['addLinkedText', { ...text, opaque: true }, { effacementFond: true }],
    transparent: [
      'addLinkedText',
      { ...text, opaque: true, transparent: true },
      { effacementFond: false },
    ],
    color: ['addSegment', { a, b, color: 'red' }, { couleur: RgbaColor.red }],
    backgroundColor: [
      'addLinkedText',
      { ...text, opaque: true, backgroundColor: 'red' },
      { couleurFond: RgbaColor.red },
    ],
    opacity: ['addSurfaceCircle', { c, color: 'red', opacity: 0.5 }, { couleur: { opacity: 0.5 } }],
    thickness: ['addSegment', { a, b, thickness: 5 }, { style: { strokeWidth: 5 } }],
    fontSize: ['addLinkedText', { ...text, fontSize: 30 }, { taillePolice: 30 }],
    offsetX: ['addMidpoint', { a, b, offsetX: 20 }, { decX: 20, decY: 3 }],
    offsetY: ['addLinkedText', { ...text, offsetY: 20 }, { decX: 0, decY: 20 }],
  }
  // Only run is called, so drawn results stay out of the list and their names remain free for the
  // next rows. The rows that make a function or a variable use names that no other row takes.
  const made = Object.entries(rows).map(([option, [name, given]]) => [
    option,
    api[name].run(scene, [given]),
  ])
  // Both sides are keyed by option, so a mismatch names the option concerned and all rows are
  // compared together.
  const expected = Object.entries(rows).map(([option, row]) => [option, row[2]])
  expect(Object.fromEntries(made)).toMatchObject(Object.fromEntries(expected))
})

test('a figure tells scripts its size, and is measured, turned and drawn anew as they say', () => {
  const { scene } = figure()
  const { doc, list } = scene
  doc.dimf = new WindowSize(600, 400)
  expect(api.getFigDim.run(scene, [])).toEqual([600, 400])
  // C is something to draw and has to be added by hand, while the length and the calculations are
  // found by getValue right after run. C is 40 pixels from A and the unit AB is 10, so AC measures
  // 40 / 10 = 4.
  scene.list.add(api.addFreePoint.run(scene, [40, 0, 'C']) as CElementBase)
  api.setUnity.run(scene, ['A', 'B'])
  api.addLengthMeasure.run(scene, ['A', 'C'])
  const value = (name: string) => api.getValue.run(scene, [name])
  expect(value('AC')).toBe(4)

  api.addCalc.run(scene, ['s', 'sin(90)'])
  api.addCalc.run(scene, ['r', 'rand(0)'])
  const drawn = value('r')
  // sin(90) is 1 only if 90 counts as degrees. Radian comes before each spelling of degree, so
  // every spelling has to switch the unit by itself.
  const inDegrees = ['radian', 'degree', 'radian', 'degre', 'radian', 'degré'].map(unit => {
    api.setAngleUnity.run(scene, [unit])
    return value('s') === 1
  })
  expect(inDegrees).toEqual([false, true, false, true, false, true])

  // The changes of unit have computed s anew each time, yet the random number has to stay the one
  // first drawn.
  expect(value('r')).toBe(drawn)
  // The call without an argument only sets the value to compare with: false must then keep it, and
  // true must draw another.
  const draws = [undefined, false, true].map(random => {
    api.recalculate.run(scene, [random])
    return value('r')
  })
  expect(draws[1]).toBe(draws[0])
  expect(draws[2]).not.toBe(draws[0])
  expect(list.uniteAngle).toBe(uniteDegre)
})

test('what is wrong with a call is told before anything changes', () => {
  const { scene, a } = figure()
  // This point is named A as well, but what counts for an object is that the list contains it, not
  // its name.
  const gone = figure().a
  // Some values lie on the wrong side of a limit that is easy to misjudge. 40000 times é is fewer
  // than 65535 characters but makes 80000 bytes in UTF-8. 1e40 is finite as a double, yet beyond
  // the range of a 32-bit float, about 3.4e38, and is refused as not finite.
  const calls: [unknown[], string][] = [
    [['A'], 'Option b is mandatory'],
    [['A', undefined], 'Option b is mandatory, what was provided has no value'],
    [
      ['A', 'Z'],
      'Option b is mandatory, Z was provided but does not match an object of the figure',
    ],
    [['A', gone], 'does not match an object of the figure'],
    [['A', 'B', 'A'], 'Option name invalid, the name A is already in use'],
    [[{ a, b: 'B', fontSize: 9 }], 'Option fontSize invalid, 9 < 10'],
    [[{ a, b: 'B', tag: 'end' }], 'Tag end already belongs to an object'],
    [[{ a, b: 'B', name: 'é'.repeat(40_000) }], 'Option name invalid, longer than 65535 bytes'],
    [[{ a, b: 'B', offsetX: 1e40 }], 'Option offsetX invalid, not a finite number'],
  ]
  for (const [given, told] of calls)
    expect(() => api.addMidpoint.run(scene, given), told).toThrow(told)
  expect(() => api.addPolygon.run(scene, [{ points: [] }])).toThrow('(no point)')
  scene.list.add(api.addLineAB.run(scene, ['A', 'B', 'd']) as CElementBase)
  // The text d was only the third argument of addLineAB, not a tag, and so does not lead setColor
  // to the line.
  expect(() => api.setColor.run(scene, ['d', 'red'])).toThrow('found by its tag')
})

type Call = readonly [name: keyof typeof api, ...given: readonly unknown[]]

/** Calls operations as programs do, but for the drawing. */
function runIn(scene: Scene) {
  const { list, doc } = scene
  doc.dimf = new WindowSize(600, 400)
  return ([name, ...given]: Call) => {
    const { needs, run }: Operation = api[name]
    // Preconditions on the whole figure, such as having a frame, are checked ahead of run, in the
    // same order as in the functions that scripts call.
    needs?.(list)
    const made = run(scene, given)
    // A result can be one object, several, or a plain value as from getValue. What the list
    // already has is skipped: an operation may have added it itself, or may give back a point that
    // was there before.
    for (const object of [made].flat())
      if (object instanceof CElementBase && !list.contains(object)) list.add(object)
    // The next call reads places and values, so each call leaves the figure computed. One that
    // throws does not get this far.
    list.positionneFull(false, doc.dimf)
    return made
  }
}

test('a call that makes no sense is refused, and the figure stays as it was', () => {
  const { scene, a, b } = figure()
  const { list, doc } = scene
  const run = runIn(scene)
  // Runs the calls in turn and gathers one text for each: the expected message if the call was
  // refused properly, otherwise what happened instead. The texts are compared in one go at the
  // end, so a single failure shows every call that went wrong.
  const expectRefused = (calls: readonly (readonly [call: Call, told: string])[]) => {
    // Taken once for the whole series, so a call that does change the figure also makes those
    // after it show up as wrong.
    const before = doc.getBase64Code()
    const said = calls.map(([call, told]) => {
      try {
        run(call)
        // Reached only if nothing was thrown. The text differs from the expected message and so
        // appears in the comparison.
        return `${call} is done`
      } catch (error) {
        const isSame = doc.getBase64Code() === before
        const { message } = error as Error
        return isSame && message.includes(told) ? told : `${call}: ${message}`
      }
    })
    expect(said).toEqual(calls.map(([, told]) => told))
  }
  // So far the figure has just two points. Whatever needs a frame or a unit length must be turned
  // down now, because the program below makes both.
  expectRefused([
    [['addPointXY', 1, 2], 'no frame'],
    [['addPointZ', '1+i'], 'no frame'],
    [['addTranslationxy', 1, 2], 'no frame'],
    [['addCircleOr', a, 2], 'unit length'],
    [['addLengthMeasure', a, b], 'no unit length'],
  ])

  const program: readonly Call[] = [
    ['addFreePoint', 0, 10, 'C'],
    ['addSystemOfAxis', { o: a, a: b, b: 'C', tag: 'rep' }],
    ['setUnity', a, b],
    ['addLineAB', { a, b, tag: 'd' }],
    ['addRay', { o: a, a: 'C', tag: 'ray' }],
    ['addCircleOA', { o: a, a: b, tag: 'c' }],
    ['addSurfaceCircle', { c: 'c', tag: 'disc' }],
    ['addLinkedPointCircle', 'c', 3, 3, 'P'],
    ['addMidpoint', 'P', b, 'I'],
    ['addPointLocus', 'I', 'P', 50],
    ['addFreePoint', { x: 3, y: 3, tag: 'noName' }],
    ['addFunc', 'f', 'x^2'],
    ['addFuncComp', 'g', 'z^2'],
    ['addDerivative', 'f', 'f1'],
    ['addCalc', 'k', '2'],
    ['addCalcComp', 'u', '2+i'],
  ]
  for (const call of program) run(call)
  const line = list.getByTag('d')
  const turn = run(['addRotation', a, 90])
  // The number of this other figure is called k too, so its refusal shows that a name in common is
  // not enough.
  const other = figure()
  const otherNumber = api.addCalc.run(other.scene, ['k', '2'])
  // The numbers are the value, the least, the greatest and the step. So 5, 6, 9, 1 starts below
  // its least, 5, 0, 4, 1 lies above its greatest, and 5, 0, 9, 10 has a step wider than its
  // range.
  const variable = (...numbers: readonly unknown[]): Call => ['addVariable', 'v', ...numbers]
  const [noNumber, notThere] = ['neither a number', 'not a valid point']
  expectRefused([
    [['addPointXY', Number.NaN, 2], 'not a finite number'],
    [['addPointXY', '', 2], 'empty string'],
    [['addPointXY', '1+', 2], 'Syntax error in formula: 1+'],
    [['addPointXY', {}, 2], noNumber],
    [['addPointXY', a, 2], noNumber],
    [['addPointXY', otherNumber, 2], noNumber],
    [['addFreePoint', '1', 2], 'must be numbers'],
    [['addFreePoint', 1, '2'], 'must be numbers'],
    [['addMidpoint', line, b], 'not a point'],
    [['addMidpoint', 'd', b], 'does not match an object'],
    [['addLinkedPointCircle', 'c', 0, 0], 'at its center'],
    [['addLinkedPointLocus', 'd', 0, 0], 'not a point locus'],
    [['addIntCircleCircle', { c: 'c', c2: 'c', name: 'K', name2: 'K' }], 'K is already in use'],
    [['addIntCircleCircle', { c: 'c', c2: 'c', tag: 'k', tag2: 'k' }], 'k already belongs'],
    [['addPolygon', [a, 'Z', b]], 'Z is not the name'],
    [['addPolygon', [a, line, b]], notThere],
    [['addPolygon', [a, other.b, b]], notThere],
    [['addSurfacePoly', 'c'], 'no polygon'],
    [['addDuplicatedObject', 'disc'], 'cannot be duplicated'],
    [['addPointLocus', 'I', b, 50], 'not a linked point'],
    [['addPointLocus', 'C', 'P', 50], 'does not depend on point P'],
    ...[3, 5001, 4.5, '50'].map(x => [['addPointLocus', 'I', 'P', x], 'constant integer'] as const),
    [['addObjectLocus', 'I', b, 50], 'not a linked point'],
    [['addObjectLocus', 'd', 'P', 50], 'does not depend on the linked point'],
    [['addCurve', 'k', 50], 'must be a real function'],
    [['addCurve', 'g', 50], 'must be a real function'],
    [['addSegmentMark', 'd'], 'not a segment'],
    [['addAngleMark', a, b, 'C', -1], '-1 < 0'],
    [['addLineIm', 'ray', turn], 'must be a line'],
    [['addRayIm', 'd', turn], 'must be a ray'],
    [['addPointIm', a, line], 'not a transformation'],
    [['setUnity', a, 'C'], 'already has a unit length'],
    [['addLengthMeasure', a, 'noName'], 'must have names'],
    [['addAbsMeasure', b, a, 'noName', 't'], 'must have names'],
    [['addCalc', '2k', '1'], 'not a valid name'],
    [['addCalc', 'k', '1'], 'already exists: k'],
    [['addCalc', 'm', '1+'], 'not valid: 1+'],
    [['addXMeasure', a, 'k'], 'already exists: k'],
    [['addFunc', 'h', 't+1', '2t'], 'not the name of a variable'],
    [['addDerivative', 'f1', 'f2'], 'not the name of a calculation or function'],
    [['addDerivative', 'k', 'k1'], 'neither a calculation nor a function'],
    [['addTest', 3, 't'], 'not a number'],
    [['addTest', 'k+1', 't'], 'no value named k+1'],
    [variable('k', 0, 9, 1), 'must be constants'],
    [variable(5, 6, 9, 1), 'incorrect values'],
    [variable(5, 0, 4, 1), 'incorrect values'],
    [variable(5, 5, 5, 0), 'incorrect values'],
    [variable(5, 0, 9, 0), 'incorrect values'],
    [variable(5, 0, 9, 10), 'incorrect values'],
    [['addMatrix', 'm', [[1, 2], [3]]], 'of the same size'],
    [['addMatrix', 'm', [[]]], 'of the same size'],
    [['addMatrix', 'm', [[Number.NaN]]], 'not a finite number'],
    [['addMatrix', 'm', [['1+']]], 'not a valid formula'],
    [['addMatrix', 'm', [[a]]], 'neither a number nor a string'],
    [['getFuncImage', 'k', 1], 'must be a real function'],
    [['getFuncImage', 'f', 'k'], 'must be a number'],
    [['getValue', 'u'], 'not the name of a real calculation'],
    [['giveFormulaTo', 'f1', '2'], 'derivative cannot be changed'],
    [['giveFormulaTo', 'k', '1+'], 'Incorrect formula'],
    [['setBackgroundColor', 'd', 'red'], 'only be applied to a text'],
    [['setThickness', a, 3], 'not made of lines'],
    [['setFreePointPosition', 'I', 1, 2], 'not a free point'],
    [['setLinkPointPoint', 'I', b], 'not a free point'],
    [['setLinkPointPoint', b, 'I'], 'depends on it'],
    [['removePointLink', a], 'Point A is not a linked point'],
    [['removePointLink', 'P'], 'other objects depend on it'],
    [['setAngleUnity', 'Radian'], "'radian' or 'degree'"],
    [['zoomFig', 0, 0, 0], 'must be positive'],
    [['addZoomButtons', -2], 'must be positive'],
    [['addTimerButton', () => {}, 0], 'not between'],
    [['addTimerButton', () => {}, 121], 'not between'],
    [['deleteObj', otherNumber], 'on an object of the figure'],
  ])
  // What a program that never ends comes to.
  vi.spyOn(list, 'longueur').mockReturnValue(250_000)
  // Room is refused as soon as the count reaches the limit, so exactly 250000 is already full. The
  // check stands at the end because the spied list would turn down any later addition as well.
  expect(() => run(['addRotation', a, 90])).toThrow('no more than 250000 objects')
})

test('what is made with a number of the figure follows it', () => {
  const { scene, a, b } = figure()
  const run = runIn(scene)
  // A is the origin and both axes are 10 pixels long, as is the unit length set next. With k = 2
  // the point (k, k+1) therefore lies at (20, 30), and the circle has a radius of 20.
  run(['addSystemOfAxis', a, b, run(['addFreePoint', 0, 10])])
  run(['setUnity', a, b])
  const k = run(['addCalc', 'k', '2'])
  const point = run(['addPointXY', k, 'k+1']) as CPt
  const circle = run(['addCircleOr', a, k]) as CCercle
  const matrix = run(['addMatrix', 'm', [[k, 'k^2', 3]]])
  const inverse = run(['addCalc', 'share', '1/k'])
  const isThere = run(['addTest', inverse, 't'])
  // A function, because the same objects are looked at before and after k changes: the new k has
  // to show in their own fields.
  const seen = () => [
    [point.x, point.y, circle.rayon],
    run(['getMatValue', matrix]),
    ...[k, inverse, isThere].map(number => run(['getValue', number])),
  ]
  expect(seen()).toEqual([[20, 30, 20], [[2, 4, 3]], 2, 0.5, 1])
  expect(run(['getMatValue', run(['addCalcMat', 'one', 'k+1'])])).toEqual([[3]])
  // With k = 0 the point moves to (0, 10), the radius shrinks to 0 and the matrix becomes 0, 0, 3.
  // 1/0 has no value, so share reads NaN and the test of its existence drops from 1 to 0.
  run(['giveFormulaTo', k, '0'])
  expect(seen()).toEqual([[0, 10, 0], [[0, 0, 3]], 0, Number.NaN, 0])
})

test('of two meets the one that the figure has is found again, and both are no news', () => {
  const { scene, a, b } = figure()
  const run = runIn(scene)
  run(['addLineAB', { a, b, tag: 'd' }])
  run(['addCircleOA', { o: a, a: b, tag: 'c' }])
  // The line AB cuts the circle at (10, 0), where B already is, and at (-10, 0). The new point
  // comes first and takes the name K; B comes second and is not doubled.
  const [other, known] = run(['addIntLineCircle', 'd', 'c', 'K']) as readonly CPt[]
  expect([known, other]).toMatchObject([b, { nom: 'K', x: -10, y: 0 }])
  // B and K now hold both places, so there is nothing left to make.
  expect(() => run(['addIntLineCircle', 'd', 'c'])).toThrow('already exists')
})

test('coordinates count in the one frame that can be seen, else a call says in which', () => {
  const { scene, a, b } = figure()
  const run = runIn(scene)
  const c = run(['addFreePoint', 0, 10])
  // These points get neither a name nor a tag, so any number of them can be added without a clash.
  const place = (given = {}) => {
    const { x, y } = run(['addFreePoint', { x: 2, y: 3, ...given }]) as CPt
    return [x, y]
  }
  expect(place()).toEqual([2, 3])
  run(['addSystemOfAxis', a, b, c])
  // Its origin is B at (10, 0), and its axes lead by (-10, 0) to A and by (-10, 10) to C. So (2,
  // 3) lands at x = 10 - 20 - 30 = -40 and y = 30.
  const second = run(['addSystemOfAxis', { o: b, a, b: c, tag: 'second' }]) as CRepere
  expect(place).toThrow('more than one frame')
  for (const rep of ['second', second]) expect(place({ rep })).toEqual([-40, 30])
  expect(place({ absCoord: true })).toEqual([2, 3])
  // A hidden frame is no longer a candidate, which leaves the first one: 2 and 3 units of 10
  // pixels give (20, 30).
  run(['setHidden', second])
  expect(place()).toEqual([20, 30])
})

test.each([
  ['upright', 300],
  ['slanting', 340],
])('a point is found where it was put, in any units about any origin: %s axes', (_, x) => {
  const r = new Recipe()
  // The last point ends the second axis. At x = 300 it is straight above the origin; at 340 it
  // leans 40 pixels to the right, so a change of y moves a point sideways too.
  const [o, i, j] = [r.point(300, 200), r.point(330, 200), r.point(x, 170)]
  const [x0, uniteX, uniteY] = ['20', '10', '0.5'].map(number => r.value(number))
  r.add(CRepere, { o, i, j, abscisseOrigine: x0, ordonneeOrigine: r.value('1'), uniteX, uniteY })
  // The frame needs its place before coordinates can be turned into pixels through it.
  r.list.positionneFull(false, r.doc.dimf)
  const scene = new Scene({ listApi: r.list } as Scripted, r.list)
  // The same place is given in three ways: to a free point, as two coordinates and as one complex
  // number. Each has to read back as (50, 2), although the origin stands for (20, 1) and the units
  // are 10 and 0.5.
  const put = [
    api.addFreePoint.run(scene, [50, 2]),
    api.addPointXY.run(scene, [50, 2]),
    api.addPointZ.run(scene, ['50+2*i']),
  ] as CPt[]
  for (const a of put) {
    r.list.add(a)
    r.list.positionneFull(false, r.doc.dimf)
    const found = api.getPointPosition.run(scene, [a]) as Position
    // toEqual compares exactly, and the way to pixels and back can leave rounding errors, so both
    // numbers go through asWritten first.
    expect([found.x, found.y].map(asWritten)).toEqual([50, 2])
  }
})

test('programs name functions in any language', () => {
  const { scene } = figure()
  const formula = 'if(1,2,3)'
  // The texts in use are French, yet the English name if has to be read wherever a formula can be
  // given. c is made first because the last row changes its formula.
  for (const [name, ...given] of [
    ['addCalc', 'c', formula],
    ['addCalcMat', 'm', formula],
    ['addMatrix', 'n', [[formula]]],
    ['addRotation', 'A', formula],
    ['giveFormulaTo', 'c', formula],
  ] as const)
    expect(() => api[name].run(scene, given), name).not.toThrow()
})

test('a point has no place while it does not exist, but a free one', () => {
  const { scene } = figure()
  scene.list.add(api.addMidpoint.run(scene, ['A', 'B', 'I']) as CElementBase)
  const places = ['I', 'B'].map(name => api.getPointPosition.run(scene, [name]))
  expect(places).toEqual([
    { x: Number.NaN, y: Number.NaN },
    { x: 10, y: 0 },
  ])
})

test('a value that a function lacks is told by its name; those computed before do not count', () => {
  const { scene } = figure()
  const image = (x: number) => api.getFuncImage.run(scene, ['f', x])
  // The sum adds 0 a thousand times: it leaves f(2) at 0.5 but makes each image costly. The 300
  // images below come to 300000 terms, which must not add up to a failure.
  api.addFunc.run(scene, ['f', '1/x+somme(0,k,1,1000,1)'])
  for (let i = 0; i < 300; i++) expect(image(2)).toBe(0.5)
  // This double is only two steps above 1, so the test passes only if the number reaches f with
  // its last bits intact.
  const near = 1 + 2 ** -51
  expect(image(near)).toBe(1 / near)
  expect(() => image(0)).toThrow('Erreur de calcul : f(0)')
  api.addCalc.run(scene, ['u', '1/0'])
  api.addFunc.run(scene, ['h', 'x+u'])
  // The missing value comes from u, not from 2, but the message names the image that was asked
  // for, h(2).
  expect(() => api.getFuncImage.run(scene, ['h', 2])).toThrow('Erreur de calcul : h(2)')
  api.addFunc.run(scene, ['g', 'exp(x)'])
  // exp(800) exceeds the largest double, about 1.8e308, and becomes infinite. That counts as a
  // value, not as an error like 1/0.
  expect(api.getFuncImage.run(scene, ['g', 800])).toBe(Number.POSITIVE_INFINITY)
})
