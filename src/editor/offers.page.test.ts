/*
 * Checks in a real browser which tools and commands the editor offers, and what they do to a
 * figure given as an exercise. The first test loads many small figures one after another and notes
 * for each what had not been offered before, so its result depends on their order. The second
 * works through the offers left to a pupil, compares the figure before and after, and undoes
 * everything before the next. The third removes steps in the protocol and looks for given objects
 * that are gone. All of them share the variable app, which is replaced whenever a figure is
 * opened.
 */
import { afterEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import {
  CCalculComplexe,
  CFonc,
  CFoncComplexe,
  CFoncComplexeNVar,
  CFoncNVar,
} from '../calculation/objects/CCalcul'
import { CVariableBornee } from '../calculation/objects/CVariableBornee'
import { CMatrice } from '../calculation/objects/matrices'
import { CSuiteRec, CSuiteRecComplexe } from '../calculation/objects/sequences'
import { genereNoms } from '../editing/names'
import { tellChange, tellFigure } from '../editing/told'
import { construit } from '../editing/userConstructions'
import { getTitleAlone } from '../kernel/base/texts'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { getPointByName } from '../kernel/model/listNames'
import { create } from '../kernel/model/record'
import { implemente } from '../objects/constructions'
import { CMarqueAngleGeometrique } from '../objects/display/angleMarks'
import { CCercleOA } from '../objects/geometry/circles'
import { CMilieu } from '../objects/geometry/derivedPoints'
import { CVecteur } from '../objects/geometry/segments'
import { CMacro } from '../objects/macros/CMacro'
import { CMacroPause } from '../objects/macros/sequence'
import { CMacroApparition, CMacroDisparition } from '../objects/macros/showMacros'
import { CCommentaire } from '../objects/texts/CCommentaire'
import { frameFigures } from '../player/figures/frames'
import type { Recipe } from '../player/figures/Recipe'
import { kvxLoad } from '../player/kvxLoad'
import { barNames, type Command, type Tool } from '../tools/Tool'
import { tools } from '../tools/tools'
import { commandsOf } from './commands'
import type { KvxApp } from './KvxApp'
import { alone, figureForTools, free, linkedText, mark, nowhere, text, userOf } from './toolUses'

let app: KvxApp
/**
 * The helpers get a function instead of the app itself, because app has no value yet when this
 * runs and later changes with each call of open.
 */
const { settled, drag, click, take, choose, dialog, answer, useOf } = userOf(() => app)

/**
 * Replaces whatever the page held, so a single editor is on it at a time, and points app at the
 * new one. The container, 1200 by 640, fits into the viewport of 1200 by 700 that is set before
 * loading.
 */
async function open(fig: string): Promise<void> {
  const container = document.createElement('div')
  document.body.replaceChildren(container)
  await page.viewport(1200, 700)
  // Where the background moves the figure, a tool for that is not offered.
  const options = { language: 'en', translatable: false, fig }
  app = (await kvxLoad(container, { width: 1200, height: 640 }, options)) as KvxApp
}

afterEach(() => document.body.replaceChildren())

/** All that tools use, given to a pupil who is to find H. */
async function openExercise(): Promise<void> {
  // Works in two passes: a first editor gets the figure, the names and the solution button, then
  // its code is loaded into a second one. Afterwards app is the second editor, so objects looked
  // up before the reload belong to a list that is no longer shown and must be looked up again.
  await open(figureForTools())
  const { listePr: list } = app
  // What has no name yet would get one from whoever measures it.
  genereNoms(list)
  // This one is for the tool that gives names.
  getPointByName(list, 'K')?.donneNom('K0')
  // The cast takes it for granted that the figure has a point H. Without one, the button's list
  // would hold an empty entry, while a missing K is simply passed over.
  const listeAssociee = [getPointByName(list, 'H') as CElementGraphique]
  app.ajouteElement(create(CMacroApparition, list, { intitule: '#Solution#', listeAssociee }))
  await open(app.getBase64Code())
}

/**
 * A function, not a constant: the commands are made for the app of the moment, so the list has to
 * be built anew after another figure was opened in a new editor.
 */
const offers = () => [...tools, ...commandsOf(app)]
/**
 * Joined by semicolons since some titles hold commas themselves, such as "Translation by a vector
 * (a, b)".
 */
const titles = (some: readonly (Tool | Command)[]) =>
  some.map(({ name }) => getTitleAlone(name)).join('; ')

/**
 * Serves in two ways: divided by 3 it gives the places 1/3 and 2/3 on a segment, and as an index
 * it picks the second and third of three points.
 */
const two = [1, 2]
/**
 * The corners of a right triangle with its right angle at left and legs of 100, so polygons,
 * vectors and angles made from them are not degenerate.
 */
const [left, right, low] = [
  [100, 100],
  [200, 100],
  [100, 200],
] as const

/** What a figure can hold. */
const holdings: Record<string, (r: Recipe) => unknown> = {
  // The order of these entries is part of the expected result, since a tool is listed at the first
  // figure that offers it. This one comes first, so that what a beginning offers by itself isn't
  // put down to an object added to it. A new entry belongs after those whose tools it would
  // otherwise take over.
  nothing: () => {},
  'free points': r => [r.point(...left), r.point(...right), r.point(...low)],
  'a pinned point': r => r.point(...left, { fixed: true }),
  'a hidden point': r => r.point(...left, { masque: true }),
  'a segment': r => r.segment(r.point(...left), r.point(...right)),
  'a point on it': r => r.onLine(r.segment(r.point(...left), r.point(...right)), 0.5),
  'two points on it': r => {
    // Both points lie on the same segment but at different places, 1/3 and 2/3. The macro that
    // moves a linked point to the position of another is first offered here, not with a single
    // point.
    const segment = r.segment(r.point(...left), r.point(...right))
    for (const n of two) r.onLine(segment, n / 3)
  },
  'a vector': r => r.add(CVecteur, { point1: r.point(...left), point2: r.point(...right) }),
  'two vectors': r => {
    // Both vectors start at left and differ in their ends: (100, 0) for n = 1 and (0, 100) for n =
    // 2.
    const ends = [r.point(...left), r.point(...right), r.point(...low)]
    for (const n of two) r.add(CVecteur, { point1: ends[0], point2: ends[n] })
  },
  'a circle': r => r.add(CCercleOA, { o: r.point(...left), a: r.point(...right) }),
  'a polygon': r => r.polygon(r.point(...left), r.point(...right), r.point(...low)),
  'an angle mark': r => {
    // The vertex o is left, so the sides run to (200, 100) and (100, 200) and the angle measures
    // 90 degrees.
    const [o, a, b] = [r.point(...left), r.point(...right), r.point(...low)]
    r.add(CMarqueAngleGeometrique, { a, o, b, rayon: 30 })
  },
  'a pinned angle mark': r => {
    // The same mark as before but fixed, which is what brings up the tool for unpinning it.
    const [o, a, b] = [r.point(...left), r.point(...right), r.point(...low)]
    r.add(CMarqueAngleGeometrique, { a, o, b, rayon: 30, fixed: true })
  },
  'a variable': r => r.add(CVariableBornee, { nomCalcul: 'v' }),
  'a calculation': r => r.calculation('c', '2'),
  'two calculations': r => [r.calculation('c', '2'), r.calculation('d', '2')],
  'a function': r => r.add(CFonc, { nomCalcul: 'f', chaineCalcul: 'x' }),
  'a function of two variables': r =>
    r.add(CFoncNVar, { nomCalcul: 'f', chaineCalcul: 'x', nomsVariables: ['x', 'y'] }),
  'a function of three variables': r =>
    r.add(CFoncNVar, { nomCalcul: 'f', chaineCalcul: 'x', nomsVariables: ['x', 'y', 'z'] }),
  'a complex number': r => r.add(CCalculComplexe, { nomCalcul: 'z', chaineCalcul: 'i' }),
  'a complex function': r => r.add(CFoncComplexe, { nomCalcul: 'g', chaineCalcul: 'z' }),
  'a complex function of two variables': r =>
    r.add(CFoncComplexeNVar, { nomCalcul: 'g', chaineCalcul: 'x', nomsVariables: ['x', 'y'] }),
  'a complex function of three variables': r =>
    r.add(CFoncComplexeNVar, { nomCalcul: 'g', chaineCalcul: 'x', nomsVariables: ['x', 'y', 'z'] }),
  'a matrix': r => r.add(CMatrice, { nomCalcul: 'M', tabVal: [[r.value('3')]] }),
  'a matrix of two columns': r =>
    r.add(CMatrice, { nomCalcul: 'M', tabVal: [[r.value('3'), r.value('4')]] }),
  'a text': r => r.add(CCommentaire, { chaineCommentaire: 'text' }),
  'a pinned text': r => r.add(CCommentaire, { chaineCommentaire: 'text', fixed: true }),
  'a text of a point': r =>
    r.add(CCommentaire, { chaineCommentaire: 'text', pointLie: r.point(...left) }),
  'a button': r => r.add(CMacroPause, { intitule: 'Wait' }),
  'a button for a point': r =>
    r.add(CMacroDisparition, { intitule: 'Hide', listeAssociee: [r.point(...left)] }),
  'a button for two points': r => {
    // Two points, because removing objects from a macro is not yet offered for the button that has
    // a single one.
    const listeAssociee = [r.point(...left), r.point(...right)]
    r.add(CMacroDisparition, { intitule: 'Hide', listeAssociee })
  },
  'a construction': r => {
    // The construction is made from a midpoint and its two sources and then kept in the document's
    // table, without being applied. That is enough for the tools that apply, modify, save or
    // delete it.
    const [point1, point2] = [r.point(...left), r.point(...right)]
    const middle = r.add(CMilieu, { point1, point2 })
    const proto = construit(r.list, [point1, point2], [middle])
    r.doc.tablePrototypes.push(proto)
  },
  'an applied construction': r => {
    // The reverse of the entry before: the construction is applied to the points at once but never
    // put into the document's table. What this adds is therefore the tools that merge applied
    // constructions.
    const [point1, point2] = [r.point(...left), r.point(...right)]
    const middle = r.add(CMilieu, { point1, point2 })
    implemente(r.list, construit(r.list, [point1, point2], [middle]), [point1, point2], 16)
  },
  'a sequence': r => {
    // The function is added first, as the sequence refers to it. Tools that need just the function
    // were already listed at its own entry, so this one adds a line only in a frame, for the
    // graph.
    const fonctionAssociee = r.add(CFonc, { nomCalcul: 'f', chaineCalcul: 'x' })
    r.add(CSuiteRec, { nomCalcul: 'u', nombreTermes: r.value('5'), fonctionAssociee })
  },
  'a complex sequence': r => {
    // The complex counterpart, built in the same order and likewise adding a line only in a frame.
    const fonctionAssociee = r.add(CFoncComplexe, { nomCalcul: 'g', chaineCalcul: 'z' })
    r.add(CSuiteRecComplexe, { nomCalcul: 'w', nombreTermes: r.value('5'), fonctionAssociee })
  },
}

test('a tool is offered where the figure has something for it', async () => {
  const lines: string[] = []
  // Kept across all figures of this test and never emptied, which is what makes every line show
  // new offers only.
  const seen = new Set<string>()
  /** What is offered first in this figure. */
  const look = async (figure: Recipe) => {
    // Loads the figure into the editor that is already open, so app stays the same from one figure
    // to the next. The call also marks what it found as seen: a second look at the same figure
    // would give an empty list.
    await app.setFigByCode(figure.code())
    const now = offers().filter(each => app.isAvailable(each))
    const more = now.filter(({ name }) => !seen.has(name))
    for (const { name } of more) seen.add(name)
    return more
  }
  await open('')
  // The empty figure comes first, so the many tools that need nothing are taken out of all later
  // lines. They are printed by bar instead, one line for each bar that has some.
  const always = await look(frameFigures.empty())
  // A bar has to be named here for its tools to be printed, and the lines follow this order.
  for (const bar of ['top', 'side', ...barNames, 'AddCalcul']) {
    const here = titles(always.filter(({ at }) => at[0] === bar))
    if (here) lines.push(here)
  }
  // The keys are the words put before the name of what is held; the plain figure has none. The
  // values are functions because adding to a recipe changes it, so each combination needs a fresh
  // one.
  const beginnings = {
    '': frameFigures.empty,
    'with a unit length, ': frameFigures.withUnit,
    'in a frame, ': () => frameFigures.orthonormal('degree', {}),
  }
  // Goes through all holdings on the plain figure before the next beginning, so the later rounds
  // show what a unit length or a frame adds. A vector, for example, first brings the point M with
  // AM = k · u, and with a unit length only the dot product is new.
  for (const [where, begin] of Object.entries(beginnings))
    for (const [held, add] of Object.entries(holdings)) {
      const figure = begin()
      add(figure)
      const more = await look(figure)
      // Figures that offer nothing new leave no line, which keeps the result to those that matter.
      if (more.length > 0) lines.push(`${where}${held}: ${titles(more)}`)
    }
  // Has to come after the loops, when seen is complete. Undo and redo end up here because the
  // figures are loaded by code and nothing is done in them that could be undone.
  lines.push(`never: ${titles(offers().filter(({ name }) => !seen.has(name)))}`)
  await openExercise()
  // Here seen plays no part: this is everything that the exercise lacks at this moment, whether or
  // not an earlier figure offered it.
  const gone = offers().filter(each => !app.isAvailable(each))
  lines.push(`not where all of this is given in an exercise: ${titles(gone)}`)
  // The line breaks at both ends let the first and last lines of the expected text stand on their
  // own.
  expect(`\n${lines.join('\n')}\n`).toMatchInlineSnapshot(`
    "
    Move a name; Hide an object; Modify a drawn object; Name a point or a line; Delete an object; Run a macro; Move the whole figure; Protocol of the figure; Copy the style of an object; Apply the chosen style to an object; Show the last hint again; New figure; Open a figure; Save the figure; Options; Zoom in; Zoom out; Trace mode; Create points automatically; Recalculate the figure and erase the traces; Magnifying glass while dragging; Add marks to figures automatically; Export area; Show or hide more tools; Export the figure; Modify a numerical object
    Drag
    Center of a circle; Centroid; Midpoint; Free point; Point on an object; Intersection of two objects; Barycenter; Orthogonal projection of a point; Point given by its abscissa on a line; Link a free point to an object; Unlink a point from its object; Mark a point to leave a trace; Unmark a point that leaves a trace
    Line through two points; Angle bisector; Horizontal line; Perpendicular bisector; Parallel line; Perpendicular line; Vertical line
    Ray; Segment; Vector
    Minor arc; Major arc; Counterclockwise arc; Clockwise arc; Minor arc by center, start and angle; Major arc by center, start and angle; Counterclockwise arc by center, start and angle; Clockwise arc by center, start and angle; Circle by center and point; Compass; Minor arc with a protractor; Major arc with a protractor
    Square; Polyline; Rhombus; Parallelogram; Polygon; Regular polygon; Rectangle; Equilateral triangle
    Angle mark; Oriented angle mark; Oriented angle mark, counterclockwise; Oriented angle mark, clockwise; Segment mark
    Point locus generated by a linked point; Discrete point locus generated by a linked point; Object locus generated by a linked point; Curved segment
    Dilation; Rotation; Direct similarity; Line reflection; Point reflection; Translation; Point at an angle read off a protractor
    Non-oriented angle measure; Oriented angle measure; Abscissa of a point on a line
    Text; Text linked to a point; Displayed value; Displayed value linked to a point; Picture; Picture linked to a point; LaTeX display; LaTeX display linked to a point
    Real function; Calculation; Variable; Approximate solution of an equation; Complex calculation; Complex function; Frame; Slider
    Half-plane; Surface; Ring between two borders; Surface between two point loci; Surface bounded by an arc and its chord; Surface between a point locus and two points; Surface between a point locus and a line
    Move toward the beginning of the list; Move toward the end of the list; Clone an object; Duplicate an object in front; Choose the unit length; Protractor; Circular protractor; Drafting triangle; Unpin all objects; Make texts larger; Make texts smaller
    Macro showing objects; Macro hiding objects; Macro making objects blink; Macro updating the figure; Macro turning traces on; Macro turning traces off; Pause macro; Macro playing a sound
    Load a construction from a file; Create a construction
    Existence test; Real function of two variables; Real function of three variables or more; Complex function of two variables; Complex function of three variables or more; Matrix calculation; Random matrix; Matrix given by a formula; Matrix from pasted text; Matrix of prime factors; Matrix
    free points: Pin a point
    a pinned point: Unpin a point
    a hidden point: Show a hidden object
    a point on it: Animate a linked point; Macro animating a linked point; Macro animating a linked point, with traces; Automatic trace macro with a linked point
    two points on it: Macro moving a linked point
    a vector: Point M such that vector AM = k · vector u
    two vectors: Point M such that vector AM = vector u + vector v
    a circle: Point inside a circle or a polygon
    an angle mark: Pin an angle mark
    a pinned angle mark: Unpin an angle mark
    a variable: Macro animating a variable; Macro animating a variable, with traces; Automatic trace macro with a variable; Macro giving a value to a variable; Macro increasing a variable; Macro decreasing a variable; Macro modifying a variable; Loop macro with animation; Loop macro with animation and traces; Indexed sum; Indexed product; Point locus generated by a variable; Discrete point locus generated by a variable; Object locus generated by a variable; Rename a calculation
    a calculation: Formula field
    two calculations: Equivalence test of two calculations; Factorization test; Operation type test
    a function: Maximum of a function; Minimum of a function; Derivative; Real recursive sequence; Approximate value of an integral; Variable dependence test
    a function of two variables: Real recursive sequence of order 2; Partial derivative
    a function of three variables: Real recursive sequence of order 3
    a complex number: Real part; Imaginary part; Modulus; Argument
    a complex function: Complex recursive sequence
    a complex function of two variables: Complex recursive sequence of order 2
    a complex function of three variables: Complex recursive sequence of order 3
    a matrix: Determinant
    a text: Link a display to a point; Pin a display
    a pinned text: Unpin a display
    a text of a point: Unlink a display from its point
    a button: Macro running several macros
    a button for a point: Add objects to a macro; Macro showing the objects of another macro; Macro hiding the objects of another macro
    a button for two points: Remove objects from a macro
    a construction: Macro applying a construction recursively; Macro applying a construction iteratively; Apply a construction of the figure; Modify a construction; Save a construction to a file; Delete a construction
    an applied construction: Merge all applied constructions; Merge chosen constructions
    with a unit length, nothing: Segment of given length; Circle by center and radius; Image under an inversion; Distance between two points; Length displayed along the segment; Ruler
    with a unit length, a vector: Dot product of two vectors
    with a unit length, a polygon: Perimeter of a polygon or length of a polyline; Area of a polygon
    in a frame, nothing: Free point with integer coordinates; Point given by its complex coordinate; Point given by its coordinates; Line through a point with a given slope; Line given by its equation; Translation by a vector (a, b); x-coordinate of the origin of the frame; y-coordinate of the origin of the frame; Unit on the x-axis of the frame; Unit on the y-axis of the frame; Smallest visible x-coordinate in the frame; Largest visible x-coordinate in the frame; Smallest visible y-coordinate in the frame; Largest visible y-coordinate in the frame; Regression line; Matrix of the coordinates of points; x-coordinate of a point in a frame; y-coordinate of a point in a frame; Complex coordinate of a point; Slope of a line; Equation of a line or a circle; Equation of a line or a circle, linked to a point; Coordinates of a point; Coordinates of a point, linked to a point; Tick marks on the axes of a frame; Grid of a frame; Curve through points with given tangents; Polynomial curve through points
    in a frame, a function: Graph over an interval with marked ends; Graph of a function; Tangent to a curve
    in a frame, a matrix of two columns: Scatter plot
    in a frame, a sequence: Graph of a real recursive sequence
    in a frame, a complex sequence: Graph of a complex recursive sequence
    never: Undo; Redo
    not where all of this is given in an exercise: Add objects to a macro; Macro showing the objects of another macro; Macro hiding the objects of another macro; Macro animating a variable; Macro animating a variable, with traces; Automatic trace macro with a variable; Macro giving a value to a variable; Macro increasing a variable; Macro decreasing a variable; Macro modifying a variable; Macro updating the figure; Macro turning traces on; Macro turning traces off; Loop macro with animation; Loop macro with animation and traces; Remove objects from a macro; Show a hidden object; Maximum of a function; Minimum of a function; Derivative; Real recursive sequence; Complex recursive sequence; Real recursive sequence of order 2; Real recursive sequence of order 3; Complex recursive sequence of order 2; Complex recursive sequence of order 3; Real part; Imaginary part; Modulus; Argument; Partial derivative; Approximate value of an integral; Equivalence test of two calculations; Factorization test; Operation type test; Variable dependence test; Indexed sum; Indexed product; Determinant; Scatter plot; Graph of a real recursive sequence; Graph of a complex recursive sequence; Point locus generated by a variable; Discrete point locus generated by a variable; Object locus generated by a variable; Protocol of the figure; Move toward the beginning of the list; Move toward the end of the list; Link a display to a point; Unlink a display from its point; Pin a point; Unpin a point; Pin a display; Unpin a display; Pin an angle mark; Unpin an angle mark; Load a construction from a file; Merge all applied constructions; Merge chosen constructions; Apply a construction of the figure; Modify a construction; Save a construction to a file; Delete a construction; Create a construction; Formula field; Choose the unit length; Graph over an interval with marked ends; Graph of a function; Tangent to a curve; New figure; Open a figure; Undo; Redo; Options; Trace mode; Create points automatically; Recalculate the figure and erase the traces; Add marks to figures automatically; Export area; Show or hide more tools; Export the figure; Make texts larger; Make texts smaller; Rename a calculation
    "
  `)
})

/** Tools of these groups only build on what is there, all in the same way. */
const building = new Set<string>([
  ...['Droites', 'Cercles', 'Polys', 'Surfaces', 'Lieux', 'Mes', 'Disp', 'AddCalcul'],
])

// Each offer starts from the same figure because the one before it was undone. What counts as a
// change is a given object with other properties, a given object that is gone, or a new macro;
// other new objects are not reported.
test('tools leave what an exercise gives as it is, but for places', async () => {
  await openExercise()
  const lines: string[] = []
  /** Texts and marks that only their owner can drag. */
  const dragOthers = async () => {
    // Tries to move each of them by 20 to the right and 10 up. The expected line for dragging
    // names only A, so none of the three gives way.
    for (const [x, y] of [text, linkedText, mark]) await drag([x, y], [x + 20, y - 10])
  }
  for (const offer of offers()) {
    // Offers that only build are told by their bar or by having a make property. They are skipped
    // along with those whose names begin with Save or Zoom, and with what the pupil can't use.
    const isBuilding = building.has(offer.at[0]) || 'make' in offer
    if (isBuilding || /^(Save|Zoom)/.test(offer.name) || !app.isAvailable(offer)) continue
    // Taken anew for each offer and before it does anything, as the comparison below rests on it.
    const before = tellFigure(app.doc)
    // Commands do their work when pressed, whereas tools have to be chosen first and then given
    // their steps.
    if ('act' in offer) app.press(offer.name)
    else {
      await choose(offer.name)
      // The tool named Capt, shown as "Drag", gets one more step than its usual ones: the attempt
      // on things that aren't the pupil's.
      const steps = [...useOf(offer), ...(offer.name === 'Capt' ? [dragOthers] : [])]
      try {
        // Something new can also begin at a point that is there.
        for (const step of steps) await take(step === nowhere ? free : step)
      } catch {
        // There is no answer to a question that a pupil is not asked.
      }
    }
    // Waits first, since a dialog may open only after the last step. Answering one can bring up
    // another, hence the loop. Going back to Capt then leaves the tool, so that the comparison
    // doesn't meet it halfway.
    await settled()
    while (dialog()) await answer('last')
    await choose('Capt')
    // Objects are matched by identity, not by name, so one that was renamed is still compared with
    // its own earlier state.
    const { objects } = tellFigure(app.doc, before)
    const changes = [...before.objects].flatMap(([object, old]) => {
      const now = objects.get(object)
      return now ? tellChange(old, now) : `no more ${old.words}`
    })
    // What was given can't be hidden by a button either.
    for (const [object, { words }] of objects)
      if (object instanceof CMacro && !before.objects.has(object)) changes.push(words.trim())
    // At most three changes are printed for an offer. Moving the whole figure shifts more than
    // that, but O, A and B are enough to show it.
    if (changes.length > 0) lines.push(`${titles([offer])}: ${changes.slice(0, 3).join(', ')}`)
    // Undoes until nothing is left, as one offer may have recorded several steps. Without this the
    // next offer would meet a changed figure; it is also why every new macro in the expected lines
    // is called mac3.
    while (app.gestionnaire.annulationPossible()) app.annule()
  }
  // Only dragging and moving the whole figure alter given objects, and both change nothing but
  // coordinates. The remaining lines are macros that the pupil has added.
  expect(`\n${lines.join('\n')}\n`).toMatchInlineSnapshot(`
    "
    Drag: A { x 420 → 200, y 60 → 150 }
    Macro animating a linked point: mac3: macro animating Y
    Macro animating a linked point, with traces: mac3: macro animating Y, with traces; Objects: Y
    Automatic trace macro with a linked point: mac3: automatic trace macro with linked point Y; Objects: Y
    Macro moving a linked point: mac3: macro sending linked point Y to the position of Z
    Pause macro: mac3: pause macro lasting 2 s
    Macro running several macros: mac3: macro running the macros mac1
    Macro playing a sound: mac3: macro playing the sound
    Macro applying a construction recursively: mac3: recursive construction macro of Middles; Source objects: A, C
    Macro applying a construction iteratively: mac3: iterative construction macro of Middles; Source objects: A, C
    Move the whole figure: O { x 300 → 320 }, A { x 420 → 440 }, B { x 560 → 580 }
    "
  `)
})

test('the protocol of a pupil lets go of nothing that was given', async () => {
  await openExercise()
  // Copied before anything is done, because the list itself goes on changing: the point made next
  // must not count as given.
  const given = [...app.listePr.col]
  await choose('PtLib')
  await click([1000, 300])
  await choose('Protocole')
  await click(alone)
  // Presses the first Remove button of the protocol, if there is one at this step. Having none is
  // as good an outcome as one that takes away nothing given.
  app.root.querySelector<HTMLElement>('.protocol [aria-label="Remove"]')?.click()
  await settled()
  // Comparing with an empty list, rather than counting, makes a failure show which given objects
  // were lost.
  expect(given.filter(object => !app.listePr.contains(object))).toEqual([])
})
