/*
 * Builds a figure with something for the editor's tools to work on, and a scripted user who works
 * them through pointer events and dialogs. The two halves meet in the places declared first:
 * `figureForTools` puts objects there, and the steps click on the same coordinates, so an object
 * and its place must be moved together. `userOf` takes a function that returns the editor and
 * calls it at each use, so the user can be set up before an editor is open. `useOf` turns a tool
 * into steps, from the table or from what the tool says it picks, and `take` carries out one step
 * at a time.
 */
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
import { construit } from '../editing/userConstructions'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { implemente } from '../objects/constructions'
import { CMarqueAngleGeometrique } from '../objects/display/angleMarks'
import { CLieuDePoints } from '../objects/display/loci'
import { CArcDeCercle } from '../objects/geometry/arcs'
import { CCercleOA, CCercleOR } from '../objects/geometry/circles'
import { CMilieu } from '../objects/geometry/derivedPoints'
import { CPointLieCercle } from '../objects/geometry/linkedPoints'
import { CSegment, CVecteur } from '../objects/geometry/segments'
import { CMacroApparition } from '../objects/macros/showMacros'
import { CCommentaire } from '../objects/texts/CCommentaire'
import { frameFigures } from '../player/figures/frames'
import type { Recipe } from '../player/figures/Recipe'
import { aCircle, aFullLine, aPoint, type Kind } from '../tools/kinds'
import type { sequence } from '../tools/sequence'
import type { Tool } from '../tools/Tool'
import type { KvxApp } from './KvxApp'

/**
 * Counted in pixels from the top left corner of the figure's SVG element, which `pointer` adds to
 * get window coordinates.
 */
export type Place = readonly [x: number, y: number]

/** Where things are on the figure for tools. */
export const [a, b, c, alone, hidden]: readonly Place[] = [
  [420, 60],
  [560, 80],
  [500, 180],
  [100, 100],
  [100, 350],
]
/**
 * `figureForTools` puts no object here, so tools that make something new are given this place.
 */
export const nowhere: Place = [200, 150]
/**
 * These are worked out from the objects below. The segment from (420, 60) to (560, 80) has its
 * middle at (490, 70), and the circle around (650, 180) with radius 50 has its top at (650, 130).
 * The secant falls 2 for each 1 to the right, so from (620, 100) it passes (690, 240).
 */
export const [onSegment, onCircle, onSecant, onAxis, onVector, onOther]: readonly Place[] = [
  [490, 70],
  [650, 130],
  [690, 240],
  [600, 250],
  [110, 510],
  [110, 550],
]

/** The centre of the circle, which is hidden as H is. */
export const centre: Place = [650, 180]

/** To be pinned and linked, or freed. */
export const [free, pinned, traced, linked, text]: readonly Place[] = [
  [840, 60],
  [900, 60],
  [840, 100],
  [900, 130],
  [810, 400],
]
/**
 * A linked text is grabbed 10 to the right of its point at (900, 460). The marks are met at about
 * their radius: (841, 221) is 21 right of and 21 below the corner (820, 200), so 29.7 away for a
 * `rayon` of 30, and (879, 211) is 23.7 away from (900, 200) for one of 24.
 */
export const [pinnedText, linkedText, mark, pinnedMark]: readonly Place[] = [
  [810, 430],
  [910, 460],
  [841, 221],
  [879, 211],
]

/** For buttons: a second point on the line, and what follows from a variable. */
const [linkedToo, variableText]: readonly Place[] = [
  [920, 130],
  [640, 380],
]
/**
 * The middle of the polygon's side from (200, 440) to (260, 440).
 */
export const onPolygon: Place = [230, 440]

/** What surfaces and loci are made of. */
const [onLocus, onOtherLocus, onArc, driver, traced2, turned]: readonly Place[] = [
  [300, 525],
  [360, 525],
  [501, 459],
  [330, 480],
  [315, 510],
  [600, 480],
]

