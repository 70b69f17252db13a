import { addToListKey } from '#kit/behaviours/batch-set.ts'
import { bindShortcut } from '#kit/behaviours/bind-shortcut.ts'
import { startModality } from '#kit/core/input/modality.ts'
import { onPartProps, type Part } from '#kit/core/parts/part.ts'
import { partSelects } from '#kit/core/state/selections.ts'
import { ownsPopup } from '#kit/overlays/popup/popup-attributes.ts'
import { registerTrigger } from '#kit/overlays/popup/register-trigger.ts'
import { defineMenuSlot } from './define-menu-slot.ts'
import { bindMenuItemShortcuts } from './item-shortcuts.ts'
import type { MenuApi } from './menu-internal.ts'
import type { MenuState } from './menu-state.ts'
import { joinMenubar } from './menubar-member.ts'
import { leaveSubmenuTrigger, pressSubmenuTrigger, registerSubmenu } from './submenu-trigger.ts'
import { isTriggerDisabled, type MenuTriggerProps, triggerAttrs } from './trigger-attributes.ts'

/** What opens the menu: a button, a menu of a menubar, or an item of the menu around a submenu. */
export const triggerSlot = defineMenuSlot({
  props: {
    id: 'id',
    disabled: 'boolean',
    focusableWhenDisabled: 'boolean',
    /** What the trigger hands to the menu. */
    payload: 'value',
    shortcut: 'string',
  },
  focus: 'roving',
  role: (state, { key }) => {
    if (state.nested || state.barred) return 'menuitem'
    return state.triggerElements[key] === 'other' ? 'button' : null
  },
  state: (state, { key, props }) => ({
    open: state.open && (state.nested || ownsPopup(state, key)),
    disabled: isTriggerDisabled(state, props),
  }),
  attrs: triggerAttrs,
  selects: partSelects({
    highlighted: [],
    values: [],
    presentation: [],
    openChild: [],
    payload: [],
    groupLabels: [],
    triggers: [],
    shortcutItems: [],
    triggerElements: ({ key }) => [key],
    apple: ({ props }) => (props.shortcut ? [true, false] : []),
  }),
  on: {
    keydown: (event, { el, key, props, store, api }) => {
      if (el && !store.get().nested) api.internal.triggerPress.keydown(key, props, event, el)
    },
    pointerdown: (event, { el, key, props, store, api }) => {
      if (el && !store.get().nested) api.internal.triggerPress.pointerdown(key, props, event, el)
    },
    // Reading the api would wake a menu that only the pointer passes over.
    pointermove: (event, view) => {
      const { nested, barred } = view.store.get()
      if (nested && view.el) view.api.internal.parent?.hover.hoverItem(view.el, event)
      else if (barred && isHover(event)) view.api.internal.bar?.hoverMove(view.id, event)
    },
    pointerenter: (event, view) => {
      if (view.store.get().barred && isHover(event)) view.api.internal.bar?.hover(view.id, event)
    },
    pointerleave: (event, view) => {
      const { nested, barred } = view.store.get()
      if (nested && isHover(event)) leaveSubmenuTrigger(view.api.internal, event)
      else if (barred && isHover(event)) view.api.internal.bar?.leave(view.id, event, view.api.internal.popup.element)
    },
  },
  press: ({ el, key, props, store, api }, event) => {
    if (el && store.get().nested) pressSubmenuTrigger(api.internal, el, event)
    else api.internal.triggerPress.click(key, props, event)
  },
  asleep: (element, part) => {
    startModality()
    return part.store.get().nested ? undefined : bindTrigger(element, part)
  },
  bind: (element, part) => (part.store.get().nested ? registerSubmenu(element, part) : joinMenubar(element, part)),
})

const isHover = ({ pointerType }: PointerEvent) => pointerType !== 'touch'

/** Ties a trigger to its menu, which may be asleep. */
function bindTrigger(element: HTMLElement, part: Part<MenuTriggerProps, MenuApi, MenuState>): () => void {
  const { key, store } = part
  noteKind(element, part)
  const ends = [
    registerTrigger(store, key, () => undefined),
    addToListKey(store, 'triggers', key),
    bindShortcut(
      () => part.props.shortcut,
      event => toggleByShortcut(part, event),
      { layer: element },
      change => onPartProps(part, change),
      store,
    ),
    bindMenuItemShortcuts(element, part),
  ]
  return () => {
    ends.forEach(end => end())
    if (store.get().open) setTimeout(() => closeWithout(part))
  }
}

function noteKind(element: HTMLElement, { key, store }: Part<MenuTriggerProps, MenuApi, MenuState>) {
  const { barred, triggerElements } = store.get()
  const kind = element.matches('a[href]') ? 'link' : element.localName === 'button' ? undefined : 'other'
  if (!barred && triggerElements[key] !== kind) store.set({ triggerElements: { ...triggerElements, [key]: kind } })
}

function toggleByShortcut({ key, props, store, api }: Part<MenuTriggerProps, MenuApi, MenuState>, event: Event) {
  if (isTriggerDisabled(store.get(), props)) return
  const { internal: menu } = api
  if (menu.isOpen) menu.hide({ reason: 'shortcut', event })
  else void menu.show({ focus: 'first', reason: 'shortcut', event, trigger: key, payload: props.payload })
}

/** Closes a menu whose trigger has gone and left nothing in its place. */
function closeWithout({ key, store, api }: Part<MenuTriggerProps, MenuApi, MenuState>) {
  const { open, trigger } = store.get()
  const { internal: menu } = api
  if (open && trigger === key && menu.popup.element && !menu.triggerElement) menu.hide({ reason: 'imperative' })
}
