/*
 * Provides two tools that work through a pointer mode: one drags the whole figure, the other
 * presses buttons in it. Each `run` shows a hint and hands a new mode to `run.hold`, and the
 * mode's methods then answer the pointer. A drag lives in `drag` from `down` to `up`, and the
 * press mode reuses one `ProximityInfo` for its searches.
 */
import type { KvxApp } from '../editor/KvxApp'
import { procheDe } from '../kernel/model/hitTest'
import { ProximityInfo } from '../kernel/model/ProximityInfo'
import type { CMacro } from '../objects/macros/CMacro'
import { pressAilleurs, pressAttendu, pressSurMacro } from '../objects/macros/press'
import { type Drag, dragFigure } from '../player/drag'
import { aButton } from './kinds'
import type { Pointer, PointerMode } from './PointerMode'
import type { Tool } from './Tool'

/** The pointer takes the whole figure along. */
class MoveFigureMode implements PointerMode {
  private readonly app: KvxApp
  private drag: Drag | null = null

  constructor(app: KvxApp) {
    this.app = app
    app.setCursor('grab')
  }

  get drags(): boolean {
    return this.drag !== null
  }

  down({ at }: Pointer): void {
    this.drag = dragFigure(this.app.listePr, at)
    this.app.setCursor('grabbing')
  }

  move({ at }: Pointer): void {
    this.drag?.moveTo(at)
  }

  /**
   * Without a drag there is nothing to end. A drag that ends exactly where it began is not
   * recorded.
   */
  up({ at, from }: Pointer): void {
    if (this.drag === null) return
    this.drag = null
    this.app.setCursor('grab')
    if (at.x !== from.x || at.y !== from.y) this.app.gestionnaire.recordBeside('TranslationFigure')
  }
}

export const translationFigure: Tool = {
  name: 'TranslationFigure',
  id: 32022,
  level: 0,
  at: ['top', 11],
  // Where the capture tool does the same there is no need for it.
  wanted: app => !app.options.translatable,
  run(run) {
    run.app.indication('indTransFig', run.tool.name)
    return run.hold(new MoveFigureMode(run.app))
  },
}

/** Buttons of the figure are pressed, whatever lies above them; what runs may wait for any press. */
class PressMode implements PointerMode {
  private readonly app: KvxApp
  private readonly near = new ProximityInfo()

  constructor(app: KvxApp) {
    this.app = app
  }

  /**
   * The search leaves its result in `near`, so it has to run before the first object is read from
   * there.
   */
  private find({ at, reach }: Pointer): CMacro | undefined {
    procheDe(this.app.listePr, aButton.mask, at, this.near, { reach })
    return this.near.objets()[0] as CMacro | undefined
  }

  move(pointer: Pointer): void {
    this.app.setCursor(this.find(pointer) ? 'pointer' : 'default')
  }

  /**
   * Whatever waits for a press takes it first, even one on a button. A press beside the buttons is
   * still passed on.
   */
  press(pointer: Pointer): void {
    const { listePr: list } = this.app
    if (pressAttendu(list)) return
    const button = this.find(pointer)
    if (button) pressSurMacro(button)
    else pressAilleurs(list)
  }
}

export const executionMacro: Tool = {
  name: 'ExecutionMacro',
  id: 32942,
  level: 0,
  at: ['top', 24],
  run(run) {
    run.app.indication('indMacro', run.tool.name)
    return run.hold(new PressMode(run.app))
  },
}
