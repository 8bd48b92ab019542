/*
 * Runs the script operations in a real page, on an editor opened with an orthonormal frame in
 * degrees, and checks figure, screen and undo history. The largest test walks a fixed table of
 * calls, records what each one changed in the figure and compares that record with a stored
 * snapshot; the smaller ones cover methods of objects, mouse listeners, refused curves and long
 * loops. Each test calls open() first, which replaces the shared container and app. Work may still
 * be pending when an operation returns, so ready() is awaited before what was made is saved or
 * looked up on the screen.
 */
import { afterEach, expect, test } from 'vitest'
import { tellChanges, tellFigure } from '../editing/told'
import type { KvxApp } from '../editor/KvxApp'
import { RgbaColor } from '../kernel/base/colors'
import { base64Decode } from '../kernel/base/figureCode'
import { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { frameFigures } from '../player/figures/frames'
import { kvxLoad } from '../player/kvxLoad'
import { addApi, type ScriptedApp } from './install'
import { operations } from './operations'

let container: HTMLElement
let app: KvxApp & ScriptedApp

async function open(): Promise<void> {
  container = document.createElement('div')
  document.body.append(container)
  const fig = frameFigures.orthonormal('degree', {}).code()
  const loaded = await kvxLoad(container, { width: 960, height: 640 }, { language: 'en', fig })
  // Object.assign puts the operations on the loaded app itself, so app.addCurve and app.annule are
  // reached through one object.
  app = Object.assign(loaded as KvxApp, addApi(loaded as KvxApp)) as KvxApp & ScriptedApp
}

// The container stays undefined until some test has run open(), hence the optional call.
afterEach(() => container?.remove())

/**
 * Stands in for callbacks in the table; JSON writes a function inside an array as null, so the
 * record shows null for it.
 */
const nothing = () => {}

/**
 * A call of every operation, in an order in which each finds what it needs. A new one stands as late as it can: what is made
 * after it can get other names.
 */
const program: readonly (readonly [name: keyof typeof operations, ...given: unknown[]])[] = [
  ['addFreePoint', 1, 1, 'A'],
  ['addFreePoint', 4, 1, 'B', 'red', 'x'],
  ['addFreePoint', { x: 2, y: 4, name: 'C', tag: 'c' }],
  ['addPointXY', '1+1', 2, 'D'],
  ['addPointZ', '3+2*i', 'E'],
  ['addMidpoint', 'A', 'B', 'I1', 'green', '<>'],
  ['addLineAB', { a: 'A', b: 'B', tag: 'ab' }],
  ['addLineHor', 'C'],
  ['addLineVer', 'C'],
  ['addLinePar', 'C', 'ab'],
  ['addLinePerp', { a: 'C', d: 'ab', tag: 'height' }],
  ['addLineAx', 'A', 2],
  ['addLineMedAB', 'A', 'C'],
  ['addLineBisAOB', 'B', 'A', 'C'],
  ['addSegment', { a: 'A', b: 'C', tag: 'ac' }],
  ['addVector', { a: 'A', b: 'D', lineStyle: '--', thickness: 2, arrowStyle: 'short' }],
  ['addRay', { o: 'C', a: 'B', tag: 'ray' }],
  ['addCircleOA', { o: 'A', a: 'D', tag: 'circle', color: 'red' }],
  ['addCircleOr', { o: 'B', r: 2, tag: 'circle2' }],
  ['addArcOAB', { o: 'A', a: 'B', b: 'C', tag: 'arc' }],
  ['addArcOAx', 'A', 'B', 60, 'red', '.', 3],
  ['addArcMajorOAB', 'A', 'B', 'C'],
  ['addArcMajorOAx', 'A', 'B', 60],
  ['addArcDirectOAB', 'A', 'B', 'C'],
  ['addArcIndirectOAB', 'A', 'B', 'C'],
  ['addLinkedPointCircle', 'circle', 3, 3, 'P'],
  ['addLinkedPointLine', 'ab', 0, 0, 'Q'],
  ['addIntLineLine', 'ab', 'height', 'H'],
  ['addIntLineCircle', 'ab', 'circle', 'K', 'L'],
  ['addIntCircleCircle', 'circle', 'circle2', 'M', 'N'],
  ['addImPointTranslation', 'A', 'B', 'C'],
  ['addImPointTranslationxy', 'A', 1, 2],
  ['addImPointRotation', 'A', 'B', 90],
  ['addImPointDilation', 'A', 'B', 2],
  ['addImPointSymCent', 'A', 'B'],
  ['addImPointSymAx', 'A', 'ac'],
  ['addTranslation', 'A', 'B'],
  ['addTranslationxy', 1, 2],
  ['addRotation', 'A', 90],
  ['addDilation', 'A', 2],
  ['addSymCent', 'A'],
  ['addSymAx', 'ac'],
  ['addSimilitude', 'A', 90, 2],
  ['addPolygon', { points: ['A', 'B', 'C'], tag: 'poly' }],
  ['addBrokenLine', ['A', 'B', 'D'], 'blue'],
  ['addSurfaceCircle', 'circle', 'green'],
  ['addSurfacePoly', { poly: 'poly', tag: 'filled', fillStyle: '/' }],
  ['addSurface', 'arc'],
  ['addDuplicatedObject', 'ac'],
  ['addSystemOfAxis', { o: 'A', a: 'B', b: 'C', hidden: true, tag: 'frame' }],
  ['addMidpoint', 'P', 'B', 'T'],
  ['addPointLocus', { a: 'T', b: 'P', x: 50, tag: 'locus' }],
  ['addLinkedPointLocus', 'locus', 2, 2],
  ['addObjectLocus', 'T', 'P', 10],
  ['addFunc', 'f', 'x^2/4'],
  ['addCurve', 'f', 100],
  ['addCurve', { calc: 'f', x: 50, color: 'red', opacity: 1e-50 }],
  ['addText', { text: 'x = #Val(k)', x: 1, y: 5, hAlign: 'center', vAlign: 'top', offsetX: 7 }],
  ['addLatex', '\\frac{1}{2}', 3, 5],
  ['addLinkedText', { text: 'here', a: 'A', tag: 'text' }],
  ['addLinkedLatex', 'x^2', 'B'],
  ['addAngleMark', 'A', 'B', 'C', 30, 'green', 'simple--', 2],
  ['addSegmentMark', 'ac', 'blue', 'x', 3],
  ['addXMeasure', { a: 'A', nameCalc: 'xa' }],
  ['addYMeasure', { a: 'A', nameCalc: 'ya' }],
  ['addZMeasure', { a: 'A', nameCalc: 'za' }],
  ['addLengthMeasure', 'A', 'B'],
  ['addAbsMeasure', 'I1', 'A', 'B', 't'],
  ['addCalc', 'k', '2*AB'],
  ['addCalcComp', 'z', '2+i'],
  ['addVariable', 'v', 5, 0, 10, 1, true],
  ['addFuncComp', 'g', 'z+1'],
  ['addDerivative', 'f', 'f1'],
  ['addTest', 'k', 'there'],
  ['addTestComp', 'z', 'there2'],
  [
    'addMatrix',
    'mat1',
    [
      [1, 2],
      ['k', 4],
    ],
  ],
  ['addCalcMat', 'mat2', 'mat1*2'],
  ['getValue', 'k'],
  ['getFuncImage', 'f', 6],
  ['getPointPosition', 'B'],
  ['getElement', 'ab'],
  ['setColor', 'ac', 'red'],
  ['setBackgroundColor', 'text', 'yellow'],
  ['setLineStyle', 'ac', '--'],
  ['setThickness', 'ac', 3],
  ['setLineStyle', 'ac', '.'],
  ['setFreePointPosition', 'A', 300, 300],
  ['setPointNameOffset', 'A', 5, 6],
  ['setPointStyle', 'A', '+'],
  ['setMarked', 'A'],
  ['setUnmarked', 'A'],
  ['fixPoint', 'A'],
  ['releasePoint', 'A'],
  ['setLinkPointPoint', 'C', 'D'],
  ['removePointLink', 'C'],
  ['removePointLink', 'Q'],
  ['giveFormulaTo', 'k', '3*AB'],
  ['setHidden', 'ac'],
  ['setVisible', 'ac'],
  ['reclassMin', 'ac'],
  ['reclassMax', 'ac'],
  ['reclassBefore', 'text', 'poly'],
  ['reclassAfter', 'A', 'B'],
  ['displayOnTop', 'A'],
  ['addEltListener', 'A', 'mousedown', nothing],
  ['removeEltListener', 'A', 'mousedown'],
  ['addSvgListener', 'mousemove', nothing],
  ['removeSvgListener', 'mousemove'],
  ['zoomFig', 0, 0, 1.1],
  ['translateFig', 10, 20],
  ['addTimerButton', nothing, 1, 30, 60],
  ['addZoomButtons', 1.1, 50, 40],
  ['addActionButton', 'Go', nothing],
  ['activateTraceMode', false],
  ['recalculate'],
  ['updateFigDisplay'],
  ['setAngleUnity', 'radian'],
  ['deleteElt', 'filled'],
  ['deleteAfter', 'text'],
]

/** What a call gives: numbers and texts as they are, objects by what the figure tells of them. */
const answer = (result: unknown): readonly string[] => {
  // No line for a promise: JSON would write it as {} whatever it resolves to.
  if (result === undefined || result instanceof Promise) return []
  // flat() lets one object and an array of objects pass the same check. An array holding even one
  // object gives no line, while a plain one such as [1, 2] is written as "gives [1,2]".
  const isObject = [result].flat().some(each => each instanceof CElementBase)
  return isObject ? [] : [`gives ${JSON.stringify(result)}`]
}

test('every operation makes what it is called, and leaves a figure that can be saved, opened, undone and redone', async () => {
  await open()
  const before = app.doc.getBase64Code()
  // Starts with the name of every operation; call() strikes out what it runs, and what is left at
  // the end must be among the exempted names.
  const unused = new Set(Object.keys(operations))
  const made: string[] = []
  const call = async (name: keyof typeof operations, ...given: readonly unknown[]) => {
    unused.delete(name)
    // Must be taken before the operation runs, since tellChanges compares it with the figure
    // afterwards.
    const told = tellFigure(app.doc)
    // Only the record gets names in place of objects; the operation below still receives the
    // objects themselves.
    const named = given.map(each => (each instanceof CElementBase ? each.getNom() : each))
    // slice drops the brackets of the array: addRotation with 'A' and 90 is recorded as
    // addRotation "A",90.
    const written = `${name} ${JSON.stringify(named).slice(1, -1)}`
    const result = app[name](...given)
    // The result is already held, but the figure is told and saved only once pending work is done.
    await app.ready()
    const lines = [
      ...tellChanges(told, tellFigure(app.doc, told), { exact: true }),
      ...answer(result),
    ]
    made.push([written, ...lines].join('\n  '))
    const objects = [result].flat().filter(each => each instanceof CElementBase)
    for (const object of objects) expect(object.existe, `${name} ${given}`).toBe(true)
    const code = app.doc.getBase64Code()
    // Saving, opening and saving again must give the same text. Checking this after each call, and
    // not once at the end, makes a failure name the operation that caused it.
    const again = app.lit(base64Decode(code)).getBase64Code()
    expect(again, `${name}: opened again`).toBe(code)
    // As call is async, awaiting it gives the operation's own result, or what that resolves to if
    // it is a promise.
    return result
  }
  // One after another, because later rows use what earlier ones made: addLinePar needs the line
  // tagged 'ab'.
  for (const [name, ...given] of program) await call(name, ...given)
  // From here on most calls need an object that an earlier one returned, which the fixed rows of
  // the table cannot hold.
  const calc = await call('addFunc', 'h', 'x')
  // Goes to the app directly and not through call(), so it leaves no entry of its own in the
  // record.
  expect(app.addCurve({ calc, x: 50, hidden: true }).masque).toBe(true)
  await call('getCalcName', calc)
  await call('getMatValue', await call('addMatrix', 'mat3', [[1, 2, 3]]))
  const turn = await call('addRotation', 'A', 90)
  await call('addPointIm', 'B', turn, 'R')
  await call('addLineIm', 'ab', turn)
  await call('addRayIm', 'ray', turn)
  await call('addCircleIm', 'circle', turn)
  const point = await call('getPointByName', 'R')
  await call('updateDependantDisplay', point)
  await call('deleteObj', point)
  // Exempt from the check below; sleep, getFigDim and getBase64Code are called in
  // steps.page.test.ts.
  const elsewhere = ['sleep', 'getFigDim', 'getBase64Code', 'setUnity']
  const uncalled = [...unused].filter(name => !elsewhere.includes(name))
  // Compares sentences, not a count, so that a failure says which operation still lacks a row.
  expect(uncalled.map(name => `${name} needs a call in program`)).toEqual([])
  const after = app.doc.getBase64Code()
  // On a busy machine the program pauses, and is more than one step.
  while (app.annulationPossible()) app.annule()
  expect(app.doc.getBase64Code()).toBe(before)
  // Redoing all steps must lead to the very code saved before the undoing, not just to a similar
  // figure.
  while (app.gestionnaire.refairePossible()) app.refait()
  expect(app.doc.getBase64Code()).toBe(after)
  expect(made.join('\n')).toMatchSnapshot()
})

test('objects do what scripts ask of them as of an operation, in a step that can be undone', async () => {
  await open()
  const [a, b] = [app.addFreePoint(1, 1, 'A'), app.addFreePoint(4, 1, 'B')]
  const segment = app.addSegment(a, b)
  await app.ready()
  a.setColor('red')
  segment.setLineStyle('--')
  await app.ready()
  expect([a.g.style.fill, segment.g.style.strokeDasharray]).toEqual(['rgb(255, 0, 0)', '10, 10'])
  // Channel numbers are refused with an error; the colour has to be a text such as 'red'.
  expect(() => a.setColor(255, 0, 0)).toThrow('not a string')
  const code = app.doc.getBase64Code()
  // One undo has to change the saved code, and one redo has to bring back exactly the same text.
  app.annule()
  expect(app.doc.getBase64Code()).not.toBe(code)
  app.refait()
  expect(app.doc.getBase64Code()).toBe(code)

  // What a program holds stays its point, whatever that is linked to.
  const c = app.addFreePoint(2, 3, 'C')
  // The colour is set through c but read from whatever object the name C now finds, both while
  // linked and after the link is removed.
  app.setLinkPointPoint(c, b)
  app.setColor(c, 'blue')
  expect(app.getPointByName('C').couleur).toEqual(RgbaColor.blue)
  app.removePointLink(c)
  app.setColor(c, 'green')
  expect(app.getPointByName('C').couleur).toEqual(RgbaColor.green)

  // Both orders are tried, so the second turn has to reverse the first. PRECEDING means that
  // other.g comes earlier in the document, and SVG paints later elements over earlier ones.
  for (const [object, other] of [
    [segment, a],
    [a, segment],
  ]) {
    await app.displayOnTop(object)
    expect(object.g.compareDocumentPosition(other.g)).toBe(Node.DOCUMENT_POSITION_PRECEDING)
  }
})

test('programs are told where the mouse is, and of a press that it was there', async () => {
  await open()
  const told: unknown[] = []
  const { left, top } = app.svg.getBoundingClientRect()
  for (const type of ['mousemove', 'click']) {
    // slice(1) drops the first argument and keeps what follows it: the place for mousemove,
    // nothing for click.
    app.addSvgListener(type, (...given: unknown[]) => told.push(given.slice(1)))
    // The offsets are added to the corner of the svg, so a place counted from that corner comes
    // out as 30, 40 wherever the figure lies in the page.
    app.svg.dispatchEvent(new MouseEvent(type, { clientX: left + 30, clientY: top + 40 }))
  }
  expect(told).toEqual([[30, 40], []])
})

test('a curve that cannot be shown is refused, and the reason told', async () => {
  await open()
  // The two functions stay in the list, so size + 2 at the end shows that neither refused curve
  // left an object behind.
  const size = app.listePr.longueur()
  // One value of this function adds up 100000 sines, so 500 values would take 50 million terms.
  app.addFunc('heavy', 'sum(sin(k*x),k,1,100000,1)')
  app.addFunc('high', 'x+100')
  expect(() => app.addCurve('heavy', 500)).toThrow('takes too long')
  expect(() => app.addCurve('high', 500)).toThrow('outside the figure')
  expect(app.listePr.longueur()).toBe(size + 2)
})

test('thousands of points made in a loop are one step', async () => {
  await open()
  const points: CElementGraphique[] = []
  // Spreads the points over x from 0 to 99 and y from 0 to 49.99, in absolute coordinates; the
  // last one, i = 4999, lies at 99, 49.99.
  for (let i = 0; i < 5000; i++)
    points.push(app.addFreePoint({ x: i % 100, y: i / 100, absCoord: true }))
  await app.ready()
  expect(points[4999].g?.isConnected).toBe(true)
  app.annule()
  app.refait()
  // toBe compares identity: redo must bring back the object the program holds, not an equal copy.
  expect(app.listePr.col.at(-1)).toBe(points[4999])
})
