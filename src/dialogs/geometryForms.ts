/*
 * Defines the dialog forms for geometric objects: radii, angles, ratios, coordinates, weights and
 * line equations. Most forms are plain tables of fields; the ones with their own build method make
 * their controls for a given subject and hand back a read function that gives either a value or an
 * error. Fields that depend on earlier objects take lastBefore as their limit, so an object cannot
 * refer to something that stands after it in the list. The frame field is shared by the forms with
 * a rep entry, and the line equation borrows its starting frame to test what was typed.
 */
import { CalcParser } from '../calculation/language/CalcParser'
import type { CCb } from '../calculation/tree/CCb'
import { Operators } from '../calculation/tree/codes'
import { COperation } from '../calculation/tree/operators'
import { getNom } from '../editing/describe/composedNames'
import { getName } from '../editing/sentence'
import { createHtmlElement } from '../kernel/base/dom'
import { CalcNatures } from '../kernel/base/kinds'
import type { TextKey } from '../kernel/base/texts'
import { create } from '../kernel/model/record'
import { CDroiteParEq } from '../objects/geometry/derivedLines'
import { CNoeudPondere } from '../objects/geometry/derivedPoints'
import type { CRepere } from '../objects/geometry/frame'
import {
  angle,
  checkbox,
  choice,
  complex,
  constant,
  type Field,
  formula,
  input,
  lastBefore,
  must,
  parsed,
  readPart,
  type Subject,
  when,
} from './fields'
import { form } from './form'

/** The frames that an object can refer to; those inside constructions are for what these have made. */
function framesFor(about: Subject): CRepere[] {
  // A subject without an object gives null here, so a frame inside a construction then passes only
  // if its own impProto is null as well.
  const { impProto = null } = about.object ?? {}
  return about.list.col
    .slice(0, lastBefore(about) + 1)
    .filter(
      object =>
        object.estDeNatureCalcul(CalcNatures.NRepere) &&
        (!object.estElementIntermediaire() || object.impProto === impProto),
    ) as CRepere[]
}

/**
 * The frame that new objects refer to: one that can be seen, if there is one. A grid beside the axes has
 * units without names, as has what places a slider.
 */
export function firstFrame(about: Subject): CRepere {
  const all = framesFor(about)
  // Both units need a name; a frame with only one named is passed over while a fully named one
  // exists.
  const named = all.filter(({ i, j }) => i.nom !== '' && j.nom !== '')
  const frames = named.length > 0 ? named : all
  // A hidden or non-existing frame is still taken when there is no better one. The list must hold
  // at least one frame by then, since frames[0] of an empty array is undefined.
  return frames.find(frame => !frame.masque && frame.existe) ?? frames[0]
}

export const frame: Field<CRepere> = {
  ...choice('Repere', about => framesFor(about).map(each => [each, getNom(each)]), firstFrame),
  needs: CalcNatures.NRepere,
}

export const rotationForm = form({ title: 'AngleRot', fields: { angle: angle('Angle') } })

/** Whether a radius is in pixels; one that is stays so where no unit length stands before the circle. */
const inPixels: Field<boolean> = {
  ...checkbox('RayPix'),
  build(about, now) {
    // The control is built first and then adapted, because whether it can be changed depends on
    // this subject's list.
    const control = checkbox('RayPix').build(about, now)
    const unit = about.list.pointeurLongueurUnite
    // A unit length after the circle does not count: with lastBefore at 4, one at index 4 will do
    // and one at 5 will not. Only a box that is already ticked gets locked, so a radius in units
    // can still be changed to pixels.
    const hasUnit = unit !== null && unit.index <= lastBefore(about)
    ;(control.element as HTMLInputElement).disabled = now === true && !hasUnit
    return { ...control, applies: () => !about.inExercise }
  },
}

export const radiusForm = form({
  title: 'RayCer',
  fields: {
    r: formula('Rayon', { start: '3', check: x => (x > 0 ? null : ['avRay']) }),
    inPixels,
  },
})

/** The size of an angle mark, in pixels. */
export const markForm = form({
  title: 'MarqueAng',
  fields: { rayon: constant('RayonMarque', { min: 4, max: 600 }) },
})

export const lengthForm = form({
  title: 'SegmentParLong',
  fields: { length: formula('LongSeg', { check: must('> 0', x => x > 0) }) },
})

/**
 * Shared by dilation and similarity, which set no condition on it here; inversion has a field of
 * its own because it refuses 0.
 */
const ratio = formula('Rapport')

export const dilationForm = form({ title: 'RapportHom', fields: { rapport: ratio } })
export const similarityForm = form({
  title: 'Sim',
  fields: { angle: angle('Angle'), rapport: ratio },
})
export const inversionForm = form({
  title: 'RapportInv',
  fields: { rapport: formula('Rapport', { check: k => (k === 0 ? ['avRapNul'] : null) }) },
})
export const vectorForm = form({
  title: 'TransParCoord',
  fields: { x: formula('Valeura'), y: formula('Valeurb'), rep: frame },
})

