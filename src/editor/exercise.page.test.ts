import { afterEach, expect, test } from 'vitest'
import { nameError } from '../dialogs/naming'
import { ObjectNatures } from '../kernel/base/kinds'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { CMilieu } from '../objects/geometry/derivedPoints'
import { CMacroApparition } from '../objects/macros/showMacros'
import { CCommentaire } from '../objects/texts/CCommentaire'
import { Recipe } from '../player/figures/Recipe'
import { kvxLoad, type LoadOptions } from '../player/kvxLoad'
import { saveFigure } from './files'
import type { KvxApp } from './KvxApp'
import { newFigure } from './newFigure'
import type { EditorResult } from './options'

const { NSegment, NCercle } = ObjectNatures

type Place = readonly [number, number]

const [a, b, middle, elsewhere]: readonly Place[] = [
  [200, 200],
  [400, 200],
  [300, 200],
  [300, 320],
]

let container: HTMLElement
let app: KvxApp

/** Two points; the one between them, hidden, is to be constructed and called M. */
function exercise(): string {
  const r = new Recipe()
  const [point1, point2] = [r.point(...a, { nom: 'A' }), r.point(...b, { nom: 'B' })]
  const target = r.add(CMilieu, { point1, point2, nom: 'M', masque: true })
  const text = { chaineCommentaire: 'Construct M', xNom: 300, yNom: 40 }
  r.add(CCommentaire, text)
  r.add(CMacroApparition, {
    ...{ intitule: '#Solution#', commentaireMacro: '#Enonce#cercle', xNom: 20, yNom: 20 },
    listeAssociee: [target],
  })
  return r.code()
}

async function open(options: LoadOptions): Promise<void> {
  container?.remove()
  container = document.createElement('div')
  document.body.append(container)
  const size = { width: 800, height: 600, idSvg: 'figure' }
  app = (await kvxLoad(container, size, {
    language: 'en',
    avertOnSave: false,
    ...options,
  })) as KvxApp
}

afterEach(() => container.remove())

const settled = async () => {
  await new Promise(resolve => setTimeout(resolve))
  await app.ready()
}

async function use(tool: string, ...places: readonly Place[]): Promise<void> {
  app.selectTool(tool)
  await settled()
  const { left, top } = app.svg.getBoundingClientRect()
  for (const [x, y] of places) {
    for (const type of ['pointermove', 'pointerdown', 'pointerup']) {
      const at = { clientX: left + x, clientY: top + y, isPrimary: true, bubbles: true }
      app.svg.dispatchEvent(new PointerEvent(type, { ...at, pointerType: 'mouse', pointerId: 1 }))
    }
    await settled()
  }
}

const last = () => app.listePr.col.at(-1) as CElementGraphique

test('a pupil constructs what the teacher has hidden, undoes, and goes on with the stored answer', async () => {
  await open({ fig: exercise() })
  const { nbObjInit } = app.getResult()
  await newFigure(app)
  expect(nameError(app.listePr, app.listePr.col[1] as CElementGraphique, 'M')).toBeNull()
  expect([app.offers({ name: 'Open' } as never), app.getResult().score]).toEqual([false, 0])

  // The solution can neither be shown nor designated, and what was given cannot go.
  app.selectTool('Rideau')
  await use('Sup', a, middle)
  await use('Milieu', a, b)
  expect(app.listePr.longueur()).toBe(nbObjInit + 1)
  expect(app.getResult().score).toBe(0)
  app.nomme(last(), 'M')
  app.recordBeside('Nommer')
  expect(app.getResult()).toMatchObject({ score: 1, nbObjInit })
  app.annule()
  app.annule()
  await settled()
  expect(app.svg.lastElementChild?.textContent).toBe('Construct M')
  expect([NSegment, NCercle].map(kind => kind.isOfNature(app.natPourImages()))).toEqual([
    false,
    true,
  ])
  expect(app.getResult().score).toBe(0)
  await use('PtLib', middle)
  app.nomme(last(), 'M')
  app.recordBeside('Nommer')
  const byEye = app.getResult()
  expect(byEye.score).toBe(0)

  await open({ fig: byEye.fig, resultatContenu: byEye })
  expect(app.getResult()).toEqual(byEye)
  await use('Sup', middle)
  expect(app.listePr.longueur()).toBe(nbObjInit)
  await use('Milieu', a, b)
  app.nomme(last(), 'M')
  expect(app.getResult()).toMatchObject({ score: 1, nbObjInit })

  // For the correction, the host page shows the solution.
  app.annule()
  await settled()
  app.activateForCor()
  expect([...container.querySelectorAll('.top .kvxTool:not([hidden])')]).toHaveLength(1)
  const target = app.listePr.col.find(object => object instanceof CMilieu) as CElementGraphique
  expect(target.hasgElement).toBe(false)
  app.executeMacro('#Solution#')
  await settled()
  expect([target.hasgElement, target.g?.isConnected]).toEqual([true, true])
})

