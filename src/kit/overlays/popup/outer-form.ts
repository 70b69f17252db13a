import { deepActiveElement } from '#kit/core/input/page.ts'

/**
 * Keeps the form that a popup stands in from being submitted out of the popup. To the browser, the search of a picker is one
 * more field of the message beside it.
 */
export function shieldOuterForm(popup: HTMLElement): () => void {
  const { ownerDocument: document } = popup
  const refuse = (event: Event) => {
    const { target: form } = event
    if (!(form instanceof HTMLFormElement) || form === popup || !form.contains(popup)) return
    if (!popup.contains(deepActiveElement(document))) return
    event.preventDefault()
    event.stopImmediatePropagation()
  }
  document.addEventListener('submit', refuse, true)
  return () => document.removeEventListener('submit', refuse, true)
}
