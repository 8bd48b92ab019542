import type { Bridge } from '../../src/editor/messages'

/** What the window itself wants to know of its page. */
export const resized = 'resized'

/**
 * Runs in the editor's page before its own scripts, and knows nothing but its arguments: the function
 * that takes messages, and the name of the window's own.
 */
export function bridge(post: string, resized: string): void {
  const page = globalThis as unknown as Record<string, (message: string) => void> & {
    ipc: Bridge
    kvxDropped: File | undefined
  }
  const tell = page[post]
  const send = (...message: readonly unknown[]) => tell(JSON.stringify(message))
  page.ipc = { send }
  /** Before the page, which keeps some events to itself. */
  const on = <K extends keyof WindowEventMap>(type: K, act: (event: WindowEventMap[K]) => void) =>
    addEventListener(type, act, true)

  // Keys of a browser have no place here: none may load the page again, or open another, or its tools.
  // What moves within a text and changes it stays, and so does F11.
  on('keydown', event => {
    const { key, code, keyCode, ctrlKey, metaKey, altKey, shiftKey } = event
    // To a browser a key is the same letter in every script. What AltGr types stays.
    // Choosing what a field proposes sends an event that has no key.
    const isLetter = /^Key/.test(code) && !(ctrlKey && altKey)
    const sign = isLetter ? String.fromCharCode(keyCode) : key
    const withCommand = shiftKey ? /^([a-uwxy]|delete)$/i : /^[ntrouspjhdgf]$/i
    if (
      /^f([1-9]|10|12)$/i.test(key) ||
      (shiftKey && key === 'Escape') ||
      ((ctrlKey || metaKey) && withCommand.test(sign))
    )
      event.preventDefault()
  })
  on('contextmenu', event => {
    if (!(event.target as Element).matches('input, textarea')) event.preventDefault()
  })
  // A file or a link would take the place of the editor.
  on('dragover', event => event.preventDefault())
  on('drop', event => {
    event.preventDefault()
    // One that falls on a question is not opened, and the question may be about the one before.
    if (!document.querySelector('dialog[open]')) page.kvxDropped = event.dataTransfer?.files[0]
  })
  on('click', event => {
    const link = (event.target as Element).closest('a')
    if (link && !link.hasAttribute('download')) link.setAttribute('target', '_blank')
  })
  on('resize', () => send(resized))
  // The program decides when the page goes.
  on('beforeunload', event => event.preventDefault())
}
