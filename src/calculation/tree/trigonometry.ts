const turn = 2 * Math.PI

/**
 * An angle brought into [0, 2π) before the platform's function sees it, so that large angles give
 * the same digits everywhere. Next to 0 a turn more would take theirs from negative ones.
 */
const reduced = (x: number) => (x > -1e-3 && x < turn ? x : x - Math.floor(x / turn) * turn)

export const sinus = (x: number): number => Math.sin(reduced(x))
export const cosinus = (x: number): number => Math.cos(reduced(x))
export const tangente = (x: number): number => Math.tan(reduced(x))
