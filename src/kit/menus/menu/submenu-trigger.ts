import type { Part } from '#kit/core/parts/part.ts'
import type { MenuApi, MenuInternal } from './menu-internal.ts'
import type { MenuState } from './menu-state.ts'
import type { MenuTriggerProps } from './trigger-attributes.ts'

/** Makes the trigger of a submenu an item of the menu around it. */
export function registerSubmenu(element: HTMLElement, { api }: Part<MenuTriggerProps, MenuApi, MenuState>) {
  const { internal } = api
  return internal.parent?.entries.register(element, {
    key: element.id,
    submenu: internal,
    activate: event => void internal.show({ focus: 'first', reason: 'trigger-press', event }),
  })
}

export function pressSubmenuTrigger(submenu: MenuInternal, trigger: HTMLElement, event: Event) {
  if (trigger.getAttribute('aria-disabled') === 'true') return
  if (!submenu.isOpen) {
    const isByPointer = event instanceof MouseEvent && event.detail > 0
    void submenu.show({ focus: isByPointer ? 'none' : 'first', reason: 'trigger-press', event })
  } else if (submenu.store.get().presentation === 'sheet') {
    // In a sheet the submenu takes the place of the other items.
    if (submenu.hide({ reason: 'trigger-press', event, focus: false })) submenu.focusTriggerItem()
  }
}

export function leaveSubmenuTrigger({ parent, isOpen, popup }: MenuInternal, event: PointerEvent) {
  if (!parent) return
  if (isOpen && popup.element) parent.hover.safeArea.start(event, popup.element)
  else parent.hover.cancelHoverOpen()
}
