/*
 * A press looks for what is near and takes hold of it, moves shift it, and a release lets go and
 * records the change. The first mode turns the press into a Drag chosen by the object's nature, or
 * falls back to the frame and then the whole figure; buttons can also be clicked. The second mode
 * moves the names of points and lines. Both can show a Lens, which the release removes.
 */
import type { KvxApp } from '../editor/KvxApp'
import { NatureMask, ObjectNatures } from '../kernel/base/kinds'
import type { Position } from '../kernel/base/values'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { procheDePourCapture } from '../kernel/model/hitTest'
import { ProximityInfo } from '../kernel/model/ProximityInfo'
import { follow } from '../kernel/model/pauses'
import type { CMarqueAngleAncetre } from '../objects/display/angleMarks'
import { CDroiteClone } from '../objects/geometry/clones'
import type { CDroite } from '../objects/geometry/lines'
import { CLieuObjetAncetre } from '../objects/geometry/objectLoci'
import { orthogonalProjection } from '../objects/geometry/planeGeometry'
import type { CMacro } from '../objects/macros/CMacro'
import { macroSousDoigt, pressAilleurs, pressAttendu, pressSurMacro } from '../objects/macros/press'
import { asMade, CAffLiePt } from '../objects/texts/CAffLiePt'
import { CImage } from '../objects/texts/CImage'
import { type Drag, dragFigure, dragPoint, followersOf } from '../player/drag'
import { Lens } from '../player/lens'
import { chooseObject } from './chooseObject'
import type { Pointer, PointerMode } from './PointerMode'
import type { Tool } from './Tool'

const {
  NPointMobile,
  NMarqueAngle,
  NAffLieAPoint,
  NMacro,
  NLieuObjet,
  NObjNommable,
  NObjetDuplique,
  NTtPoint,
} = ObjectNatures

function dragMark(mark: CMarqueAngleAncetre): Drag {
  const follow = followersOf(mark)
  return {
    moveTo(at) {
      const radius = mark.rayonVers(at)
      // A radius of 3 or less is ignored and the mark keeps its last one: radii of 10, 2 and 5 in
      // turn leave it at 10, 10 and 5.
      if (radius <= 3) return
      mark.rayon = radius
      follow()
    },
  }
}

/** The copies of a text along a locus move with the text itself. */
const movedWith = (object: CElementGraphique): CElementGraphique =>
  object instanceof CLieuObjetAncetre ? object.getEffectiveGraphicObject() : object

/** A free text moves; one at a point changes its distance from it. */
function dragText(dragged: CElementGraphique, from: Position): Drag {
  const object = movedWith(dragged)
  const follow = followersOf(object)
  // Read once, at the press, and moves are measured from there, so nothing adds up: with decX 10,
  // no shift in seen and a press at x 100, pointer positions 130 and then 120 give 40 and then 30.
  const { xNom, yNom, decX, decY } = object
  const free = object.estDeNature(NAffLieAPoint) && object.pointLie === null
  // On a phone it can be seen beside its place.
  const text = object instanceof CAffLiePt ? object : null
  const seen = text?.fit ?? asMade
  return {
    moveTo({ x, y }) {
      // The shift of the fit goes into the offset as the fit itself loses it, so the text does not
      // jump: a shift of 20 and a pointer move of 5 give 25.
      const [dx, dy] = [x - from.x + seen.dx, y - from.y + seen.dy]
      // A new object replaces the fit: changing it in place would also clear seen, whose shift
      // later moves still need.
      if (text?.fit) text.fit = { ...text.fit, dx: 0, dy: 0 }
      if (free) object.placeNom(xNom + dx, yNom + dy)
      else object.decaleNom(decX + dx, decY + dy)
      follow()
    },
  }
}

function dragOf(object: CElementGraphique, from: Position): Drag {
  if (object.estDeNature(NPointMobile)) return dragPoint(object)
  if (object.estDeNature(NMarqueAngle)) return dragMark(object)
  return dragText(object, from)
}

/** What the magnifying glass shows of a dragged object: pictures need none. */
function seenOf(object: CElementGraphique): Position | null {
  if (object.estDeNature(NPointMobile)) return object
  if (object.estDeNature(NMarqueAngle)) return { x: object.centreX, y: object.centreY }
  const text = movedWith(object)
  if (!(text instanceof CAffLiePt) || text instanceof CImage) return null
  const { x, y, width, height } = text.emprise
  return { x: x + width / 2, y: y + height / 2 }
}