export const arcAngleForm = form({ title: 'AngArc', fields: { angleAuCentre: angle('Angle') } })

export const coordinatesForm = form({
  title: 'PtParCoord',
  fields: { abs: formula('Abscisse'), ord: formula('Ordonnee'), rep: frame },
})
export const affixForm = form({
  title: 'PtParAff',
  fields: { affixe: complex('Affixe'), rep: frame },
})
export const abscissaForm = form({
  title: 'PtParAbs',
  fields: { abscisse: formula('AbsDroite') },
})
export const multipleForm = form({
  title: 'PtParMultVec',
  fields: { coef: formula('PtParMultVecDlg2') },
})
/**
 * The comparison is strict: a checkbox value that is absent from above does not bring the bounds
 * in. Each checkbox therefore stands before its two bounds in the form.
 */
const bounded = (axis: 'absLibres' | 'ordLibres', label: TextKey, start: string) =>
  when(above => above[axis] === false, formula(label, { start }))

/** The frame of a lattice, and how far the point can go on it. */
export const latticeForm = form({
  title: 'PtLibreEnt',
  fields: {
    rep: frame,
    absLibres: checkbox('AbsLibres', true),
    absMin: bounded('absLibres', 'AbsMin', '-5'),
    absMax: bounded('absLibres', 'AbsMax', '5'),
    ordLibres: checkbox('OrdLibres', true),
    ordMin: bounded('ordLibres', 'OrdMin', '-5'),
    ordMax: bounded('ordLibres', 'OrdMax', '5'),
  },
})

export const weightForm = form({
  title: 'Coef',
  fields: { poids: formula('Coef', { start: '1' }) },
})

/** The weight of each point of a barycentre, under its name. */
const weights: Field<readonly CNoeudPondere[]> = {
  label: 'ModifBar',
  build(about, now = []) {
    const element = createHtmlElement('div', { class: 'kvxWeights' })
    // The controls keep the order of now, and read relies on that to match each weight with its
    // point by index.
    const controls = now.map(({ pointAssocie, poids }) => {
      const control = formula('Coef').build(about, poids)
      const row = createHtmlElement('label', { class: 'kvxWeight' })
      row.append(getName(pointAssocie), control.element)
      element.append(row)
      return control
    })
    return {
      element,
      language: CalcParser,
      read(above) {
        const value: CNoeudPondere[] = []
        for (const [i, { pointAssocie }] of now.entries()) {
          const answer = readPart(controls[i], above)
          // The first weight that cannot be read ends the reading, so a partly filled list is
          // never returned.
          if ('error' in answer) return answer
          // New nodes are made instead of changing those in now, which leaves the present weights
          // as they were if a later one fails. The point itself is carried over.
          value.push(new CNoeudPondere(about.list, pointAssocie, answer.value))
        }
        return { value }
      },
    }
  },
}
export const weightsForm = form({ title: 'ModifBar', fields: { col: weights } })

export const verticesForm = form({
  title: 'PolygoneReg',
  fields: { n: constant('NbSommets', { min: 3, max: 100 }) },
})

export const slopeForm = form({
  title: 'DtParCoef',
  fields: { m: formula('CoefDir'), rep: frame },
})

/**
 * Null is accepted so that operands can be tested without a check first; instanceof is false for
 * it. With the root and both operands tested, a=b=c is refused whichever side the second equality
 * nests on.
 */
const isEquality = (tree: CCb | null): tree is COperation =>
  tree instanceof COperation && tree.ope === Operators.Egalite

/** Not a comparison of another kind, nor "a=b=c". */
export const isEquation = (tree: CCb): tree is COperation =>
  isEquality(tree) && !isEquality(tree.membreGauche()) && !isEquality(tree.membreDroit())

/**
 * Used both to write the present equation and to parse the new one, so the two have to agree on
 * names and order.
 */
const coordinates = ['x', 'y']
/**
 * The invisible characters isolate the formula from left to right, so that it keeps its order
 * within a message in a right-to-left language.
 */
const noLine = { error: 'ErrSyntaxe', more: ' \u2066(a*x+b*y=c)\u2069' } as const

/** The equation of a line, from which its function follows. */
const lineEquation: Field<CCb> = {
  label: 'EqDroite',
  build(about, now) {
    const element = input('text', { value: now?.chaineTapee(coordinates) ?? 'y=x', dir: 'ltr' })
    return {
      element,
      language: CalcParser,
      read() {
        const equation = parsed(element.value, about, CalcParser, coordinates)
        if ('error' in equation) return equation
        const { value } = equation
        // An expression such as x+y parses well but has no equality at its root, so it is turned
        // down before a line is made from it.
        if (!isEquation(value)) return noLine
        // This line only serves to test the equation. The frame field comes after this one in the
        // form, hence firstFrame; the result is the tree alone, without the trial line or its
        // frame.
        const line = create(CDroiteParEq, about.list, { rep: firstFrame(about), equation: value })
        return line.equationValide() ? { value } : noLine
      },
    }
  },
}

export const lineEquationForm = form({
  title: 'DtParEq',
  fields: { equation: lineEquation, rep: frame },
})
