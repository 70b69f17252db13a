import { createListeners, type Listeners } from '#src/lib/listeners.ts'
import { type FormField, onFormReset } from './form-reset.ts'

/** Who gave a field its value: a script, the person, or a reset of the form. */
export type ValueEvent = 'write' | 'input' | 'reset'
type Watch = {
  readonly listeners: Listeners<[ValueEvent]>
  /** Puts the wrapper back if the field lost it. */
  readonly wrap: () => void
  readonly stop: () => void
}

const watches = new WeakMap<FormField, Watch>()

/** Follows the value of a native field, also when a script writes it. */
export function onNativeValue(field: FormField, listener: (kind: ValueEvent) => void): () => void {
  const watch = watches.get(field) ?? startWatching(field)
  watches.set(field, watch)
  watch.wrap()
  const remove = watch.listeners.add(listener)
  return () => {
    remove()
    if (watch.listeners.count() > 0 || watches.get(field) !== watch) return
    watches.delete(field)
    watch.stop()
  }
}

/** Writes the value as a script does or, with `asUser`, as if the person had typed it. */
export function setNativeValue(
  field: FormField,
  value: string,
  { asUser = false }: { readonly asUser?: boolean } = {},
) {
  if (!asUser) {
    if (field.value !== value) field.value = value
    return
  }
  Reflect.set(nativeOwner(field), 'value', value, field)
  field.dispatchEvent(new Event('input', { bubbles: true, composed: true }))
}

/** Takes up text that the browser or the person put into the field before the kit knew it. */
export function checkAutofill(
  field: HTMLInputElement | HTMLTextAreaElement,
  allowed: () => readonly string[],
  accept: () => void,
) {
  if (field.value !== field.defaultValue && !allowed().includes(field.value)) accept()
}

function startWatching(field: FormField): Watch {
  const listeners = createListeners<[ValueEvent]>()
  const report = listeners.tell
  let previous: PropertyDescriptor | undefined
  const wrapper = {
    configurable: true,
    enumerable: true,
    get: (): unknown => (previous?.get ? previous.get.call(field) : Reflect.get(nativeOwner(field), 'value', field)),
    set: (value: unknown) => {
      if (previous?.set) previous.set.call(field, value)
      else Reflect.set(nativeOwner(field), 'value', value, field)
      report('write')
    },
  }
  const ownValue = () => Object.getOwnPropertyDescriptor(field, 'value')
  const isWrapped = () => ownValue()?.set === wrapper.set
  const onInput = () => report('input')
  field.addEventListener('input', onInput)
  const stopResets = onFormReset(field, () => report('reset'))
  return {
    listeners,
    wrap: () => {
      if (isWrapped()) return
      previous = ownValue()
      Object.defineProperty(field, 'value', wrapper)
    },
    stop: () => {
      field.removeEventListener('input', onInput)
      stopResets()
      if (!isWrapped()) return
      if (previous) Object.defineProperty(field, 'value', previous)
      else Reflect.deleteProperty(field, 'value')
    },
  }
}

/** Where the platform's own `value` lives, past what frameworks put onto the field itself. */
const nativeOwner = (field: FormField): object => Object.getPrototypeOf(field) as object
