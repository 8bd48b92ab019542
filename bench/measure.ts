/** Median time of a call, in nanoseconds, over several rounds after a warm-up. */
export function timeOf(work: () => void, calls: number): number {
  for (let i = 0; i < calls / 4; i++) work()
  const rounds: number[] = []
  for (let round = 0; round < 9; round++) {
    const start = performance.now()
    for (let i = 0; i < calls; i++) work()
    rounds.push(((performance.now() - start) * 1e6) / calls)
  }
  return rounds.sort((a, b) => a - b)[4]
}

/** Prints how much longer something takes than its measure; machines differ, ratios hardly. */
export function ratio(title: string, time: number, measure: number, target: number): void {
  const value = time / measure
  const mark = value <= target ? ' ' : '!'
  console.log(`${mark} ${title.padEnd(72)} ${value.toFixed(2).padStart(6)} × (target ${target})`)
}
