/*
 * Lays protractors, a set square and a ruler on a point of the figure. One shared run picks the
 * place, has the row's own function apply its construction there, and commits; the ruler's
 * function first prepares the length that its construction needs.
 */
import { digitsOf } from '../calculation/language/CalcParser'
import { genereNomPourCalcul } from '../calculation/language/names'
import {
  equerreTranslatable,
  rapporteurCirculaireTranslatable,
  rapporteurTranslatable,
  regleGraduee,
  stepOfRuler,
} from '../editing/constructions/instruments'
import { uniteDegre } from '../kernel/base/constants'
import { asWritten } from '../kernel/base/numbers'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CPt } from '../objects/geometry/points'
import { aPlace } from './kinds'
import { aUnitLength } from './needs'
import type { Tool, ToolRow } from './Tool'
import type { ToolRun } from './ToolRun'

/** Lays an instrument on a point, by which it can be moved. */
function instrument(
  row: ToolRow & Pick<Tool, 'available'>,
  lay: (run: ToolRun, point: CPt) => Readonly<Record<string, CElementBase>>,
  /** It has its marks where the name of the point stands. */
  hidesName = true,
): Tool {
  return {
    ...row,
    once: true,
    async run(run) {
      const point = await run.pick(aPlace, { hint: 'indCurseur1' })
      lay(run, point)
      // An existing point may have been picked instead of an empty place. It keeps its name
      // visible, and only a point made by this run has it hidden.
      if (hidesName && run.isOwn(point)) run.change(point, { nomMasque: true })
      run.commit([])
    },
  }
}

/**
 * Both protractors are offered only while the figure measures its angles in degrees.
 */
const inDegrees: Tool['available'] = ({ listePr }) => listePr.uniteAngle === uniteDegre

export const instruments: readonly Tool[] = [
  instrument(
    { name: 'RapporteurVirt', id: 33039, level: 1, at: ['Divers', 4], available: inDegrees },
    (run, point) => run.apply(rapporteurTranslatable, point),
  ),
  instrument(
    { name: 'RapporteurCircVirt', id: 33040, level: 1, at: ['Divers', 5], available: inDegrees },
    (run, point) => run.apply(rapporteurCirculaireTranslatable, point),
  ),
  instrument(
    { name: 'EquerreVirt', id: 33041, level: 1, at: ['Divers', 6] },
    (run, point) => run.apply(equerreTranslatable, point),
    false,
  ),
  instrument(
    { name: 'RegleVirt', id: 33042, level: 1, at: ['Divers', 7], available: aUnitLength },
    (run, point) => {
      const nomCalcul = genereNomPourCalcul(run.list, 'gradmax')
      // The step depends on the present length of the unit, with 1 standing in if there is none.
      const step = stepOfRuler(run.list.pointeurLongueurUnite?.rendLongueur() ?? 1)
      // The ruler is twelve steps long: a step of 0.5 gives the formula 6.
      const length = run.build(b => b.calculation(nomCalcul, digitsOf(asWritten(12 * step))))
      return run.apply(regleGraduee(step), length, point)
    },
  ),
]
