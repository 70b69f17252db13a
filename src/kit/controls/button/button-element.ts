import { withSource } from '#kit/core/state/change-source.ts'
import { watchFormDisabled } from '#kit/core/input/fieldset-disabled.ts'
import type { Attributes } from '#kit/core/parts/part.ts'
import type { Store } from '#kit/core/state/store.ts'

/** What a page shows for a button: the browser helps with the first two only. */
export type ElementKind = 'button' | 'link' | 'other'

export function elementKind(element: HTMLElement): ElementKind {
  if (element.localName === 'button') return 'button'
  return element.matches('a[href]') ? 'link' : 'other'
}

type Elements = { elements: Readonly<Record<string, ElementKind>> }

/** Keeps in the state what kind of element each item of a group is; a button where nothing is noted. */
export function noteElementKind(store: Store<Elements>, key: string, element: HTMLElement) {
  const { elements } = store.get()
  const kind = elementKind(element)
  if (kind !== (elements[key] ?? 'button')) store.set({ elements: { ...elements, [key]: kind } })
}

/** Keeps in the state what kind of element it is, and whether a fieldset around it disables it. */
export function bindButtonElement(
  element: HTMLElement,
  store: Store<{ element: ElementKind; formDisabled: boolean }>,
): (() => void) | undefined {
  store.set({ element: elementKind(element) })
  const mayBeInFieldset = !element.isConnected || element.closest('fieldset')
  return mayBeInFieldset ? watchFormDisabled(element, store) : undefined
}

export const buttonRole = (kind: ElementKind) => (kind === 'other' ? 'button' : null)

type Reach = {
  readonly disabled: boolean
  readonly focusableWhenDisabled: boolean
  /** Where a group decides which of its items Tab reaches. */
  readonly tabindex?: string
}

export function buttonAttrs(kind: ElementKind, { disabled, focusableWhenDisabled, tabindex }: Reach): Attributes {
  const isNative = kind === 'button'
  const isInert = disabled && !focusableWhenDisabled
  const ownTabindex = isNative ? null : isInert ? '-1' : kind === 'other' ? '0' : null
  return {
    type: isNative ? 'button' : null,
    disabled: isNative && isInert ? '' : null,
    tabindex: tabindex ?? ownTabindex,
    // The browser says itself that a native button is disabled.
    'aria-disabled': disabled && !(isNative && isInert) ? 'true' : null,
    'data-disabled': disabled ? '' : null,
  }
}

/** Where Space went down: it presses only what it also comes up on. */
let held: HTMLElement | undefined

type Pressed = { readonly el: HTMLElement | undefined }

/** Lets Enter and Space press an element that the browser doesn't press by itself. */
export const buttonKeys = {
  keydown: (event: KeyboardEvent, { el }: Pressed) => {
    if (!el || event.target !== el || elementKind(el) !== 'other') return
    if (event.key !== 'Enter' && event.key !== ' ') return
    event.preventDefault()
    if (event.key === ' ') held = el
    else if (!event.repeat) clickByKey(el, event)
  },
  keyup: (event: KeyboardEvent, { el }: Pressed) => {
    if (event.key !== ' ') return
    if (el && el === held) clickByKey(el, event)
    held = undefined
  },
}

const clickByKey = (element: HTMLElement, { isTrusted }: KeyboardEvent) =>
  isTrusted ? withSource('keyboard', () => element.click()) : element.click()