/** The pointer takes hold of points, texts, marks and buttons, or of the figure itself. */
class CaptureMode implements PointerMode {
  private readonly app: KvxApp
  private readonly near = new ProximityInfo()
  /**
   * Set from a press to its release if something can be moved; move takes null to mean that the
   * pointer just hovers.
   */
  private drag: Drag | null = null
  private lens: Lens | null = null
  /**
   * Stays null while the frame or the figure is dragged, which is why these show no lens.
   */
  private held: CElementGraphique | null = null
  /** The button under the pointer since its press: without a move it is released as a click. */
  private pressed: CMacro | null = null
  /** Chosen among several near objects: the next press near it takes hold of it. */
  private preferred: CElementGraphique | null = null

  constructor(app: KvxApp) {
    this.app = app
  }

  get drags(): boolean {
    return this.drag !== null
  }

  /** What the figure lets be moved. */
  private get kinds(): NatureMask {
    const { doc } = this.app
    const kinds: NatureMask[] = [NPointMobile, NMacro]
    if (!doc.marquesAnglesFigees) kinds.push(NMarqueAngle)
    if (!doc.affichagesFiges) kinds.push(NAffLieAPoint, NLieuObjet)
    return NatureMask.or(...kinds)
  }

  private find({ at, reach, event }: Pointer): readonly CElementGraphique[] {
    const { near, app } = this
    procheDePourCapture(app.listePr, this.kinds, at, near, { pointsFirst: true, reach })
    // A finger that meets nothing gets a second search, for a button; finding none gives an empty
    // list, not a list that holds null.
    if (event.pointerType === 'touch' && near.nombreObjetsProches === 0)
      return [macroSousDoigt(app.listePr, at, reach)].flatMap(button => button ?? [])
    // What cannot be moved is none, but such a button can be pressed.
    return near.objets().filter(object => this.moves(object) || object.estDeNature(NMacro))
  }

  /** In an exercise the texts and marks that were given stay where they are. */
  private moves(object: CElementGraphique): boolean {
    // A copy on a locus is judged by the text behind it. A point just has to be unfixed; anything
    // else must also pass isOwn.
    const moved = movedWith(object)
    return !moved.fixed && (moved.estDeNature(NPointMobile) || this.app.isOwn(moved))
  }

  private gripFrame({ at, reach }: Pointer): Drag | null {
    return this.app.frame.grip(at, reach)
  }

  down(pointer: Pointer): void {
    const { app, preferred } = this
    const { listePr: list } = app
    if (pressAttendu(list)) return
    const found = this.find(pointer)
    this.preferred = null
    // With A and B near, the first press asks; if B is chosen, the next press near both takes B.
    // The choice was cleared above, so a third press asks again.
    const object = preferred !== null && found.includes(preferred) ? preferred : (found[0] ?? null)
    if (found.length > 1 && object !== preferred) {
      // The answer comes later, so this press starts no drag; null from the menu leaves no
      // preference.
      chooseObject(app, found, pointer.event).then(chosen => {
        this.preferred = chosen
      })
      return
    }
    // The frame comes before the figure: pressAilleurs is called once there is neither an object
    // nor a frame to grip.
    if (object === null) {
      this.drag = this.gripFrame(pointer)
      if (this.drag !== null) return
      pressAilleurs(list)
      if (app.options.translatable && list.macroEnCours === null)
        this.drag = dragFigure(list, pointer.at)
      return
    }
    this.pressed = object.estDeNature(NMacro) ? object : null
    // A button that cannot be moved leaves here with pressed set and no drag, so its release still
    // clicks it.
    if (!this.moves(object)) return
    this.drag = dragOf(object, pointer.at)
    this.held = object
    if (this.pressed !== null) return
    // Another pointer has the browser style the whole figure: the first move has enough to do.
    this.app.setCursor('grabbing')
    this.magnify()
  }

  private magnify(): void {
    const { app, held } = this
    const seen = app.options.useLens && held !== null ? seenOf(held) : null
    if (seen === null) return
    // One lens serves the whole drag; up removes it and clears the field, so the next drag makes
    // another.
    this.lens ??= new Lens(app.svg)
    this.lens.moveTo(seen)
  }

  move(pointer: Pointer): void {
    if (this.drag === null) {
      const canGrab = this.find(pointer).length > 0 || this.gripFrame(pointer) !== null
      this.app.setCursor(canGrab ? 'grab' : 'default')
      return
    }
    const { at, from } = pointer
    // With a reach of 16, less than 8 from the press still counts as a click. Once pressed is
    // cleared the test no longer applies, so going back to the start does not bring the click
    // back.
    const trembles = () => Math.hypot(at.x - from.x, at.y - from.y) < pointer.reach / 2
    if (this.pressed !== null && trembles()) return
    this.app.setCursor('grabbing')
    this.pressed = null
    this.drag.moveTo(at)
    this.magnify()
  }

