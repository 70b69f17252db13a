import { openerOf } from '#kit/behaviours/opener.ts'
import { rovingStopOf } from '#kit/behaviours/roving-focus.ts'
import { tabStops } from '#kit/behaviours/tab-stops.ts'
import { containsComposed } from '#kit/core/input/page.ts'
import type { PopupInternal } from './popup-internal.ts'
import { focusedIn } from './focus/return-focus.ts'

type MaybeElement = HTMLElement | null | undefined
/** What the page wants to have the focus in an opened popup: an element, a selector inside, or what suits best. */
export type InitialFocusChoice = 'auto' | 'content' | 'none' | (string & {}) | HTMLElement | (() => MaybeElement)
export type TriggerProps = { readonly disabled?: boolean; readonly payload?: unknown }

/** Opens and closes a popup by presses on its triggers. */
export function pressTrigger(popup: PopupInternal) {
  const press = (key: string, { disabled, payload }: TriggerProps, event: Event) => {
    if (disabled) return
    const { open, trigger } = popup.store.get()
    const request = { reason: 'trigger-press', event, trigger: key, payload } as const
    if (open && trigger !== null && trigger !== key) popup.control.takeOver(request)
    else if (open && popup.popup.opener !== 'hover') popup.control.hide({ reason: 'trigger-press', event })
    else void popup.control.show({ ...request, by: openerOf(event) })
  }
  return {
    press,
    /** Elements that aren't buttons make no click of their own; gives whether the key was theirs. */
    keydown: (event: KeyboardEvent, element: HTMLElement, key: string, props: TriggerProps): boolean => {
      if (element.localName === 'button' || (event.key !== 'Enter' && event.key !== ' ')) return false
      event.preventDefault()
      press(key, props, event)
      return true
    },
    initialFocus: (
      content: HTMLElement,
      choice: InitialFocusChoice = 'auto',
      preferred?: MaybeElement,
    ): MaybeElement => {
      if (choice === 'none') return undefined
      if (choice === 'auto') return focusedInside(content) ?? preferred ?? bestFocusIn(content)
      if (choice === 'content') return content
      if (typeof choice === 'function') return choice() ?? content
      return typeof choice === 'string' ? (content.querySelector<HTMLElement>(choice) ?? content) : choice
    },
  }
}
export type PressTrigger = ReturnType<typeof pressTrigger>

/** What the page focused as it rendered the content: React leaves no other trace of `autoFocus`. */
function focusedInside(content: HTMLElement): HTMLElement | undefined {
  const focused = focusedIn(content.ownerDocument)
  return focused !== content && containsComposed(content, focused ?? null) ? focused : undefined
}

function bestFocusIn(content: HTMLElement): HTMLElement {
  const [first = content] = tabStops(content)
  const stop = rovingStopOf(first)
  return stop && content.contains(stop) ? stop : first
}
