export type TextField = HTMLInputElement | HTMLTextAreaElement

/** Puts a text in the place of what is selected, as if it had been typed, and the caret within it. */
export function insert(field: TextField, text: string, caret = text.length): void {
  const start = field.selectionStart ?? field.value.length
  field.focus()
  // Only so can the browser take it back with the other typing.
  if (!document.execCommand('insertText', false, text)) {
    field.setRangeText(text)
    field.dispatchEvent(new InputEvent('input', { bubbles: true }))
  }
  field.setSelectionRange(start + caret, start + caret)
}
