import { topmostLayerOf } from '#kit/behaviours/layer-stack.ts'
import type { Layer } from '#kit/behaviours/layer.ts'
import type { ModalModes } from '#kit/behaviours/modal-modes.ts'
import { deepActiveElement } from '#kit/core/input/page.ts'
import type { FocusReturnMode, PopupControllerOptions } from './popup-controller-options.ts'
import type { PopupBehavior } from './popup-behaviors.ts'

const FOCUSABLE = 'a[href],button,input,select,textarea,summary,[tabindex],[contenteditable]'

type LayerSource = {
  readonly content: HTMLElement
  /** What is shown above the page. */
  readonly host: HTMLElement
  readonly backdrop: () => HTMLElement | undefined
  readonly behavior: PopupBehavior
  readonly modes: ModalModes
  readonly options: PopupControllerOptions
  /** Where focus would return now. */
  readonly returnTarget: () => HTMLElement | undefined
  /** Whether the popup is modal but isn't rendered, so that the page goes on without it. */
  readonly isOutOfSight: () => boolean
  /** Whether a press outside closed the popup last. */
  readonly wasPressedAway: () => boolean
}

/** What an open popup puts on the page's layer stack. */
export function createPopupLayer(source: LayerSource): Layer {
  const { content, host, backdrop, behavior, modes, options, returnTarget, wasPressedAway } = source
  const { store, owner, close, persistent, takesEscape } = options
  const trigger = options.trigger()
  const containsMore = options.contains ?? (node => options.trigger()?.contains(node) ?? false)
  return {
    parent: options.parent?.() ?? (trigger ? topmostLayerOf(trigger) : undefined),
    order: 0,
    get active() {
      return store.get().open && !source.isOutOfSight()
    },
    get exiting() {
      const { open, mounted } = store.get()
      return !open && mounted
    },
    modal: modes.consumeOutsidePress,
    blocking: blocksShortcuts(behavior, modes),
    outsidePress: behavior.outsidePress,
    shield: behavior.shield,
    component: owner.component,
    id: owner.id,
    el: content,
    covers: node => host.contains(node),
    contains: (node, event) =>
      (content.contains(node) && !isOnOwnBackdrop(content, event)) ||
      (persistent?.().some(element => element.contains(node)) ?? false) ||
      containsMore(node, event),
    overBackdrop: (x, y) => {
      const behind = wasPressedAway() ? backdrop() : undefined
      return behind !== undefined && isInBox(behind, x, y) && !isInBox(content, x, y)
    },
    returnTarget,
    onOutsidePress(event) {
      close('outside-press', { event, focus: outsidePressFocus(event, this.modal) })
    },
    takesEscape,
    onEscape: event => {
      event.preventDefault()
      if (options.onEscape) options.onEscape(event)
      else close('escape-key', { event, focus: true })
    },
    onBlur: blurHandler(behavior.blur, content, close),
  }
}

export const blocksShortcuts = ({ blocking }: PopupBehavior, modes: ModalModes): boolean =>
  typeof blocking === 'function' ? blocking(modes) : blocking

/** A press that focuses something itself keeps that focus; another one may still do so until it is released. */
function outsidePressFocus({ type, target }: Event, isConsumed: boolean): FocusReturnMode {
  if (!isConsumed && target instanceof Element && target.closest(FOCUSABLE)) return false
  return type === 'pointerdown' ? 'later' : true
}

function blurHandler(blur: PopupBehavior['blur'], content: HTMLElement, close: PopupControllerOptions['close']) {
  if (blur === 'never') return undefined
  if (blur === 'always') return (event: Event) => close('window-blur', { event, focus: false })
  return (event: Event) => {
    // The frame has the focus only after this event.
    setTimeout(() => {
      const focused = deepActiveElement(content.ownerDocument)
      const isElsewhere = focused?.localName === 'iframe' && !content.contains(focused)
      if (isElsewhere) close('focus-out', { event, focus: false })
    })
  }
}

/** The browser reports a press on an element's `::backdrop` as one on the element. */
const isOnOwnBackdrop = (content: HTMLElement, event: Event | undefined) =>
  event instanceof MouseEvent && event.target === content && !isInBox(content, event.clientX, event.clientY)

function isInBox(element: HTMLElement, x: number, y: number): boolean {
  const { left, right, top, bottom } = element.getBoundingClientRect()
  return x >= left && x <= right && y >= top && y <= bottom
}
