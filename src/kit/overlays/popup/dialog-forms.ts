import { topmostLayerOf } from '#kit/behaviours/layer-stack.ts'
import type { Layer } from '#kit/behaviours/layer.ts'

/** Tells when a form in the popup with the method "dialog" is submitted, with the value of the button that did it. */
export function watchDialogForms(
  layer: Layer,
  onSubmit: (event: Event, value: string | undefined) => void,
): () => void {
  const { ownerDocument: document } = layer.el
  const listener = (event: SubmitEvent) => {
    const { target: form, submitter } = event
    if (event.defaultPrevented || !(form instanceof HTMLFormElement) || topmostLayerOf(form) !== layer) return
    const method = submitter?.getAttribute('formmethod') ?? form.getAttribute('method')
    if (method?.toLowerCase() !== 'dialog') return
    event.preventDefault()
    onSubmit(event, submitter?.getAttribute('value') || undefined)
  }
  // Here the page's own handlers have had their say.
  document.addEventListener('submit', listener)
  return () => document.removeEventListener('submit', listener)
}
