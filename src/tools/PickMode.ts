import type { KvxApp } from '../editor/KvxApp'
import { type NatureMask, ObjectNatures } from '../kernel/base/kinds'
import type { Position } from '../kernel/base/values'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { procheDe } from '../kernel/model/hitTest'
import { ProximityInfo } from '../kernel/model/ProximityInfo'
import { chooseObject } from './chooseObject'
import type { Pointer, PointerMode, SecondPress } from './PointerMode'
import type { Preview } from './Preview'

export interface PickRequest {
  readonly preview: Preview | null
  /** What cannot be designated now. */
  readonly excluded: ReadonlySet<CElementGraphique>
  accepts(object: CElementGraphique): boolean
  /** Makes a point at an empty place, where that is wanted. */
  readonly newPoint?: ((at: Position) => CElementGraphique) | undefined
  /** A finger that touches an object can slide on to the next one. */
  readonly slides?: boolean | undefined
  readonly evenMasked: boolean
  /** What a quick second press at the last place is; after a press here it is none. */
  readonly secondPress: SecondPress
  /** Two near objects that one press takes together. */
  together?(first: CElementGraphique, second: CElementGraphique): boolean
  done(...objects: CElementGraphique[]): void
}

/** The pointer designates objects: it says what lies under it, and a press chooses. */
export class PickMode implements PointerMode {
  secondPress: SecondPress
  private readonly app: KvxApp
  private readonly kinds: NatureMask
  private readonly request: PickRequest
  private readonly near = new ProximityInfo()
  private hovered: CElementGraphique | null = null
  private choosing = false
  /** A press has begun here; a finger that is lifted without one has slid on from the last object. */
  private isPressed = false

  constructor(app: KvxApp, kinds: NatureMask, request: PickRequest) {
    this.app = app
    this.kinds = kinds
    this.request = request
    this.secondPress = request.secondPress
  }

  /** The objects near a place; a near point hides everything else. */
  private candidates({ at, reach }: Pointer): readonly CElementGraphique[] {
    const { near, request } = this
    const accepts = (object: CElementGraphique) =>
      !request.excluded.has(object) && request.accepts(object)
    const options = { pointsFirst: true, reach, accepts, evenMasked: request.evenMasked }
    procheDe(this.app.listePr, this.kinds, at, near, options)
    return near.objets()
  }

  /** A new point on one that was designated would hide it. */
  private isOnExcluded({ at, reach }: Pointer): boolean {
    return [...this.request.excluded].some(object => {
      const distance = object.distancePoint(at.x, at.y, true, reach)
      return object.estDeNature(ObjectNatures.NTtPoint) && distance !== -1 && distance < reach
    })
  }

  private highlight(object: CElementGraphique | null): void {
    if (object === this.hovered) return
    this.hovered?.g?.classList.remove('kvxHovered')
    object?.g?.classList.add('kvxHovered')
    this.hovered = object
  }

  private areTogether(found: readonly CElementGraphique[]): boolean {
    return found.length === 2 && this.request.together?.(found[0], found[1]) === true
  }

  move(pointer: Pointer): void {
    const found = this.candidates(pointer)
    // The preview goes all the way to the next object; on a point that was designated it has no shape.
    const isOnItsWay = found.length > 0 || !this.isOnExcluded(pointer)
    this.request.preview?.moveTo(isOnItsWay ? pointer.at : null)
    this.highlight(found.length === 1 ? found[0] : null)
    const words = this.areTogether(found) ? 'desIntersection' : undefined
    this.app.hints.designate(pointer.at, found, words)
  }

  down(pointer: Pointer): void {
    this.isPressed = true
    this.move(pointer)
    if (pointer.device === 'touch' && this.request.slides) this.choose(pointer, false)
  }

  press(pointer: Pointer): void {
    this.secondPress = 'none'
    this.choose(pointer, true)
  }

  /** The first object was touched, the next one is where the finger is lifted. */
  up(pointer: Pointer): void {
    const { at, from, device, reach } = pointer
    if (device !== 'touch') return
    // A finger trembles: only one that has gone elsewhere means another object.
    const moved = Math.hypot(at.x - from.x, at.y - from.y) > reach
    if (moved && !this.isPressed) this.choose(pointer, false)
    this.leave()
  }

  private async choose(pointer: Pointer, orNew: boolean): Promise<void> {
    if (this.choosing) return
    const found = this.candidates(pointer)
    const { newPoint, done } = this.request
    if (found.length === 0) {
      if (!orNew) return
      if (newPoint && !this.isOnExcluded(pointer)) done(newPoint(pointer.at))
      // The press means nothing here: the user is told again what is wanted.
      else this.app.hints.again()
      return
    }
    if (this.areTogether(found)) {
      done(...found)
      return
    }
    this.choosing = true
    const object =
      found.length === 1 ? found[0] : await chooseObject(this.app, found, pointer.event)
    this.choosing = false
    if (object !== null) done(object)
  }

  leave(): void {
    this.request.preview?.moveTo(null)
    this.highlight(null)
    this.app.hints.designate(null)
  }
}
