import { registerPopupElement } from '#kit/behaviours/popup-elements.ts'
import { queueFlush } from '#kit/core/state/flush-queue.ts'
import { isApple, isRtl } from '#kit/core/input/page.ts'
import { onPartProps, type Part } from '#kit/core/parts/part.ts'
import { partSelects } from '#kit/core/state/selections.ts'
import type { PlacementOptions } from '#kit/overlays/placement/placement-options.ts'
import { resolveAnchor } from '#kit/overlays/placement/anchor-box.ts'
import { focusProps, placementProps } from '#kit/overlays/popup/content-slots.ts'
import { popupContentAttrs, triggerNameId } from '#kit/overlays/popup/popup-attributes.ts'
import type { PopupBinding } from '#kit/overlays/popup/popup-controller-options.ts'
import { watchName } from '#kit/overlays/popup/watch-name.ts'
import { defineMenuSlot } from './define-menu-slot.ts'
import type { MenuApi, MenuInternal } from './menu-internal.ts'
import type { MenuState } from './menu-state.ts'
import { watchRoutedClicks } from './press-menu-item.ts'

const props = {
  id: 'id',
  ...placementProps,
  finalFocus: focusProps.finalFocus,
  keepMounted: focusProps.keepMounted,
} as const
type ContentPart = Part<PlacementOptions & { readonly anchor?: string | HTMLElement | null }, MenuApi, MenuState>

/** The open menu. */
export const contentSlot = defineMenuSlot({
  props,
  role: 'menu',
  keys: [
    'ArrowDown',
    'ArrowUp',
    'ArrowRight',
    'ArrowLeft',
    'Home',
    'End',
    'PageUp',
    'PageDown',
    'Enter',
    'Space',
    'Escape',
    'Tab',
    'typeahead',
  ],
  present: (state, view) => state.mounted || view.props.keepMounted === true,
  state: ({ open, opening, nested, presentation, payload }, view) => ({
    open,
    opening,
    nested,
    presentation,
    payload: nested ? view.api.internal.root.store.get().payload : payload,
  }),
  attrs: (state, view) => ({
    ...popupContentAttrs(state, view.id),
    'aria-labelledby':
      !state.named && isNamedByTrigger(state)
        ? triggerNameId(view.id, state.mounted ? view.api.internal.triggerElement : undefined)
        : null,
    'data-presentation': state.presentation,
    'data-nested': state.nested ? '' : null,
  }),
  selects: partSelects({
    highlighted: [],
    values: [],
    openChild: [],
    apple: [],
    barStop: [],
    barDisabled: [],
    groupLabels: [],
    triggerElements: [],
    shortcutItems: [],
    pending: [],
    error: [],
  }),
  on: {
    keydown: (event, { el, api }) => {
      if (el) api.internal.keys.keydown(event, el)
    },
    focusin: ({ target }, { store, api }) => {
      const entry = target instanceof Element ? api.internal.entries.of(target) : undefined
      if (entry) store.set({ highlighted: entry.key })
    },
    pointermove: (event, { api }) => {
      if (event.pointerType !== 'touch') api.internal.hover.trackPointer(event)
    },
    pointerenter: (_, { api }) => {
      const { parent, root } = api.internal
      parent?.hover.safeArea.stop()
      root.bar?.enterMenu()
    },
    pointerleave: (event, { el, api }) => {
      const { internal: menu } = api
      // The menu may also have moved away from under the pointer.
      if (event.pointerType === 'touch' || !menu.hover.trackPointer(event)) return
      const isStillInside = event.relatedTarget instanceof Node && el?.contains(event.relatedTarget)
      if (menu.isOpen && !menu.openSubmenu && !isStillInside) menu.highlight(null)
    },
  },
  asleep: registerPopupElement,
  bind: (element, part) => {
    const { store, api } = part
    queueFlush(() => store.set({ apple: isApple() }))
    const { presentation, entries } = api.internal
    const ends = [
      watchName(element, store),
      watchRoutedClicks(element, entries),
      presentation?.bind(element, bindingOf(element, part)),
    ]
    return () => ends.forEach(end => end?.())
  },
})

/** An area has no name for its menu. */
const isNamedByTrigger = ({ nested, trigger, triggers }: MenuState) =>
  nested || (trigger === null ? triggers.length > 0 : triggers.includes(trigger))

function bindingOf(element: HTMLElement, part: ContentPart): PopupBinding {
  const { internal: menu } = part.api
  const { parent } = menu
  const offset = parent ? firstItemOffset(element) : 0
  return {
    anchor: () => menu.control.anchor ?? resolveAnchor(element, part.props.anchor, menu.triggerElement),
    position: () => {
      const { side = usualSide(menu), align = 'start', alignOffset = offset, sideOffset, ...others } = part.props
      return { ...others, side, align, alignOffset, sideOffset: sideOffset ?? (parent ? 0 : 4) }
    },
    rendered: follow => onPartProps(part, follow),
    drillIn: parent && (() => ({ popup: parent.popup.element, trigger: menu.triggerElement })),
    initialFocus: () => {
      menu.runPendingFocus()
      return undefined
    },
  }
}

function usualSide({ parent, bar, triggerElement }: MenuInternal) {
  if (!parent && bar?.orientation !== 'vertical') return 'bottom'
  return triggerElement && isRtl(triggerElement) ? 'left' : 'right'
}

/** Brings the first item of a submenu beside the item that opened it. */
function firstItemOffset(content: HTMLElement): number {
  const { paddingTop, borderTopWidth } = getComputedStyle(content)
  return -(parseFloat(paddingTop) + parseFloat(borderTopWidth)) || 0
}
