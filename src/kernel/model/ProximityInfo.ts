import { NatureMask, ObjectNatures } from '../base/kinds'
import type { CElementGraphique } from './CElementGraphique'

const { NTtPoint, conversionNumeroNature, indiceDeNature, nombreTypesDesignables } = ObjectNatures

/** What a hit test found near a place: the objects of each designable kind, in list order. */
export class ProximityInfo {
  private readonly voisins: CElementGraphique[][] = Array.from(
    { length: nombreTypesDesignables },
    () => [],
  )
  /** The near points of all kinds. */
  private readonly points: CElementGraphique[] = []
  nombreObjetsProches = 0

  metAZero(): void {
    for (const list of this.voisins) list.length = 0
    this.points.length = 0
    this.nombreObjetsProches = 0
  }

  ajoute(object: CElementGraphique): void {
    this.voisins[indiceDeNature(object.getNature())].push(object)
    if (object.estDeNature(NTtPoint)) this.points.push(object)
    this.nombreObjetsProches++
  }

  /** Where points are wanted before anything else. */
  metAZeroObjetsNonPoints(): void {
    this.voisins.forEach((list, kind) => {
      if (!conversionNumeroNature[kind].isOfNature(NTtPoint)) list.length = 0
    })
    this.nombreObjetsProches = this.points.length
  }

  get nombrePointsVoisins(): number {
    return this.points.length
  }

  get premierPointVoisin(): CElementGraphique | null {
    return this.points[0] ?? null
  }

  /** The near point drawn above the others. */
  get dernierPointVoisin(): CElementGraphique | null {
    return this.points.at(-1) ?? null
  }

  /** Near objects of a designable kind. */
  parType(kind: number): readonly CElementGraphique[] {
    return this.voisins[kind]
  }

  get nombreTypesProches(): number {
    return this.voisins.filter(list => list.length > 0).length
  }

  get typesProches(): NatureMask {
    return NatureMask.or(
      ...conversionNumeroNature.filter((_, kind) => this.voisins[kind].length > 0),
    )
  }

  /** All near objects, by kind. */
  objets(): CElementGraphique[] {
    return this.voisins.flat()
  }

  premierVoisin(): CElementGraphique | null {
    return this.voisins.find(list => list.length > 0)?.[0] ?? null
  }

  dernierVoisin(): CElementGraphique | null {
    return this.voisins.findLast(list => list.length > 0)?.at(-1) ?? null
  }

  getClone(): ProximityInfo {
    const clone = new ProximityInfo()
    this.voisins.forEach((list, kind) => {
      clone.voisins[kind].push(...list)
    })
    clone.points.push(...this.points)
    clone.nombreObjetsProches = this.nombreObjetsProches
    return clone
  }
}
