import { deepActiveElement } from '#kit/core/input/page.ts'
import type { OpenRequest } from '#kit/overlays/popup/open-requests.ts'
import { isDisabled } from '#kit/collections/list-parts/field-state.ts'
import { hasVirtualFocus } from './select-state.ts'
import type { SelectList } from './select-list.ts'

/** A shorter press that stays where it is only opens the list. */
const DRAG_MS = 200
const DRAG_PX = 4

type Setup = SelectList & {
  readonly trigger: () => HTMLElement | undefined
  readonly show: (request: OpenRequest) => void
  readonly hide: (event: Event) => void
  readonly choose: (key: string, event: Event) => void
  readonly onDestroy: (callback: () => void) => void
}

/** Opens the list as the pointer goes down, and lets one press go through to an item. */
export function createSelectPointer({ store, listbox, trigger, show, hide, choose, onDestroy }: Setup) {
  /** The press that began on the trigger also makes a click there. */
  let isClickHandled = false
  let last: PointerEvent | undefined
  let pressing = new AbortController()
  onDestroy(() => pressing.abort())

  const end = (down: PointerEvent, hasOpened: boolean, up: PointerEvent) => {
    pressing.abort()
    const [target] = up.composedPath()
    const isCancelled = up.type === 'pointercancel'
    if (!isCancelled && target instanceof Node && trigger()?.contains(target)) return
    // No click follows on the trigger.
    isClickHandled = false
    const isDrag = up.timeStamp - down.timeStamp >= DRAG_MS || distance(down, up) > DRAG_PX
    const item = target instanceof Element && target.closest('[role="option"]')
    const entry = item && listbox.entries().find(({ key }) => listbox.element(key) === item)
    if (hasOpened && isDrag && !isCancelled && entry) choose(entry.key, up)
  }

  return {
    press: (event: PointerEvent) => {
      if (event.button !== 0 || event.pointerType === 'touch' || isDisabled(store.get())) return
      const { open } = store.get()
      isClickHandled = true
      if (open) hide(event)
      else show({ by: 'pointer', reason: 'trigger-press', event })
      pressing.abort()
      pressing = new AbortController()
      const options = { capture: true, signal: pressing.signal }
      const onEnd = (up: PointerEvent) => end(event, !open, up)
      window.addEventListener('pointerup', onEnd, options)
      window.addEventListener('pointercancel', onEnd, options)
    },
    /** Whether the click belongs to a press that was handled already. */
    takeClick: (): boolean => {
      const isHandled = isClickHandled
      isClickHandled = false
      return isHandled
    },
    hover: (key: string, event: PointerEvent) => {
      if (event.pointerType === 'touch') return
      // Lists that scroll under a resting pointer send moves as well.
      const hasMoved = !last || distance(last, event) > 0
      last = event
      const state = store.get()
      if (!state.open || listbox.isItemDisabled(key) || (!hasMoved && state.highlighted !== null)) return
      const isThere = hasVirtualFocus(state) || listbox.element(key)?.contains(deepActiveElement(document))
      if (state.highlighted !== key || !isThere) listbox.highlight(key, { event })
    },
  }
}

const distance = (a: PointerEvent, b: PointerEvent) => Math.hypot(b.clientX - a.clientX, b.clientY - a.clientY)
