import { attachHold } from '#kit/behaviours/hold.ts'
import type { Opener } from '#kit/behaviours/opener.ts'
import { activeLayers } from '#kit/behaviours/layer-stack.ts'
import { openAttrs } from '#kit/behaviours/state-attributes.ts'
import { queueFlush } from '#kit/core/state/flush-queue.ts'
import { isApple } from '#kit/core/input/page.ts'
import type { PartView } from '#kit/core/parts/part.ts'
import { partSelects } from '#kit/core/state/selections.ts'
import type { Anchor } from '#kit/overlays/placement/anchor-box.ts'
import { registerTrigger } from '#kit/overlays/popup/register-trigger.ts'
import { defineMenuSlot } from './define-menu-slot.ts'
import type { MenuApi } from './menu-internal.ts'
import type { MenuState } from './menu-state.ts'

type AreaProps = { readonly disabled?: boolean; readonly payload?: unknown }
type AreaView = PartView<AreaProps, MenuApi, MenuState>

/** An area with a menu of its own in place of the browser's. */
export const contextTriggerSlot = defineMenuSlot({
  props: { id: 'id', disabled: 'boolean', payload: 'value' },
  state: (state, { key, props }) => ({ open: state.open && state.trigger === key, disabled: props.disabled ?? false }),
  attrs: (state, { key, props }) => ({
    ...openAttrs(state.open && state.trigger === key),
    'data-disabled': props.disabled ? '' : null,
  }),
  selects: partSelects({
    highlighted: [],
    values: [],
    presentation: [],
    openChild: [],
    payload: [],
    apple: [],
    groupLabels: [],
    triggers: [],
    triggerElements: [],
    shortcutItems: [],
  }),
  on: {
    contextmenu: (event, view) => {
      if (view.props.disabled || !view.el || isInPopup(event, view.el) || isBelowModal(view.el)) return
      event.preventDefault()
      const pointerType = event instanceof PointerEvent ? event.pointerType : ''
      const isByKey = event.button !== 2 && !event.ctrlKey && pointerType !== 'touch' && pointerType !== 'pen'
      const by = isByKey ? 'keyboard' : pointerType === 'touch' ? 'touch' : 'pointer'
      const anchor = isByKey && event.target instanceof Element ? event.target : pointOf(event)
      openAt(anchor, by, event, view)
    },
  },
  bind: (element, part) => {
    const { key, store } = part
    queueFlush(() => store.set({ apple: isApple() }))
    const unregister = registerTrigger(store, key, () => undefined)
    const detach = attachHold(element, {
      keys: [],
      disabled: () => part.props.disabled ?? false,
      onPress: ({ input, event }) => input === 'touch' && !isInPopup(event, element) && isInnermost(event),
      onHold: ({ event }) => {
        if (event instanceof PointerEvent) openAt(pointOf(event), 'touch', event, part)
      },
    })
    return () => {
      detach()
      unregister()
    }
  },
})

/** Popups that open from the area stand in it, but lie above it. */
const isInPopup = ({ target }: Event, area: HTMLElement): boolean =>
  target instanceof Element && popupAround(target) !== popupAround(area)
/** A dialog that lies in the area leaves that usable, and presses on its backdrop may hit it. */
const isBelowModal = (area: HTMLElement): boolean => activeLayers().some(layer => layer.keep && area.contains(layer.el))
const popupAround = (element: Element) => element.closest('[popover]')

/** The touches that an area answers: one around it hears of them too, but later. */
const answered = new WeakSet<Event>()

function isInnermost(touch: Event): boolean {
  const isFirst = !answered.has(touch)
  answered.add(touch)
  return isFirst
}

const pointOf = ({ clientX: x, clientY: y }: MouseEvent): Anchor => ({ x, y })

function openAt(anchor: Anchor, by: Opener, event: Event, { key, props, api }: AreaView) {
  const { internal: menu } = api
  const request = { reason: 'trigger-press', event, by, anchor, trigger: key, payload: props.payload } as const
  const focus = by === 'keyboard' ? 'first' : 'popup'
  if (!menu.isOpen) return void menu.show({ ...request, focus })
  menu.takeOver(request)
  menu.requestFocus(focus)
  menu.runPendingFocus()
}