/** One number of each kind that others are made of. */
function addNumbers(figure: Recipe): void {
  figure.calculation('k', '2+1')
  figure.calculation('l', '3')
  figure.add(CCalculComplexe, { nomCalcul: 'z0', chaineCalcul: '1+i' })
  figure.add(CFonc, { nomCalcul: 'f1', chaineCalcul: 'x^2' })
  figure.add(CFoncComplexe, { nomCalcul: 'g1', chaineCalcul: 'x/2' })
  // Gives `f2` and `g2` with two variables, then `f3` and `g3` with three; the formula is the same
  // and leaves `z` unused.
  for (const nomsVariables of [
    ['x', 'y'],
    ['x', 'y', 'z'],
  ]) {
    const definition = { nomsVariables, chaineCalcul: 'x+y' }
    figure.add(CFoncNVar, { nomCalcul: `f${nomsVariables.length}`, ...definition })
    figure.add(CFoncComplexeNVar, { nomCalcul: `g${nomsVariables.length}`, ...definition })
  }
  // The rows are 3, 4 and 4, 3. The copy is needed because `reverse` works in place: without it
  // both rows would be one and the same array.
  const row = [figure.value('3'), figure.value('4')]
  figure.add(CMatrice, { nomCalcul: 'M', tabVal: [row, [...row].reverse()] })
}

/**
 * A frame with a named triangle's corners, a segment, a circle that another one crosses, two vectors
 * and a hidden point; at the right edge what can be pinned, linked and pressed. A button shows three
 * points, and a construction gives two points between others.
 */
