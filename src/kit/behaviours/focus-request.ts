import { deepActiveElement } from '#kit/core/input/page.ts'

/** A focus on its way to an item that isn't there yet, or is being rendered anew; it may take until the next task. */
export type FocusRequest = {
  readonly start: (key: string, from: Element | null, onDrop: () => void) => void
  /** Completes the request if the item is there, or the person has moved on. */
  readonly attempt: () => void
  readonly end: () => void
  /** The key that is waited for. */
  readonly key: () => string | undefined
}

export function createFocusRequest(elementOf: (key: string) => HTMLElement | undefined): FocusRequest {
  let pending:
    | { readonly key: string; readonly from: Element | null; readonly timer: ReturnType<typeof setTimeout> }
    | undefined
  const end = () => {
    clearTimeout(pending?.timer)
    pending = undefined
  }
  const attempt = () => {
    const element = pending && elementOf(pending.key)
    if (!pending || !element) return
    const active = deepActiveElement(document)
    const hasMovedOn = !isNothingFocused() && active !== pending.from
    if (hasMovedOn || takesFocus(element)) end()
  }
  return {
    start: (key, from, onDrop) => {
      end()
      const timer = setTimeout(() => {
        attempt()
        if (!pending) return
        end()
        onDrop()
      })
      pending = { key, from, timer }
    },
    attempt,
    end,
    key: () => pending?.key,
  }
}

/** Focuses the element; tells whether it could. */
export function takesFocus(element: HTMLElement): boolean {
  element.focus()
  return hasFocus(element)
}

export const hasFocus = (element: Element): boolean => deepActiveElement(document) === element

/** Whether the focus is on nothing, as after its element was removed. */
export const isNothingFocused = (): boolean =>
  document.activeElement === null || document.activeElement === document.body
