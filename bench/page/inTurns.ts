/** Does the work of one move; moves count up from 0. */
type Way = (move: number) => Promise<unknown>

const moves = 20
const rounds = 60

/** Median milliseconds of some moves, for the figure and for its measure, in turns. */
export async function inTurns(
  figure: () => Promise<Way>,
  byHand: () => Way,
): Promise<{ figure: number; hand: number }> {
  const ways = { figure: await figure(), hand: byHand() }
  const times = { figure: [] as number[], hand: [] as number[] }
  for (let round = 0; round < rounds; round++) {
    for (const way of ['figure', 'hand'] as const) {
      // The browser's clock is too coarse for a single move.
      const start = performance.now()
      for (let i = 0; i < moves; i++) await ways[way](round * moves + i)
      times[way].push(performance.now() - start)
    }
    await new Promise(requestAnimationFrame)
  }
  const median = (list: number[]) =>
    list.slice(rounds / 3).sort((a, b) => a - b)[Math.floor(rounds / 3)]
  return { figure: median(times.figure), hand: median(times.hand) }
}
