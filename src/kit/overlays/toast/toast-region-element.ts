import { bindShortcut } from '#kit/behaviours/bind-shortcut.ts'
import { registerPersistentElement } from '#kit/behaviours/persistent-elements.ts'
import { prepareAnnouncers } from '#kit/collections/announcer.ts'
import { watchKeyboardInset } from '../dialog/keyboard-inset.ts'
import { showInTopLayer } from '../popup/top-layer.ts'
import type { createToastFocus } from './toast-focus.ts'
import { focusKeys, hasVisible, type ToastContext } from './toast-state.ts'
import { injectToastStyles } from './toast-styles.ts'
import type { createToastTimers } from './toast-timers.ts'
import { watchAttention } from './watch-attention.ts'

type Helpers = {
  readonly timers: ReturnType<typeof createToastTimers>
  readonly focus: ReturnType<typeof createToastFocus>
  readonly connect: () => () => void
}
/** Reasons to pause that end with the element. */
const ATTENTION = ['item-hover', 'focus-in', 'window-blur', 'page-hide']

/** Makes an element the region: above everything, usable beside every popup, and patient while the person attends. */
export function bindToastRegion(
  { store }: ToastContext,
  element: HTMLElement,
  { timers, focus, connect }: Helpers,
): () => void {
  const pauseWhile = (reason: string, on: boolean) => (on ? timers.pause(reason) : timers.resume(reason))
  injectToastStyles(element.ownerDocument)
  prepareAnnouncers(element.ownerDocument)
  const ends = [
    showOnTop(element),
    connect(),
    registerPersistentElement(element),
    watchKeyboardInset(element),
    watchAttention(element, {
      hover: on => {
        store.set({ hovered: on })
        pauseWhile('item-hover', on)
      },
      focus: (on, from) => {
        focus.noteFocus(on, from)
        store.set({ focused: on })
        pauseWhile('focus-in', on)
      },
      away: pauseWhile,
    }),
    bindFocusShortcut(store, element, focus.toggle),
  ]
  return () => {
    ends.forEach(end => end())
    ATTENTION.forEach(timers.resume)
    store.set({ hovered: false, focused: false })
  }
}

function bindFocusShortcut(store: ToastContext['store'], element: HTMLElement, toggle: () => void): () => void {
  const keys = () => focusKeys(store.get())
  const options = {
    layer: element,
    description: 'Move focus to notifications',
    when: () => hasVisible(store.get()),
    /** A function key works in fields, too: it writes nothing. */
    get allowInInput() {
      return /^f\d+$/i.test(keys()) || 'modifier'
    },
  } as const
  return bindShortcut(keys, toggle, options, listener => store.subscribe(listener))
}

/** The element may be made before it comes into the document. */
function showOnTop(element: HTMLElement): () => void {
  let frame: number | undefined
  const show = () => {
    if (!element.isConnected) {
      frame = requestAnimationFrame(show)
      return
    }
    try {
      showInTopLayer(element)
    } catch {
      // The region still shows, below open dialogs.
    }
  }
  show()
  return () => {
    if (frame !== undefined) cancelAnimationFrame(frame)
  }
}
