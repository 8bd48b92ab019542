import { CCalcul } from '../../calculation/objects/CCalcul'
import { CMesureAbscisse } from '../../calculation/objects/measures'
import { CConstante } from '../../calculation/tree/leaves'
import type { CElementBase } from '../../kernel/model/CElementBase'
import { type Builder, centred } from '../../objects/Builder'
import { CDroiteDirectionFixe } from '../../objects/geometry/derivedLines'
import { CPointParAbscisse } from '../../objects/geometry/derivedPoints'
import type { CPointLieDroite } from '../../objects/geometry/linkedPoints'
import type { CPt } from '../../objects/geometry/points'
import { CPointBaseEnt } from '../../objects/geometry/regionPoints'
import type { CSegment } from '../../objects/geometry/segments'
import { CAffLiePt } from '../../objects/texts/CAffLiePt'
import { CValeurAffichee } from '../../objects/texts/CValeurAffichee'
import { construction, type Results } from './construction'
import { copies, frameAlong, pixels } from './pieces'
import { aNumber, aPoint } from './sources'

export interface SliderOptions {
  readonly vertical?: boolean
  /** The cursor goes from step to step. */
  readonly discret?: boolean
  readonly gradue?: boolean
  /** Of a value that has no steps. */
  readonly nombreDecimales?: number
}

/** Marks across the track, at each graduation step from its beginning on. */
function marks(b: Builder, O: CPt, E: CPt, vertical: boolean) {
  const o = pixels(b, O)
  b.calculation('parts', 'intgr(abs((b-a)/g)+0.5)')
  const [locus] = copies(b, 'parts+1', () => {
    const at = { origine: O, extremite: E, abscisse: b.value('k/parts') }
    b.coordinates(o, b.add(CPointParAbscisse, at), 'x', 'y')
    const end = (sign: string) => (vertical ? b.at(o, `x${sign}4`, 'y') : b.at(o, 'x', `y${sign}4`))
    return [b.segment(end('-'), end('+'))]
  })
  return locus
}

/** A cursor that slides along the track; gives the value with it as it is shown. */
function sliding(b: Builder, O: CPt, E: CPointLieDroite, track: CSegment, nombreDecimales: number) {
  const cursor = b.onLine(track, 0.5)
  b.add(CMesureAbscisse, { origine: O, extremite: E, pointMesure: cursor, nomCalcul: 'part' })
  b.calculation('unit', String(10 ** nombreDecimales))
  b.calculation('sum', 'a+part*(b-a)')
  // Numbers of more than 15 digits have no decimals to be rounded.
  b.calculation('shown', 'si(abs(sum)*unit<9*10^15,intgr(sum*unit+0.5)/unit,sum)')
  // At its ends it is the bounds themselves, such as pi; between two that look the same it is not rounded.
  b.calculation('end', 'si(abs(b-a)*unit<0.9,sum,si(part<0.5,a,b))')
  b.calculation('atEnd', 'abs(sum-end)+10^(-12)*(abs(a)+abs(b))<abs(sum-shown)')
  const value = b.calculation('v', 'si(atEnd,end,shown)')
  return { cursor, value, nombreDecimales }
}

/** The same from step to step. */
function stepping(b: Builder, O: CPt, E: CPt) {
  b.calculation('steps', 'intgr((b-a)/p+0.5)')
  // Where its end has come to its beginning, it has no step to go.
  const at = { origine: O, extremite: E, abscisse: b.value('1/max(steps,1)') }
  const rep = frameAlong(b, O, b.add(CPointParAbscisse, at))
  const cursor = b.add(CPointBaseEnt, {
    rep,
    abs: 1,
    absLibres: false,
    absMin: b.value('0'),
    absMax: b.value('steps'),
    ordLibres: false,
    ordMin: b.value('0'),
    ordMax: b.value('0'),
  })
  b.coordinates(rep, cursor, 'step', 'side')
  // Where rounding alone keeps it from being the number that is shown, it is that.
  b.calculation('sum', 'a+p*intgr(step+0.5)')
  b.calculation('shown', 'intgr(10^10*sum+0.5)/10^10')
  const value = b.calculation('v', 'si(abs(shown-sum)<10^(-15)*(1+abs(a)+abs(b)),shown,sum)')
  return { cursor, value, nombreDecimales: 10 }
}

/** A number between a and b on a track from O to E, which sets its length. */
export function curseur(options: SliderOptions = {}) {
  const { vertical = false, discret = false, gradue = false } = options
  const name = `Curseur${discret ? 'Discret' : ''}${vertical ? 'Ver' : 'Hor'}${gradue ? 'Gradue' : ''}`
  const numbers = ['a', 'b', ...(discret ? ['p'] : []), ...(gradue ? ['g'] : [])].map(aNumber)
  return construction(name, [...numbers, aPoint], (b, ...sources) => {
    const O = sources.at(-1) as CPt
    const line = { a: O, droiteHorizontale: !vertical, longueurVecteur: 100 }
    const E = b.onLine(b.add(CDroiteDirectionFixe, line), vertical ? -1 : 1)
    const track = b.segment(O, E)
    const graduation: Results = gradue ? { marks: marks(b, O, E, vertical) } : {}
    const { cursor, value, nombreDecimales } = discret
      ? stepping(b, O, E)
      : sliding(b, O, E, track, options.nombreDecimales ?? 2)
    const place = vertical
      ? { alignementVertical: CAffLiePt.alignVerLow, decY: -8 }
      : { alignementHorizontal: CAffLiePt.alignHorLeft, decX: 10 }
    const display = b.add(CValeurAffichee, {
      ...centred,
      ...place,
      valeurAssociee: value,
      pointLie: E,
      nombreDecimales,
    })
    return { E, track, ...graduation, cursor, value, display }
  })
}

/** What has to change for the value of a slider to have the decimals of the text that shows it. */
export function roundingOf(text: CElementBase): [CCalcul, Partial<CCalcul>] | undefined {
  const { impProto, listeProprietaire: list } = text
  if (!(text instanceof CValeurAffichee) || impProto?.nomProto !== 'Curseur') return undefined
  if (text.valeurAssociee.impProto !== impProto) return undefined
  // Users can have constructions of this name, and older sliders have no such number.
  const unit = list.col.find(
    (object): object is CCalcul =>
      object.impProto === impProto &&
      object instanceof CCalcul &&
      object.calcul instanceof CConstante &&
      /^unit\d*$/.test(object.nomCalcul),
  )
  return unit && [unit, { calcul: new CConstante(list, 10 ** text.nombreDecimales) }]
}

const choices = [false, true]

export const curseurs = choices.flatMap(discret =>
  choices.flatMap(vertical => choices.map(gradue => curseur({ discret, vertical, gradue }))),
)
