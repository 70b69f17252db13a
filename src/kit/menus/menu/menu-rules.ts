import { type ModalKind, modalModes } from '#kit/behaviours/modal-modes.ts'
import { openerOf } from '#kit/behaviours/opener.ts'
import { eventSource, withSource } from '#kit/core/state/change-source.ts'
import { containsComposed, deepActiveElement } from '#kit/core/input/page.ts'
import { placementPreset } from '#kit/overlays/placement/placement-preset.ts'
import { createDismissal } from '#kit/overlays/popup/dismissal.ts'
import type { OpenRequest } from '#kit/overlays/popup/open-requests.ts'
import type { PopupRules } from '#kit/overlays/popup/popup-internal.ts'
import { popupPresentation } from '#kit/overlays/popup/popup-presentation.ts'
import type { PopupPreset } from '#kit/overlays/popup/popup-preset.ts'
import { triggerPayload } from '#kit/overlays/popup/trigger-payload.ts'
import type { MenuFocus, MenuInternal } from './menu-internal.ts'

export const menuPreset: PopupPreset = {
  behavior: 'menu',
  role: 'menu',
  payload: triggerPayload,
  dismissal: createDismissal,
  placement: placementPreset,
  presentation: popupPresentation,
}

/** What menus do otherwise than other popups: they open from each other, and close together. */
export function menuRules(menu: MenuInternal): PopupRules {
  const { id, store, parent, bar, hover, keys } = menu
  return {
    trigger: () => menu.triggerElement,
    contains: (node, event) => isInside(menu, node, event),
    modal: () => {
      const modes = modalModes(modalSetting(menu))
      // A press on another item of the menu around a submenu chooses that.
      return parent ? { ...modes, inertAndLock: false, consumeOutsidePress: false } : modes
    },
    persistent: () => (bar?.element && modalSetting(menu) === true ? [bar.element] : []),
    parent: () => parent?.popup.layer,
    presentation: () => {
      if (parent) return parent.store.get().presentation
      return bar || menu.isContextMenu ? 'popover' : menu.options().presentation
    },
    onEscape: parent && (event => menu.closeToTrigger(event)),

    open: (request, proceed) => {
      const sibling = parent?.openSubmenu
      if (sibling && sibling !== menu && !sibling.hide({ reason: 'submenu-switch', focus: false })) return false
      if (bar?.opening(id, request.event) === false) return false
      menu.requestFocus(focusOf(request))
      menu.isOpenedByHover = request.reason === 'trigger-hover'
      return proceed(request.by ?? openerOf(request.event))
    },
    reopen: (request, proceed) => {
      proceed()
      store.set({ opening: {} })
      menu.requestFocus(focusOf(request))
      menu.runPendingFocus()
    },
    close: (request, proceed) => {
      const { reason = 'imperative', event } = request
      const submenu = menu.openSubmenu
      const closeSubmenu = () => submenu?.hide({ reason: 'parent-close', focus: false })
      if (withSource(eventSource(reason, event), closeSubmenu) === false) return false
      const content = menu.popup.element
      const hadFocus = content?.contains(deepActiveElement(content.ownerDocument))
      if (!proceed()) return false
      if (reason === 'parent-close' && hadFocus) menu.focusTriggerItem()
      return true
    },
    dismiss: (reason, { event, focus, returnValue }) => {
      if (reason === 'focus-out') {
        // Tab goes on from the trigger.
        menu.root.triggerElement?.focus({ preventScroll: true })
        menu.root.hide({ reason, event, focus: false })
      } else menu.hide({ reason, event, returnValue, focus: reason !== 'outside-press' && focus })
    },

    onOpenChange: open => {
      if (open) store.set({ opening: {} })
      else {
        menu.closes++
        hover.end()
        keys.reset()
        for (const child of menu.children) child.hide({ reason: 'parent-close', focus: false })
        store.set({ highlighted: null })
        menu.requestFocus('first')
      }
      parent?.childOpenChanged(id, open)
      bar?.openChanged(id, open)
    },
  }
}

/** How much of the page the menu holds. */
function modalSetting(menu: MenuInternal): ModalKind {
  const { bar, store } = menu
  return menu.options().modal ?? bar?.modal ?? (store.get().presentation === 'sheet' || 'pointer')
}

const FOCUSES: readonly MenuFocus[] = ['first', 'last', 'popup', 'none']
const focusOf = ({ focus }: OpenRequest): MenuFocus => FOCUSES.find(known => known === focus) ?? 'first'

/** What belongs to an open menu besides its content. */
function isInside(menu: MenuInternal, node: Node, event: Event | undefined): boolean {
  if ([...menu.children].some(child => child.treeContains(node)) || menu.bar?.onTrigger(node)) return true
  const isRightClick = event instanceof MouseEvent && event.button === 2
  // One on a trigger takes the focus from the menu, and may open another one.
  if (event && (menu.parent || !isRightClick) && menu.isInTrigger(node)) return true
  if (!menu.triggerElement || !containsComposed(menu.triggerElement, node)) return false
  // Another one in the area only moves its menu.
  return menu.isContextMenu === isRightClick
}
