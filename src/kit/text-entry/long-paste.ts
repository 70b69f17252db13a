import type { TextField } from './text-control.ts'

const PASTES = new Set(['insertFromPaste', 'insertFromDrop'])

/**
 * Keeps the whole of a pasted text: the browser would cut it at the field's limit without a word. Afterwards it calls the
 * field too long, so that forms aren't sent, and takes nothing more until the text is shortened.
 */
export function keepLongPastes(field: TextField): () => void {
  const listening = new AbortController()
  const { signal } = listening
  let lifted: string | undefined
  const restore = () => {
    if (lifted !== undefined) field.setAttribute('maxlength', lifted)
    lifted = undefined
  }
  const lift = (event: Event) => {
    const limit = field.getAttribute('maxlength')
    if (limit === null || !(event instanceof InputEvent) || !PASTES.has(event.inputType)) return
    lifted = limit
    field.removeAttribute('maxlength')
    setTimeout(() => {
      restore() // also after a paste that came to nothing
      if (field.validity.tooLong) field.reportValidity()
    })
  }
  field.addEventListener('beforeinput', lift, { signal })
  field.addEventListener('input', restore, { capture: true, signal })
  return () => listening.abort()
}
