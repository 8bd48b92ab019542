import { beforeAll } from 'vitest'
import { userEvent } from 'vitest/browser'

// Each test file has a new frame in the same page, and now and then the browser loses the first press in it.
beforeAll(async () => {
  const button = document.createElement('button')
  button.textContent = 'first'
  let isHeard = false
  button.addEventListener('click', () => {
    isHeard = true
  })
  document.body.append(button)
  while (!isHeard) await userEvent.click(button)
  button.remove()
})
