/*
 * Sets up what graphs and measures rest on: a frame on three picked points, graduations along its
 * axes, a grid, and the unit length. Picks and form answers come in through the run, objects are
 * built or constructions applied on it, and a commit closes the work. Numbers from a form pass
 * through asSource under a given name before a construction takes them, so the order of these
 * sources has to follow the order of the construction's parameters.
 */
import { CValeur } from '../calculation/objects/CValeur'
import { CLongueur } from '../calculation/objects/measures'
import { graduationForm, gridForm, newFrameForm } from '../dialogs/frameForms'
import { axisEnds, named } from '../editing/constructions/axes'
import {
  graduationAxesRepereAvecPas,
  graduationRepereAvecPas,
  graduationReperePourTrigoAvecPas,
  quadrillageDansRepereAvecPas,
} from '../editing/constructions/graduations'
import { getNom } from '../editing/describe/composedNames'
import { choisitLongueurUnite } from '../editing/order'
import { RgbaColor } from '../kernel/base/colors'
import { getText } from '../kernel/base/texts'
import { create } from '../kernel/model/record'
import { CRepere } from '../objects/geometry/frame'
import { CDroiteAB, type CElementLigne } from '../objects/geometry/lines'
import { asSource } from './constructionSources'
import { aNamedPoint } from './kinds'
import { aFrame, aUnitLength } from './needs'
import type { Tool } from './Tool'
import type { ToolRun } from './ToolRun'

/** An axis of a new frame, with what was chosen for its end. */
function addAxis(
  run: ToolRun,
  frame: CRepere,
  axis: 'x' | 'y',
  text: string,
  pointed: boolean,
): void {
  const { tailleNom } = run.styles
  const [a, b] = [frame.o, axis === 'x' ? frame.i : frame.j]
  // Where the figure has an equal line already, that one comes back, so the steps below must use
  // the returned line and not assume that it is new.
  const line = run.addMissing(create(CDroiteAB, run.list, { a, b, tailleNom, abscisseNom: 0.9 }))
  // A line that was there before may be hidden, but an axis has to be seen.
  if (line.masque) run.change(line, { masque: false })
  const { label, arrow, both } = axisEnds[axis]
  // Without a text no label is made: a pointed axis gets its arrow alone, any other stays a bare
  // line.
  if (text === '') {
    if (pointed) run.apply(arrow, frame)
    return
  }
  const made = run.apply(pointed ? both : label, frame)
  run.change(made.label, named(made.label, frame, axis, text))
}

export const repere: Tool = {
  name: 'Repere',
  id: 32848,
  level: 2,
  at: ['Calculs', 5],
  once: true,
  async run(run) {
    const { list } = run
    const o = await run.pick(aNamedPoint, { hint: 'ind2Pt1' })
    const i = await run.pick(aNamedPoint, { hint: 'ind2Pt2' })
    const j = await run.pick(aNamedPoint, { hint: 'ind3Pt3' })
    // Each call makes a fresh value, so the two origin coordinates are separate objects, and so
    // are the two units.
    const [zero, one] = [() => new CValeur(list, 0), () => new CValeur(list, 1)]
    const frame = await run.addNew(
      create(CRepere, list, {
        o,
        i,
        j,
        couleur: new RgbaColor(230, 230, 230),
        pointilles: false,
        quadrillageHorizontal: true,
        quadrillageVertical: true,
        abscisseOrigine: zero(),
        ordonneeOrigine: zero(),
        uniteX: one(),
        uniteY: one(),
      }),
    )
    // The frame is in the figure before the form opens on it. What remains in own is written to
    // the frame as it is, so a form field that is no property of the frame must be split off here.
    const { axes, arrowX, arrowY, labelX, labelY, ...own } = await run.ask(newFrameForm, frame)
    run.change(frame, own)
    run.tellAbsent(frame)
    if (axes) {
      addAxis(run, frame, 'x', labelX, arrowX)
      addAxis(run, frame, 'y', labelY, arrowY)
    }
    run.commit([])
  },
}

export const graduationAxes: Tool = {
  name: 'GraduationAxes',
  id: 32035,
  level: 1,
  at: ['Divers', 1],
  available: aFrame,
  once: true,
  async run(run) {
    const { inPi, unitX, countX, unitY, countY, frame } = await run.ask(graduationForm)
    // With inPi set no source is made for unitX, as that construction takes no such argument;
    // unit[0] is read only in the other branch.
    const unit = inPi ? [] : [asSource(run, unitX, 'gradx')]
    const x = asSource(run, countX, 'nbgradx')
    const y = [asSource(run, unitY, 'grady'), asSource(run, countY, 'nbgrady')] as const
    const { marksX, marksY } = inPi
      ? run.apply(graduationReperePourTrigoAvecPas, frame, x, ...y)
      : run.apply(graduationAxesRepereAvecPas, frame, unit[0], x, ...y)
    run.tellAbsent(marksX, marksY)
    run.commit([])
  },
}

/**
 * Each name serves both as a field of the form and as the name of its source, and the order is
 * that of the arguments in both constructions below.
 */
const ranges = ['quadxmin', 'quadxmax', 'quadxstep', 'quadymin', 'quadymax', 'quadystep'] as const

export const quadrillage: Tool = {
  name: 'Quadrillage',
  id: 33043,
  level: 1,
  at: ['Divers', 2],
  available: aFrame,
  once: true,
  async run(run) {
    const entered = await run.ask(gridForm)
    const { frame, couleur, style } = entered
    const sources = ranges.map(name => asSource(run, entered[name], name))
    const grid = run.apply(quadrillageDansRepereAvecPas, ...sources, frame)
    for (const lines of Object.values(grid)) {
      run.change(lines.elementAssocie as CElementLigne, { style })
      run.change(lines, { couleur })
    }
    // The same six sources are used again, so graduations and grid follow the same values. Here
    // the frame comes first, in the grid's construction last.
    if (entered.graduated) run.apply(graduationRepereAvecPas, frame, ...sources)
    run.tellAbsent(...Object.values(grid))
    run.commit([])
  },
}

export const longUnit: Tool = {
  name: 'LongUnit',
  id: 32843,
  level: 2,
  at: ['Divers', 3],
  once: true,
  available: app => !aUnitLength(app),
  async run(run) {
    const { list } = run
    const point1 = await run.pick(aNamedPoint, { hint: 'ind2Pt1' })
    const point2 = await run.pick(aNamedPoint, { hint: 'ind2Pt2' })
    // A length between these points that the figure has already is taken as the unit instead of a
    // second one.
    const length = run.addMissing(create(CLongueur, list, { point1, point2 }))
    choisitLongueurUnite(list, length)
    run.commit([])
    run.tell('LongUnit', getText('AvertLu1') + getNom(length) + getText('AvertLu2'))
  },
}