  up(): void {
    this.lens?.remove()
    this.lens = null
    this.held = null
    const { pressed } = this
    this.pressed = null
    if (pressed !== null) {
      // With pressed still set, move has not called moveTo: the drag is dropped and there is
      // nothing to record.
      this.drag = null
      pressSurMacro(pressed)
      return
    }
    if (this.drag === null) return
    this.drag = null
    this.app.setCursor('default')
    this.app.gestionnaire.recordBeside('Capt')
  }

  /** A button is not clicked by taking the pointer away from it. */
  leave(): void {
    this.pressed = null
    this.up()
  }
}

export const capt: Tool = {
  name: 'Capt',
  id: 33023,
  level: 2,
  at: ['side', 1],
  always: true,
  run(run) {
    run.app.tellWhatToDo()
    return run.hold(new CaptureMode(run.app))
  },
}

const within = (x: number, low: number, high: number) => Math.min(Math.max(x, low), high)

/** The pointer moves the names of points and lines. */
class CaptureNameMode implements PointerMode {
  private readonly app: KvxApp
  private object: CElementGraphique | null = null
  /** The object, and what shows its name again. */
  private shown: readonly CElementBase[] = []
  /**
   * The pointer at the last event: offsets here grow step by step, unlike those of dragText.
   */
  private last: Position = { x: 0, y: 0 }
  private lens: Lens | null = null

  constructor(app: KvxApp) {
    this.app = app
  }

  get drags(): boolean {
    return this.object !== null
  }

  private find({ at, reach }: Pointer): CElementGraphique | null {
    // The first match in list order wins. Hidden objects, hidden or empty names and what isOwn
    // refuses are passed over; a reach of 10 gives a tolerance of 16.
    const found = this.app.listePr.col.find(object => {
      if (!object.estDeNature(NObjNommable) || object.masque || object.nomMasque) return false
      if (!this.app.isOwn(object)) return false
      return object.nom !== '' && object.distanceNom(at.x, at.y, 1.6 * reach) === 0
    })
    return (found as CElementGraphique | undefined) ?? null
  }

  down(pointer: Pointer): void {
    const object = this.find(pointer)
    this.object = object
    this.last = pointer.at
    if (object === null) return
    const copies = object.listeProprietaire.dependantsDe(object)
    // A clone shows its name where its original does.
    const follows = (other: CElementBase) =>
      other.estDeNature(NObjetDuplique) || other instanceof CDroiteClone
    this.shown = copies.filter(other => other === object || follows(other))
  }

  move(pointer: Pointer): void {
    const { object, last, app } = this
    if (object === null) {
      app.setCursor(this.find(pointer) === null ? 'default' : 'grab')
      return
    }
    const { at } = pointer
    const { coefMult } = app.listePr
    // Pointer distances are divided by the figure's scale before they join the offset: at a
    // coefMult of 2, a step of 10 adds 5.
    const dx = object.decX + (at.x - last.x) / coefMult
    const dy = object.decY + (at.y - last.y) / coefMult
    if (object.estDeNature(NTtPoint)) object.decaleNom(within(dx, -180, 90), within(dy, -180, 90))
    else this.slideName(object as CDroite, at, dx, dy)
    this.last = at
    follow(app.listePr, this.shown)
    if (!app.options.useLens) return
    this.lens ??= new Lens(app.svg)
    this.lens.moveTo(at)
  }

  /** The name of a line goes along it with the pointer, and stays near it. */
  private slideName(line: CDroite, { x, y }: Position, dx: number, dy: number): void {
    const foot = { x: 0, y: 0 }
    orthogonalProjection(x, y, line.point_x, line.point_y, line.vect, foot)
    const { xext1, yext1, xext2, yext2 } = line
    // The share of the way from the first end to the second: between 0 and 200, a foot at x 50
    // gives 0.25. A vertical line is measured in y, since its x difference of 0 cannot be a
    // divisor.
    const along =
      xext1 === xext2 ? (foot.y - yext1) / (yext2 - yext1) : (foot.x - xext1) / (xext2 - xext1)
    // The place where the name goes, less the foot, becomes its offset from the new anchor: 100 +
    // 15 - 108 = 7.
    const [nearX, nearY] = [line.xNom + dx - foot.x, line.yNom + dy - foot.y]
    line.decaleNom(within(nearX, -90, 90), within(nearY, -90, 90))
    line.abscisseNom = along
  }

  up(): void {
    this.lens?.remove()
    this.lens = null
    if (this.object === null) return
    this.object = null
    this.app.gestionnaire.recordBeside('CaptNom')
  }

  leave(): void {
    this.up()
  }
}

export const captNom: Tool = {
  name: 'CaptNom',
  id: 33024,
  level: 2,
  at: ['top', 16],
  always: true,
  run(run) {
    run.app.indication('indCaptNom')
    return run.hold(new CaptureNameMode(run.app))
  },
}
