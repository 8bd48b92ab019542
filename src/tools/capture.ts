import type { KvxApp } from '../editor/KvxApp'
import { NatureMask, ObjectNatures } from '../kernel/base/kinds'
import type { Position } from '../kernel/base/values'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { procheDePourCapture } from '../kernel/model/hitTest'
import { redessine } from '../kernel/model/listDisplay'
import { ProximityInfo } from '../kernel/model/ProximityInfo'
import type { CMarqueAngleAncetre } from '../objects/display/angleMarks'
import type { CPt } from '../objects/geometry/points'
import type { CMacro } from '../objects/macros/CMacro'
import { pressAilleurs, pressAttendu, pressSurMacro } from '../objects/macros/press'
import type { CAffLiePt } from '../objects/texts/CAffLiePt'
import { PointDrag } from '../player/drag'
import { Lens } from '../player/lens'
import type { Pointer, PointerMode } from './PointerMode'
import type { Tool } from './Tool'

const { NPointMobile, NMarqueAngle, NAffLieAPoint, NMacro, NObjNommable } = ObjectNatures

/** Something on its way with the pointer. */
interface Drag {
  moveTo(at: Position): void
}

/** What follows an object that is dragged: itself, and all that depends on it. */
function followers(object: CElementGraphique): () => void {
  const list = object.listeProprietaire
  const objects: readonly CElementBase[] = list.dependantsPourCapture(object)
  return () => {
    list.recalcule(objects, false)
    redessine(list, objects)
  }
}

function dragMark(mark: CMarqueAngleAncetre): Drag {
  const follow = followers(mark)
  return {
    moveTo({ x, y }) {
      const radius = Math.hypot(x - mark.centreX, y - mark.centreY)
      if (radius <= 3) return
      mark.rayon = radius
      follow()
    },
  }
}

/** A free text moves; one at a point changes its distance from it. */
function dragText(object: CElementGraphique, from: Position): Drag {
  const follow = followers(object)
  const { xNom, yNom, decX, decY } = object
  const free = object.estDeNature(NAffLieAPoint) && (object as CAffLiePt).pointLie === null
  return {
    moveTo({ x, y }) {
      const [dx, dy] = [x - from.x, y - from.y]
      if (free) object.placeNom(xNom + dx, yNom + dy)
      else object.decaleNom(decX + dx, decY + dy)
      follow()
    },
  }
}

function dragFigure(app: KvxApp, from: Position): Drag {
  let last = from
  return {
    moveTo(at) {
      if (!app.listePr.translateDe(at.x - last.x, at.y - last.y)) return
      last = at
      app.listePr.recalcule(app.listePr.col, false)
      redessine(app.listePr, app.listePr.col)
    },
  }
}

function dragOf(object: CElementGraphique, from: Position): Drag {
  if (object.estDeNature(NPointMobile)) return new PointDrag(object as CPt)
  if (object.estDeNature(NMarqueAngle)) return dragMark(object as CMarqueAngleAncetre)
  return dragText(object, from)
}

/** The pointer takes hold of points, texts, marks and buttons, or of the figure itself. */
class CaptureMode implements PointerMode {
  private readonly app: KvxApp
  private readonly near = new ProximityInfo()
  private drag: Drag | null = null
  private lens: Lens | null = null
  /** The button under the pointer since its press: without a move it is released as a click. */
  private pressed: CMacro | null = null

  constructor(app: KvxApp) {
    this.app = app
  }

  /** What the figure lets be moved. */
  private get kinds(): NatureMask {
    const { doc } = this.app
    const kinds: NatureMask[] = [NPointMobile, NMacro]
    if (!doc.marquesAnglesFigees) kinds.push(NMarqueAngle)
    if (!doc.affichagesFiges) kinds.push(NAffLieAPoint)
    return NatureMask.or(...kinds)
  }

  private find({ at, device }: Pointer): CElementGraphique | null {
    const { near, app } = this
    const options = { pointsFirst: true, device }
    procheDePourCapture(app.listePr, this.kinds, at, near, options)
    return near.dernierPointVoisin ?? near.dernierVoisin()
  }

  down(pointer: Pointer): void {
    const { app } = this
    const { listePr: list } = app
    if (pressAttendu(list)) return
    const object = this.find(pointer)
    if (object === null) {
      pressAilleurs(list)
      if (app.options.translatable && list.macroEnCours === null)
        this.drag = dragFigure(app, pointer.at)
      return
    }
    this.pressed = object.estDeNature(NMacro) ? (object as CMacro) : null
    if (object.fixed) return
    this.drag = dragOf(object, pointer.at)
    if (app.options.useLens && app.doc.svg && object.estDeNature(NPointMobile))
      this.lens = new Lens(app.doc.svg)
    this.lens?.moveTo(pointer.at)
  }

  move(pointer: Pointer): void {
    if (this.drag === null) {
      const over = this.find(pointer)
      this.app.setCursor(over === null ? 'default' : 'grab')
      return
    }
    this.app.setCursor('grabbing')
    this.pressed = null
    this.drag.moveTo(pointer.at)
    this.lens?.moveTo(pointer.at)
  }

  up(): void {
    this.lens?.remove()
    this.lens = null
    const { pressed } = this
    this.pressed = null
    if (pressed !== null) {
      this.drag = null
      pressSurMacro(pressed)
      return
    }
    if (this.drag === null) return
    this.drag = null
    this.app.setCursor('default')
    this.app.gestionnaire.enregistreFigureEnCours('Capt')
  }

  leave(): void {
    this.up()
  }
}

export const capt: Tool = {
  name: 'Capt',
  id: 33023,
  always: true,
  run(run) {
    run.app.indication('indCapt')
    return run.hold(new CaptureMode(run.app))
  },
}

/** The pointer moves the names of points and lines. */
class CaptureNameMode implements PointerMode {
  private readonly app: KvxApp
  private object: CElementGraphique | null = null
  private last: Position = { x: 0, y: 0 }

  constructor(app: KvxApp) {
    this.app = app
  }

  private find({ at, device }: Pointer): CElementGraphique | null {
    const reach = device === 'touch' ? 32 : 16
    const found = this.app.listePr.col.find(each => {
      const object = each as CElementGraphique
      if (!object.estDeNature(NObjNommable) || object.masque || object.nomMasque) return false
      return object.nom !== '' && object.distanceNom(at.x, at.y, reach) === 0
    })
    return (found as CElementGraphique | undefined) ?? null
  }

  down(pointer: Pointer): void {
    this.object = this.find(pointer)
    this.last = pointer.at
  }

  move(pointer: Pointer): void {
    const { object, last } = this
    if (object === null) {
      this.app.setCursor(this.find(pointer) === null ? 'default' : 'grab')
      return
    }
    const { x, y } = pointer.at
    object.decaleNom(object.decX + x - last.x, object.decY + y - last.y)
    this.last = pointer.at
    redessine(object.listeProprietaire, [object])
  }

  up(): void {
    if (this.object === null) return
    this.object = null
    this.app.gestionnaire.enregistreFigureEnCours('CaptNom')
  }

  leave(): void {
    this.up()
  }
}

export const captNom: Tool = {
  name: 'CaptNom',
  id: 33024,
  always: true,
  run(run) {
    run.app.indication('indCaptNom')
    return run.hold(new CaptureNameMode(run.app))
  },
}
