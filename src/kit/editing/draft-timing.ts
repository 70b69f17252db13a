import { containsComposed, deepActiveElement, isDisabledElement } from '#kit/core/input/page.ts'
import type { Store } from '#kit/core/state/store.ts'

/** Focuses what the function gives once the page has rendered, unless focus has gone somewhere else meanwhile. */
export function focusSoon(getTarget: () => HTMLElement | undefined) {
  const focus = () => {
    const target = getTarget()
    if (target && isFocusFree(target)) target.focus()
  }
  setTimeout(() => {
    focus()
    // The page may render once more, and take the element out and in again.
    setTimeout(focus)
  })
}

/** Calls the function once the value is no longer the old one, or at the latest after this task. */
export function afterValueChange<Value>(store: Store, getValue: () => Value, old: Value, callback: () => void) {
  const isChanged = () => !Object.is(getValue(), old)
  if (isChanged()) return callback()
  const end = () => {
    clearTimeout(timer)
    stop()
    callback()
  }
  const timer = setTimeout(end)
  const stop = store.subscribe(() => isChanged() && end())
}

function isFocusFree(target: HTMLElement): boolean {
  const focused = deepActiveElement(target.ownerDocument)
  if (!focused || focused === target.ownerDocument.body || !focused.isConnected) return true
  if (focused === target) return false
  return isDisabledElement(focused) || focused.closest('[inert]') !== null || containsComposed(focused, target)
}
