import { queueFlush } from '../state/flush-queue.ts'

/** Fields in which Enter submits the form only when it has no other one. */
const TEXT_LIKE = new Set('text search url tel email password date month week time datetime-local number'.split(' '))

/** Submits the form as Enter in a native field does: by its submit button, or without one when it has a single field. */
export function implicitSubmit(form: HTMLFormElement) {
  const root = form.getRootNode()
  if (!(root instanceof Document || root instanceof ShadowRoot)) return
  const buttons = root.querySelectorAll<HTMLButtonElement | HTMLInputElement>('button, input')
  const submit = [...buttons].find(({ type, form: owner }) => owner === form && (type === 'submit' || type === 'image'))
  if (submit) {
    if (!submit.matches(':disabled')) submit.click()
    return
  }
  const fields = [...form.elements].filter(field => field instanceof HTMLInputElement && TEXT_LIKE.has(field.type))
  if (fields.length <= 1) form.requestSubmit()
}

/** Tells listeners on native events that the value changed, at the end of the turn. */
export function dispatchInputEvents(element: Element, kinds: readonly ('input' | 'change')[] = ['input', 'change']) {
  queueFlush(() => {
    if (!element.isConnected) return
    if (kinds.includes('input')) element.dispatchEvent(new Event('input', { bubbles: true, composed: true }))
    if (kinds.includes('change')) element.dispatchEvent(new Event('change', { bubbles: true }))
  })
}
