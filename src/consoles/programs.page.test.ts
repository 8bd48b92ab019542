import { afterEach, expect, test, vi } from 'vitest'
import { codeOf, type ProgramName, programs } from '../../demos/programs'
import { kvxLoad } from '../player/kvxLoad'
import type { ScriptedPlayer } from '../player/scripting'

const container = document.createElement('div')
document.body.append(container)
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

async function figureOf(
  options: { javascriptCode: string } | { pythonCode: string },
  figRef: string,
) {
  const all = { ...options, figRef, language: 'fr', hideCommands: true, isEditable: false } as const
  const app = (await kvxLoad(container, { width: 800, height: 600 }, all)) as ScriptedPlayer
  await app.ready()
  return app.getBase64Code()
}

test.each(Object.keys(programs) as ProgramName[])(
  'the program %s draws the same figure in both languages',
  async name => {
    vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 0, 5, 10, 8, 30) })
    // A curve begins with a point anywhere on its axis.
    vi.spyOn(Math, 'random').mockReturnValue(0.3)
    const error = vi.spyOn(console, 'error')
    const warn = vi.spyOn(console, 'warn')
    const [, figRef] = programs[name]
    const byJavascript = await figureOf({ javascriptCode: await codeOf(name, 'js') }, figRef)
    const byPython = await figureOf({ pythonCode: await codeOf(name, 'py') }, figRef)
    expect(error).not.toHaveBeenCalled()
    expect(warn).not.toHaveBeenCalled()
    expect(byPython).toBe(byJavascript)
  },
)