export function figureForTools(): string {
  const figure = frameFigures.orthonormal('degree', {})
  addNumbers(figure)
  // Only the point named H is hidden from the start; the circle's centre is hidden after it has
  // been made.
  const point = ([x, y]: Place, nom = '') => figure.point(x, y, { nom, masque: nom === 'H' })
  const [point1, point2] = [point(a, 'A'), point(b, 'B')]
  point(c)
  point(alone)
  const h = point(hidden, 'H')
  figure.add(CSegment, { point1, point2 })
  // The second point lies 50 to the right of the centre and so sets the radius on which `onCircle`
  // relies.
  const [o, end] = [point(centre), point([700, 180])]
  o.masque = true
  figure.add(CCercleOA, { o, a: end })
  // Runs through the circle, so that `Int` finds an intersection between `onSecant` and
  // `onCircle`.
  figure.add(CSegment, { point1: point([620, 100]), point2: point([700, 260]) })
  for (const y of [500, 540])
    figure.add(CVecteur, { point1: point([60, y]), point2: point([160, y + 20]) })
  // The angle at `p` is a right one, with `q` to the right and `r` below. The free mark there is
  // added before the pinned one, and the dragging test expects changes of it under the name `ma1`.
  const [p, q, r] = [point([820, 200]), point([900, 200]), point([820, 260])]
  figure.add(CMarqueAngleGeometrique, { a: q, o: p, b: r, rayon: 30 })
  figure.add(CMarqueAngleGeometrique, { a: p, o: q, b: r, rayon: 24, fixed: true })
  point(free)
  point(pinned).fixed = true
  point(traced).marquePourTrace = true
  const line = figure.segment(point([860, 130]), point([940, 130]))
  // The line runs from x = 860 to 940, so 0.5 puts a point at 900 and 0.75 one at 920, which are
  // `linked` and `linkedToo`.
  figure.onLine(line, 0.5)
  figure.onLine(line, 0.75)
  // The order of the three texts matters: the dragging test expects the free one to be told as
  // `txt1` and the linked one as `txt3`, with the pinned one between them.
  const says = { chaineCommentaire: 'text', alignementVertical: 1 }
  figure.add(CCommentaire, { ...says, xNom: text[0], yNom: text[1] })
  figure.add(CCommentaire, { ...says, xNom: pinnedText[0], yNom: pinnedText[1], fixed: true })
  figure.add(CCommentaire, { ...says, pointLie: point([900, 460]) })
  // Its radius is a value of the figure and not a number of pixels, so the steps of
  // `ModifObjGraph` look the circle up and ask for its `rayon`.
  figure.add(CCercleOR, { o: point([860, 520]), r: figure.value('1') })
  const listeAssociee = [p, q, h]
  figure.add(CMacroApparition, { intitule: 'Show', xNom: 640, yNom: 420, listeAssociee })
  // The second middle is built on the first, so the construction made from `p` and `q` has a
  // result that depends on another result.
  const middle = figure.add(CMilieu, { point1: p, point2: q })
  const middles = [middle, figure.add(CMilieu, { point1: p, point2: middle })]
  const proto = construit(figure.list, [p, q], middles)
  proto.nom = 'Middles'
  // Tools that insert, change or delete a construction need one in the document's table. It is
  // also applied once, to `p` and `r`, so that the figure holds objects made by it.
  figure.doc.tablePrototypes.push(proto)
  implemente(figure.list, proto, [p, r], 16)
  // The driving point starts at (330, 480), on a hidden circle of radius 30 around (300, 480).
  const [m, n] = [point([300, 480]), point([330, 480])]
  const cercleLie = figure.add(CCercleOA, { o: m, a: n, masque: true })
  const pointLieGenerateur = figure.add(CPointLieCercle, { cercleLie, abscisse: 0 })
  // Each locus is traced by the middle between the driving point and a fixed one, so it is a
  // circle of half the size. For x = 300 it has the centre (300, 510) and radius 15, hence
  // `onLocus` at (300, 525); for 420 the centre moves to x = 360. The first traced middle starts
  // at (315, 510), which is `traced2`.
  for (const x of [300, 420]) {
    const ends = { point1: pointLieGenerateur, point2: point([x, 540]) }
    const pointATracer = figure.add(CMilieu, ends)
    figure.add(CLieuDePoints, { pointATracer, pointLieGenerateur, nombreDePoints: 50 })
  }
  // The arc has radius 30 around (480, 480) and goes from the right to the top; `onArc` lies 21
  // right of and 21 above the centre, about 29.7 away.
  const arc = { o: point([480, 480]), a: point([510, 480]), pointFinArc: point([480, 430]) }
  figure.add(CArcDeCercle, arc)
  // The value 1 matters for the turned point below: it makes the angle 90*v a quarter turn.
  figure.add(CVariableBornee, { nomCalcul: 'v', valeur: 1, valeurMini: -3 })
  const [xNom, yNom] = variableText
  figure.add(CCommentaire, { chaineCommentaire: '#Val(v)', xNom, yNom, alignementVertical: 1 })
  // The second point is the centre. The first lies 40 below it, and a quarter turn brings it to 40
  // right of it, at (600, 480), which is `turned`.
  figure.turned(point([560, 520]), point([560, 480]), '90*v')
  figure.polygon(point([200, 440]), point([260, 440]), point([230, 410]))
  // Shared by the real and the complex function that the two sequences use. Both are functions of
  // `n` alone, and each sequence gets the same number of terms.
  const half = { chaineCalcul: '1+n/2', nomsVariables: 'n' }
  const [nombreTermes, fonctionAssociee] = [
    figure.value('5'),
    figure.add(CFonc, { ...half, nomCalcul: 'f' }),
  ]
  figure.add(CSuiteRec, { nomCalcul: 'u', nombreTermes, fonctionAssociee })
  const complexe = figure.add(CFoncComplexe, { ...half, nomCalcul: 'g' })
  figure.add(CSuiteRecComplexe, { nomCalcul: 'w', nombreTermes, fonctionAssociee: complexe })
  return figure.code()
}

/**
 * A place is clicked; a function does whatever else is needed, such as answering a dialog, and is
 * awaited.
 */
export type Step = Place | (() => Promise<void>)

