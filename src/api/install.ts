import type { KvxApp } from '../editor/KvxApp'
import { createSvgElement, pageDocument } from '../kernel/base/dom'
import type { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import { installHooks } from '../kernel/hooks'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { eraseDrawings } from '../kernel/model/listDisplay'
import { frameFigures } from '../player/figures/frames'
import type { KvxAppLecteur } from '../player/KvxAppLecteur'
import type { Operation } from './operation'
import { operations } from './operations'
import { Scene, type Scripted } from './Scene'

type Host = (KvxApp | KvxAppLecteur) & Scripted

const isEditor = (app: Host): app is KvxApp & Scripted => 'gestionnaire' in app

interface SetFig {
  readonly container?: HTMLElement
  readonly id?: string
  readonly fig?: string
  readonly width?: number
  readonly height?: number
  readonly removeAllDoc?: boolean
}

/**
 * The element that shows a figure, or the one that has come in its place. Another one of that id can stand
 * before it, as where a carousel copies its slides.
 */
const elementOf = ({ svg, idDoc }: CKorvantixDoc) =>
  svg?.isConnected ? svg : (pageDocument.getElementById(idDoc) as SVGElement | null)

/** Has the operations of a player work on one of its figures. */
function setApiDoc(app: Host, idDoc?: string): void {
  if (isEditor(app)) {
    console.error(new Error('setApiDoc is only for the player, not for an editor’s KvxAppApi'))
    return
  }
  const doc = idDoc === undefined ? app.docs[0] : app.getDoc(idDoc)
  if (!doc) throw new Error(idDoc === undefined ? 'No doc' : `No doc with id ${idDoc}`)
  app.svgApi = elementOf(doc)
  if (app.svgApi === null) throw new Error(`Aucun svg #${doc.idDoc}`)
  app.listApi = doc.listePr
}

/** A page id that nothing has. */
function freeId(): string {
  let n = 1
  while (pageDocument.getElementById(`svgKvx${n}`)) n++
  return `svgKvx${n}`
}

/** The element for a figure of a player: the one that shows it, or a new one. */
function elementFor(app: KvxAppLecteur, { container, id, width, height }: SetFig): SVGElement {
  const known = id === undefined ? null : app.getDoc(id)
  const there = known && elementOf(known)
  if (there) {
    // A figure that ends gives its element back as high as that was.
    app.removeDoc(known.idDoc)
    if (width) there.setAttribute('width', String(width))
    if (height) there.setAttribute('height', String(height))
    return there
  }
  if (known)
    console.error(
      new Error(`Le doc #${id} était bien référencé dans le lecteur mais le svg a disparu du DOM`),
    )
  if (!container)
    throw new Error('You must provide a container if you don’t give the id of an existing svg')
  const svg = createSvgElement('svg', {
    id: id ?? freeId(),
    width: width ?? 500,
    height: height ?? 300,
  })
  container.append(svg)
  return svg
}

/** Puts another figure in the place of the present one, or adds it to a player. */
async function setFig(app: Host, given: SetFig = {}): Promise<unknown> {
  const fig = given.fig ?? frameFigures.empty().code()
  stopTimer(app)
  if (isEditor(app)) {
    app.ouvreCode(fig, { given: true, random: true })
    return app.ready()
  }
  // What cannot be read is found out while the old figure is still there.
  app.createList(fig)
  const svg = elementFor(app, given)
  if (given.removeAllDoc) app.removeAllDoc()
  app.addDoc(svg.id, fig, true, true, svg)
  setApiDoc(app, svg.id)
  app.calculateFirstTime(svg.id, true)
  return app.display(svg.id)
}

/** Draws the whole figure anew. */
async function reDisplay(app: Host): Promise<unknown> {
  const doc = app.listApi?.documentProprietaire
  if (!doc) throw new Error('No doc')
  if (!isEditor(app)) return app.display(doc.idDoc)
  eraseDrawings(doc.listePr, doc.listePr.col)
  return app.display()
}

function stopTimer(app: Scripted): void {
  clearInterval(app.timerKvxApi ?? undefined)
  app.timerKvxApi = null
}

/** Who drives a figure. */
const hosts = new WeakMap<CListeObjets, Host>()

installHooks({
  callOperation(name, object, ...given) {
    const app = hosts.get(object.listeProprietaire) as ScriptedApp | undefined
    if (!app) throw new TypeError(`Write: ${name}(object, …)`)
    app[name as keyof typeof operations](object, ...given)
  },
})

/** What would pull the ground from under a tool that has begun something. */
const disturbing = /^(delete|reclass|setLinkPoint|removePointLink)/

/** Runs an operation on the bound figure. */
function call(app: Host, name: string, operation: Operation, given: unknown[], waits: boolean) {
  if (app.listApi === null) {
    setApiDoc(app)
    throw new Error('You must call setApiDoc(idDoc) before using the API methods of the player')
  }
  hosts.set(app.listApi, app)
  operation.needs?.(app.listApi)
  if (isEditor(app) && disturbing.test(name)) app.abandonne()
  const scene = new Scene(app, app.listApi)
  const result = operation.run(scene, given)
  if (isEditor(app) && !name.startsWith('get')) app.gestionnaire.recordSoon('apiCodeExec')
  if (operation.gives !== 'drawn') return result
  const made = [result as CElementBase | readonly CElementBase[]].flat()
  const added = made.filter(object => !scene.list.contains(object))
  if (added.length > 0) scene.show(added)
  if (waits) return scene.shown.then(() => result)
  scene.shown.catch(console.error)
  return result
}

/** The operations that choose the figure for all others. */
const ofTheHost = { setApiDoc, setFig, reDisplay }

// biome-ignore lint/suspicious/noExplicitAny: scripts pass what they like
type Callable<T> = { readonly [K in keyof T]: (...given: any[]) => any }

/** What scripts see of an editor or player. */
export type ScriptedApp = Scripted & Callable<typeof operations & typeof ofTheHost>

interface ApiOptions {
  /** What is drawn is returned when it can be seen. */
  readonly isPromiseMode?: boolean
}

/** Lets scripts drive an editor or a player: each operation becomes a function of its own. */
export function addApi(
  target: KvxApp | KvxAppLecteur,
  { isPromiseMode = false }: ApiOptions = {},
): ScriptedApp {
  const app = Object.assign(target, { timerKvxApi: null }) as Host
  if (isEditor(app))
    // The list changes with each undo.
    Object.defineProperties(app, {
      listApi: { get: () => app.listePr },
      svgApi: { get: () => app.svg },
    })
  else Object.assign(app, { listApi: null, svgApi: null })
  const install = (name: string, value: unknown) =>
    Object.defineProperty(app, name, { value, configurable: true, writable: true })
  for (const [name, operation] of Object.entries<Operation>(operations))
    install(name, (...given: unknown[]) => call(app, name, operation, given, isPromiseMode))
  for (const [name, act] of Object.entries(ofTheHost))
    install(name, (given: never) => (act as (app: Host, given: never) => unknown)(app, given))
  return app as unknown as ScriptedApp
}
