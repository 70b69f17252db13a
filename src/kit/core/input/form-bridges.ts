import { watchFieldsetDisabled } from './fieldset-disabled.ts'
import { type FormField, onFormReset } from './form-reset.ts'
import { queueFlush } from '../state/flush-queue.ts'
import { isLabelable, linkNativeLabels, nativeLabels } from './native-labels.ts'
import { setNativeValue } from './native-value.ts'

/** What a hidden native control needs of the kit control that it stands for in forms. */
type BridgedControl = {
  subscribe(listener: () => void): () => void
  focus(): void
  reset(): void
  disabled(disabled: boolean): void
}
export type BridgedInput = BridgedControl & {
  value(): string
  /** Takes what the browser filled in. */
  autofill?(value: string): void
}
export type BridgedCheckbox = BridgedControl & {
  checked(): boolean
  indeterminate(): boolean
  /** The element that the person sees, once it is there. */
  control(): HTMLElement | undefined
  activate(event: Event): void
}

/** Hides a native control that forms and labels still reach. */
export const visuallyHiddenStyle =
  'position:absolute;width:1px;height:1px;margin:-1px;padding:0;border:0;overflow:hidden;clip-path:inset(50%);white-space:nowrap;opacity:0;pointer-events:none'

/** Lets a hidden field carry the control's value into its form. */
export function bridgeNativeInput(field: HTMLInputElement | HTMLTextAreaElement, control: BridgedInput): () => void {
  const write = () => setNativeValue(field, control.value())
  const onChange = (event: Event) => {
    if (!event.isTrusted || field.value === control.value()) return
    control.autofill?.(field.value)
    write()
  }
  field.addEventListener('change', onChange)
  const stop = bridgeFormControl(field, control, write)
  return () => {
    field.removeEventListener('change', onChange)
    stop()
  }
}

/** Lets a hidden checkbox or radio button carry the control's state into its form, and labels reach the control. */
export function bridgeNativeCheckbox(checkbox: HTMLInputElement, control: BridgedCheckbox): () => void {
  const write = () => {
    checkbox.checked = control.checked()
    checkbox.indeterminate = control.indeterminate()
  }
  /** The element that labels don't reach by themselves. */
  const strangeToLabels = () => {
    const element = control.control()
    return element && !isLabelable(element) ? element : undefined
  }
  let timer: ReturnType<typeof setTimeout> | undefined
  const onClick = (event: Event) => {
    if (!strangeToLabels()) return
    event.preventDefault()
    control.focus()
    control.activate(event)
    // After a cancelled click the browser puts back what the checkbox showed before it.
    timer = setTimeout(write)
  }
  let hasStopped = false
  let stopLabels: (() => void) | undefined
  queueFlush(() => {
    const element = strangeToLabels()
    if (element && !hasStopped) stopLabels = linkNativeLabels(element, () => nativeLabels(checkbox))
  })
  checkbox.addEventListener('click', onClick)
  const stop = bridgeFormControl(checkbox, control, write)
  return () => {
    hasStopped = true
    clearTimeout(timer)
    checkbox.removeEventListener('click', onClick)
    stopLabels?.()
    stop()
  }
}

function bridgeFormControl(field: FormField, control: BridgedControl, write: () => void): () => void {
  const focus = () => control.focus()
  write()
  field.addEventListener('focus', focus)
  const stops = [
    control.subscribe(write),
    watchFieldsetDisabled(field, disabled => control.disabled(disabled)),
    onFormReset(field, () => {
      control.reset()
      write()
    }),
  ]
  return () => {
    field.removeEventListener('focus', focus)
    stops.forEach(stop => stop())
  }
}
