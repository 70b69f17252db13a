import { deepActiveElement } from '#kit/core/input/page.ts'
import type { TextRange } from './editor-adapter.ts'
import type { TextField } from './text-control.ts'

/** Replaces a range as typing does: the browser can undo it, and the page's handlers hear of it. */
export function replaceFieldText(field: TextField, { start, end }: TextRange, text: string) {
  const { ownerDocument: document } = field
  if (deepActiveElement(document) !== field) field.focus({ preventScroll: true })
  field.setSelectionRange(start, end)
  if (text === '' && start === end) return
  if (edit(document, text)) return
  field.setRangeText(text, start, end, 'end')
  field.dispatchEvent(new InputEvent('input', { bubbles: true, inputType: 'insertText', data: text }))
}

function edit(document: Document, text: string): boolean {
  try {
    return text === '' ? document.execCommand('delete') : document.execCommand('insertText', false, text)
  } catch {
    return false // The caller edits the field itself.
  }
}
