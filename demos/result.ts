import type { LoadCallback } from '../src/player/kvxLoad'

/** What the pages do at the end of a load that they follow by a callback. */
export const showResult: LoadCallback = (error, app) => {
  if (error) {
    console.error(error)
    alert(error)
  } else console.log('chargement ok, app :', app)
}

/** Adds an error to those of the page. */
export function showError(error: unknown): void {
  console.error(error)
  const line = document.createElement('p')
  line.textContent = String(error)
  line.addEventListener('click', () => line.remove())
  document.getElementById('errors')?.append(line)
}