/** What a user does in an editor, and with each tool on that figure. */
export function userOf(editor: () => KvxApp) {
  // The timer fires only after promise callbacks that are already waiting have run, so what an
  // event has set off gets going before the editor is asked whether it is ready.
  const settled = async () => {
    await new Promise(resolve => setTimeout(resolve))
    await editor().ready()
  }

  // The position of the SVG is read for each event, as the page around it can shift. No button is
  // named, so the event has the default 0, the main one.
  async function pointer(type: string, [x, y]: Place, pointerType = 'mouse'): Promise<void> {
    const { left, top } = editor().svg.getBoundingClientRect()
    const at = { clientX: left + x, clientY: top + y, isPrimary: true, bubbles: true, pointerType }
    editor().svg.dispatchEvent(new PointerEvent(`pointer${type}`, at))
    await settled()
  }

  async function drag(from: Place, to: Place, pointerType?: string): Promise<void> {
    await pointer('down', from, pointerType)
    await pointer('move', to, pointerType)
    await pointer('up', to, pointerType)
  }

  // A click is a drag that goes nowhere, so it sends a move between down and up as well.
  const click = (place: Place) => drag(place, place)
  const take = (step: Step) => (typeof step === 'function' ? step() : click(step))

  const choose = async (tool: string) => {
    editor().selectTool(tool)
    await settled()
  }

  // Looked up at each call, since dialogs come and go; null while none is open.
  const dialog = () => editor().dialogs.querySelector('dialog')

  // Texts go to the dialog's `input` elements in document order, so an empty string empties its
  // field, while fields after the last text keep what they have. More texts than inputs would
  // fail. The first button confirms, and the last one is what the tests use to leave a dialog.
  async function answer(button: 'first' | 'last', ...typed: string[]): Promise<void> {
    const fields = dialog()?.querySelectorAll('input') ?? []
    typed.forEach((text, i) => {
      fields[i].value = text
      fields[i].dispatchEvent(new Event('input', { bubbles: true }))
    })
    dialog()?.querySelector<HTMLElement>(`.buttons button:${button}-child`)?.click()
    await settled()
  }

  const ok =
    (...typed: string[]) =>
    () =>
      answer('first', ...typed)
  // Does nothing if there is no such button; otherwise it ends tools that take any number of
  // objects.
  const stop = async () => {
    editor().root.querySelector<HTMLElement>('.kvxStop')?.click()
    await settled()
  }

  const press = (selector: string) => async () => {
    dialog()?.querySelector<HTMLElement>(selector)?.click()
    await settled()
  }
  /** A button is put somewhere, and gets its label. */
  const labelled = [nowhere, ok('Go')] as const
  // Needs an open dialog with a text area. The whole text is replaced and then confirmed.
  const write = (text: string) => async () => {
    const area = dialog()?.querySelector('textarea') as HTMLTextAreaElement
    area.value = text
    await ok()()
  }

  /** A picture of some size, dropped on the dialog or the figure. */
  async function dropPicture(target: Element, width = 40, height = 20): Promise<void> {
    // The left half is filled with the canvas's default black and the right half stays
    // transparent: 20 of 40 pixels in width by default.
    const canvas = new OffscreenCanvas(width, height)
    canvas.getContext('2d')?.fillRect(0, 0, width / 2, height)
    const dataTransfer = new DataTransfer()
    dataTransfer.items.add(new File([await canvas.convertToBlob()], 'half.PNG'))
    target.dispatchEvent(new DragEvent('drop', { dataTransfer, bubbles: true }))
  }

  // Reading a picture can take several turns, so this waits until the dialog is gone, however long
  // that takes, and then once more for the figure.
  const choosePicture = async () => {
    await dropPicture(dialog()?.querySelector('.file') as Element)
    await ok()()
    while (dialog()) await settled()
    await settled()
  }

  /** What a user does with tools that tell a story of their own, or ask for something. */
  const uses: Record<string, readonly Step[]> = {
    Capt: [() => drag(a, nowhere)],
    CaptNom: [() => drag([a[0] + 4, a[1] + 12], [a[0] + 20, a[1] - 20])],
    Nommer: [c, ok('K')],
    Gomme: [c],
    Rideau: [hidden],
    Protocole: [
      async () => {
        // The label is the English one, so the editor must have been opened in that language.
        editor().root.querySelector<HTMLElement>('.protocol [aria-label="Remove"]')?.click()
        await settled()
      },
    ],
    Sup: [alone],
    PtLib: [nowhere],
    PtLie: [onCircle],
    DtPar: [c, onSegment],
    DtPer: [onSegment, nowhere],
    DtParCoef: [c, ok('2')],
    DtParEq: [ok('y=2*x+1')],
    CerOR: [nowhere, ok('2')],
    Int: [onSecant, onCircle],
    Proj: [onSegment, c],
    PtParCoord: [ok('1', '2')],
    PtParAff: [ok('1+i')],
    PtParAbs: [a, c, ok('2')],
    PtParMultVec: [ok('2'), onVector, a],
    PtParSommeVec: [onVector, onOther, a],
    PtBaseEnt: [nowhere],
    PtInterieur: [onCircle, [650, 190]],
    Barycentre: [a, ok('1'), c, ok('-2'), stop],
    Trans: [a, b, a],
    SymAxiale: [onAxis, c],
    SymCentrale: [b, a],
    Rot: [c, ok('90'), b],
    Hom: [c, ok('0.5'), b],
    Sim: [c, ok('90', '0.5'), b],
    TransParCoord: [ok('1', '-1'), b],
    ImageInv: [c, ok('1'), b],
    Polygone: [a, nowhere, c, a],
    Parallelog: [a, nowhere, c],
    PolygoneReg: [ok('5'), nowhere, [260, 200]],
    ...Object.fromEntries(
      ['Carre', 'Rectangle', 'Losange', 'TriangleEq'].map(name => [name, [nowhere, [260, 200]]]),
    ),
    ...Object.fromEntries(
      ['Petit', 'Grand', 'Direct', 'Indirect'].map(kind => [`Arc${kind}ParAng`, [a, c, ok('60')]]),
    ),
    LigneBrisee: [a, nowhere, c, a, stop],
    Calcul: [ok('n', '2*k')],
    Variable: [ok('n', '0', '10', '1', '3')],
    Fonc: [ok('n', 'x', 'x^2')],
    SolutionEq: [ok('n', 'x', 'x^2=2', '0', '2', '0.01')],
    Max: [ok('n', '0', '3', '0.01')],
    Min: [ok('n', '0', '3', '0.01')],
    SuiteRec: [ok('n', '1', '10')],
    CalculComp: [ok('n', '1+i')],
    FoncComp: [ok('n', 'z', 'z+i')],
    SuiteRecComplexe: [ok('n', '1', '10')],
    Integ: [ok('n', '0', '1', '10')],
    SomInd: [ok('n', '0', '3')],
    ProdInd: [ok('n', '1', '3')],
    SuiteRec2: [ok('n', '1', '10')],
    SuiteRec3: [ok('n', '1', '2', '10')],
    SuiteRecComplexe2: [ok('n', '1', '10')],
    SuiteRecComplexe3: [ok('n', '1', '2', '10')],
    ...Object.fromEntries(
      ['Fonc2Var', 'Fonc3Var', 'FoncComp2Var', 'FoncComp3Var'].map(name => [
        name,
        [
          async () => {
            // The first input is the name and the last the formula. The names of the variables
            // between them keep their presets, so the same step serves for two variables and for
            // three.
            const fields = dialog()?.querySelectorAll('input') ?? []
            fields[0].value = 'n'
            fields[fields.length - 1].value = 'x*y'
            await ok()()
          },
        ],
      ]),
    ),
    CalculMat: [ok('n', 'M*M')],
    MatriceParTxt: [write('1,5\t2\n3\t−4\n')],
    MatriceCoord: [ok('n'), a, c, stop],
    DtReg: [a, c, b, stop],
    NuagePt: [ok()],
    ModifObjGraph: [
      () => {
        // Worked out when the step runs, not when the table is built, because the circle exists
        // only once an editor is open. The place is the lowest point of the circle.
        const circle = editor().listePr.col.find(object => object instanceof CCercleOR) as CCercleOR
        return click([860, 520 + circle.rayon])
      },
      ok('2'),
    ],
    Surface: [onCircle],
    SurfaceArc: [onArc],
    SurfaceLieuDroite: [onLocus, onAxis],
    Surface2Lieux: [onLocus, onOtherLocus],
    SurfaceLieu2Pts: [onLocus, a, b],
    DemiPlan: [onAxis, a],
    LieuParPtLie: [driver, driver, ok('20')],
    LieuDiscretParPtLie: [traced2, driver, ok('20')],
    LieuObjetParPtLie: [traced2, driver, ok('20')],
    LieuParVariable: [turned, ok('20')],
    LieuDiscretParVariable: [turned, ok('20')],
    LieuObjetParVariable: [turned, ok('20')],
    Repere: [a, b, c, ok()],
    Curseur: [nowhere, ok('s', '0', '10')],
    Rapporteur: [a, c, nowhere],
    ...Object.fromEntries(
      ['RapporteurVirt', 'RapporteurCircVirt', 'EquerreVirt', 'RegleVirt'].map(name => [
        name,
        [nowhere],
      ]),
    ),
    SegmentParLong: [nowhere, ok('2')],
    GraduationAxes: [ok('', '1', '20', '2', '10')],
    Quadrillage: [ok('-5', '6', '1', '-4', '3', '0.5')],
    Tangente: [ok('1')],
    Couronne: [onCircle, onPolygon],
    SegCur: [a, nowhere],
    CourbeFonc: [ok()],
    CourbeFoncCr: [ok('0', '2')],
    CourbeAvecTan: [ok(), a, b, c, ok('1', '2', '3')],
    CourbePoly: [ok(), a, b, c],
    ArcParRapporteur: [a, c, nowhere],
    ArcGrandParRapporteur: [a, c, nowhere],
    MesLong: [a, c],
    MesLongOr: [a, c],
    MesAngNor: [a, b, c],
    MesAngOr: [a, b, c, ok()],
    MesAbs: [[300, 480], [480, 480], [510, 480], ok()],
    MesProSca: [onVector, onOther, ok()],
    MesLongLigne: [onPolygon, ok()],
    MesAire: [onPolygon, ok()],
    Punaiser: [free],
    Depunaiser: [pinned],
    PunaiserAff: [text],
    DepunaiserAff: [pinnedText],
    PunaiserMarqueAng: [mark],
    DepunaiserMarqueAng: [pinnedMark],
    MarquerPt: [free],
    DemarquerPt: [traced],
    // What they go to has been drawn later.
    CreationLiaison: [alone, onCircle],
    SuppressionLiaison: [linked],
    CreationLiaisonAff: [text, [860, 520]],
    SuppressionLiaisonAff: [linkedText],
    ReclassDebObjGra: [onCircle],
    ReclassFinObjGra: [onCircle],
    Palette: [
      async () => {
        // The style is set first, so that the click on the circle has a thickness to apply.
        editor().styles.thickness = 5
      },
      onCircle,
    ],
    ObjetClone: [onSegment],
    ...Object.fromEntries(
      ['MacApp', 'MacDisp', 'MacClign'].map(name => [name, [...labelled, c, hidden, stop]]),
    ),
    ...Object.fromEntries(
      [
        ...['MacAppParAut', 'MacDispParAut', 'MacAnimParVar', 'MacIncVar', 'MacDecVar', 'MacReaff'],
        ...['MacActTr', 'MacDesactTr', 'MacPause', 'MacJouantSon', 'MacBoucAnim'],
      ].map(name => [name, labelled]),
    ),
    MacAnim: [...labelled, linked],
    MacAnimTr: [...labelled, linked, linked, stop],
    MacTraceAuto: [...labelled, linked, linked, stop],
    MacAnimParVarTr: [...labelled, variableText, stop],
    MacTraceAutoVa: [...labelled, variableText, stop],
    MacBoucTr: [...labelled, linked, stop],
    MacAffPtLie: [...labelled, linked, linkedToo],
    MacAffValVar: [nowhere, ok('Go', '2')],
    MacModifVar: [nowhere, ok('Go', '2', '1', '0', '5')],
    MacSuiteMac: [nowhere, press('.kvxOrdered .acts button:last-child'), ok('Go')],
    MacConsRec: [nowhere, ok('Go', '2', '1', '1'), a, c],
    MacConsIter: [nowhere, ok('Go', '3', '1'), a, c],
    AddObjMac: [ok(), c, stop],
    SupObjMac: [ok(), hidden, stop],
    CreationConst: [a, b, stop, onSegment, stop, ok('New')],
    ImpConstFig: [ok(), a, c],
    ModifConst: [ok(), ok('Other')],
    SupConst: [ok()],
    FusionImpByName: [press('.kvxChecks input'), ok()],
    TranslationFigure: [() => drag(nowhere, [220, nowhere[1]])],
    AffichageValeur: [nowhere, ok()],
    AffichageValeurLiePt: [a, ok()],
    Commentaire: [nowhere, write('pi = #Val(pi)')],
    CommentaireLiePt: [a, write('A')],
    Latex: [nowhere, write('\\frac{1}{\\Val{pi}}')],
    LatexLiePt: [a, write('A')],
    ImageLibre: [nowhere, choosePicture],
    ImageLiee: [a, choosePicture],
    EditeurFormule: [nowhere, ok()],
    AffichageEq: [nowhere, onCircle, ok()],
    AffichageEqLie: [a, onAxis, ok()],
    AffichageCoord: [nowhere, a, ok()],
    AffichageCoordLie: [a, a, ok()],
  }

  /** A plain tool says itself what it wants to be shown. */
  function useOf(tool: Tool): readonly Step[] {
    // Not all tools are made by `sequence`; those without `pick` or `form` count as picking
    // nothing and asking nothing.
    const { pick = [], form } = tool as Partial<ReturnType<typeof sequence>>
    // Of numbers, most only want a name.
    if (pick.length === 0 && form && !uses[tool.name])
      return [ok(...('nomCalcul' in form.fields ? ['n'] : []))]
    // Handed out in turn, so that a tool which picks several points gets different ones. The list
    // is made anew for each call and is good for three points.
    const points = [a, c, b]
    // The order of the questions decides: whatever takes a point gets a point, then come circles,
    // then what takes exactly the full lines. The rest gets the segment.
    const shown = ({ mask }: Kind<CElementGraphique>) =>
      mask.isOfNature(aPoint.mask)
        ? (points.shift() as Place)
        : mask.isOfNature(aCircle.mask)
          ? onCircle
          : mask.equals(aFullLine.mask)
            ? onAxis
            : onSegment
    // An entry in the table wins. Otherwise there is one click for each pick and, if the tool has
    // a form, an unchanged confirmation: two points and a form give a click on A, one on `c`, then
    // OK.
    return uses[tool.name] ?? [...pick.map(([kind]) => shown(kind)), ...(form ? [ok()] : [])]
  }

  return {
    settled,
    pointer,
    drag,
    click,
    take,
    choose,
    dialog,
    answer,
    ok,
    press,
    stop,
    labelled,
    useOf,
  }
}

/** What changes no figure, or not this one, which has its unit length. */
export const looksOnly = new Set([
  ...['CopierStyle', 'ExecutionMacro', 'Animation', 'AddConst', 'SaveConst', 'LongUnit'],
])