test('a teacher has all tools, and whoever saves is told what is missing', async () => {
  await open({ fig: exercise(), editionConstruction: true })
  expect(app.offers({ name: 'Open', id: -1 } as never)).toBe(true)
  expect(app.getResult()).not.toHaveProperty('score')

  const saved: EditorResult[] = []
  const functionOnSave = (result: EditorResult) => saved.push(result)
  await open({ fig: exercise(), preview: true, avertOnSave: true, functionOnSave })
  const save = async () => {
    const done = saveFigure(app)
    await settled()
    const dialog = app.dialogs.querySelector('dialog')
    const text = dialog?.querySelector('p')?.textContent
    dialog?.querySelector<HTMLElement>('footer button, button')?.click()
    await done
    return text
  }
  expect(await save()).toContain('No object')
  await use('PtLib', elsewhere)
  expect(await save()).toMatch(/named : M$/)
  app.nomme(last(), 'M')
  expect(await save()).toContain('not been solved')
  expect(saved.map(({ score }) => score)).toEqual([0])
})

test('the protocol goes back and forth, changes objects, and leaves the figure as it was', async () => {
  const r = new Recipe()
  const [point1, point2] = [r.point(...a), r.point(...b, { nom: 'B' })]
  r.add(CMilieu, { point1, point2 })
  r.point(...elsewhere, { nom: 'H', masque: true })
  await open({ fig: r.code() })
  const before = app.getBase64Code()
  const press = async (label: string) => {
    container.querySelector<HTMLElement>(`.protocol [aria-label="${label}"]`)?.click()
    await settled()
  }
  const drawn = () =>
    (app.listePr.col as CElementGraphique[])
      .filter(({ g }) => g instanceof Element && getComputedStyle(g).visibility === 'visible')
      .map(({ className }) => className)
  await use('Protocole')
  expect(drawn()).toHaveLength(4)
  for (const label of ['First object', 'Previous object']) await press(label)
  expect(drawn()).toEqual([])
  for (let n = 0; n < 3; n++) await press('Next object')
  expect(drawn()).toEqual(['CPointBase', 'CPointBase', 'CMilieu'])
  expect(container.querySelector('.protocol .words')?.textContent).toMatch(/midpoint/)
  expect(app.getBase64Code()).toBe(before)

  await press('Remove')
  expect(app.listePr.col.some(object => object instanceof CMilieu)).toBe(false)
  expect(container.querySelectorAll('.protocol option')).toHaveLength(4)
  await press('Close')
  expect(container.querySelector('.protocol')).toBeNull()
  app.annule()
  await settled()
  expect(app.getBase64Code()).toBe(before)
  expect(drawn()).toHaveLength(4)

  // A change beside the protocol leaves it, and nothing of it.
  await use('Protocole')
  await press('First object')
  app.activeOutilCapt()
  await settled()
  expect([drawn().length, app.getBase64Code()]).toEqual([4, before])
})
