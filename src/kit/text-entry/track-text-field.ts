import { watchFieldsetDisabled } from '#kit/core/input/fieldset-disabled.ts'
import { onNativeValue } from '#kit/core/input/native-value.ts'
import type { TextField } from './text-control.ts'

type Report = (state: { filled: boolean; disabled: boolean; readOnly: boolean }) => void

/** Reports the state of the text field inside the element, whichever that is. */
export function trackTextField(element: HTMLElement, find: () => TextField | undefined, report: Report): () => void {
  let field: TextField | undefined
  let stop: (() => void) | undefined
  const search = () => {
    const found = find()
    if (found === field) return
    stop?.()
    field = found
    stop = found && watchField(found, report)
  }
  const observer = new MutationObserver(search)
  observer.observe(element, { childList: true, subtree: true })
  search()
  const timer = setTimeout(search)
  return () => {
    clearTimeout(timer)
    observer.disconnect()
    stop?.()
  }
}

function watchField(field: TextField, report: Report): () => void {
  let isFormDisabled = false
  const update = () =>
    report({ filled: field.value !== '', disabled: field.disabled || isFormDisabled, readOnly: field.readOnly })
  const observer = new MutationObserver(update)
  observer.observe(field, { attributeFilter: ['disabled', 'readonly'] })
  const stops = [
    onNativeValue(field, update),
    watchFieldsetDisabled(field, disabled => {
      isFormDisabled = disabled
      update()
    }),
  ]
  update()
  return () => {
    observer.disconnect()
    stops.forEach(stop => stop())
  }
}
