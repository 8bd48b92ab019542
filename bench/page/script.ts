/*
 * Times 5,000 points added to one figure against 500 added to each of ten figures. The number of
 * points is the same, so the ratio shows what a larger figure costs per point.
 */
import { kvxLoad } from '../../src/player/kvxLoad'
import type { ScriptedPlayer } from '../../src/player/scripting'

/** Milliseconds until a program has made and shown some points in a figure of its own. */
async function timeOf(points: number): Promise<number> {
  const place = document.createElement('div')
  document.body.append(place)
  const options = { isEditable: false, loadApi: true, figRef: 'figVide' } as const
  const app = (await kvxLoad(place, { width: 900, height: 600 }, options)) as ScriptedPlayer
  // The clock starts once the player is loaded, so loading is not counted.
  const start = performance.now()
  // Rows of 100, 9 apart: no two points share a place.
  for (let i = 0; i < points; i++) app.addFreePoint(9 * (i % 100), i / 10)
  await app.ready()
  const time = performance.now() - start
  place.remove()
  return time
}

/**
 * Sorts the list in place; of seven times it takes the fourth.
 */
const median = (times: number[]) => times.sort((a, b) => a - b)[Math.floor(times.length / 2)]

export default async () => {
  const [one, ten]: number[][] = [[], []]
  for (let round = 0; round < 7; round++) {
    one.push(await timeOf(5000))
    let time = 0
    // The ten run one after another, and their times are added up.
    for (let figure = 0; figure < 10; figure++) time += await timeOf(500)
    ten.push(time)
  }
  return { figure: median(one), hand: median(ten) }
}
