import { queueFlush } from '../state/flush-queue.ts'
import type { Store } from '../state/store.ts'

/** Tells whether a disabled fieldset disables the element: at first, and whenever that changes. */
export function watchFieldsetDisabled(element: Element, callback: (disabled: boolean) => void): () => void {
  let last: boolean | undefined
  let hasStopped = false
  let observer: MutationObserver | undefined
  const check = () => {
    if (hasStopped) return
    const fieldsets = fieldsetsAround(element)
    observer?.disconnect()
    const outermost = fieldsets.at(-1)
    if (outermost && typeof MutationObserver !== 'undefined') {
      observer ??= new MutationObserver(check)
      for (let node = element.parentElement; node; node = node === outermost ? null : node.parentElement) {
        observer.observe(node, { childList: true, attributeFilter: ['disabled'] })
      }
    }
    const disabled = fieldsets.some(fieldset => fieldset.disabled && !legendOf(fieldset)?.contains(element))
    if (disabled === last) return
    last = disabled
    callback(disabled)
  }
  if (element.isConnected) check()
  else queueFlush(check)
  return () => {
    hasStopped = true
    observer?.disconnect()
  }
}

/** Keeps `formDisabled` in step with the fieldsets around the element. */
export const watchFormDisabled = (element: Element, store: Store<{ formDisabled: boolean }>) =>
  watchFieldsetDisabled(element, formDisabled => store.set({ formDisabled }))

function fieldsetsAround(element: Element): readonly HTMLFieldSetElement[] {
  const fieldsets: HTMLFieldSetElement[] = []
  let fieldset = element.parentElement?.closest('fieldset')
  while (fieldset) {
    fieldsets.push(fieldset)
    fieldset = fieldset.parentElement?.closest('fieldset')
  }
  return fieldsets
}

/** What stands in it stays usable, such as the checkbox that enables the fieldset. */
const legendOf = (fieldset: Element) => [...fieldset.children].find(child => child.localName === 'legend')
