import { deepActiveElement } from '#kit/core/input/page.ts'
import type { MenuEntry } from './menu-entries.ts'
import type { MenuInternal } from './menu-internal.ts'
import { createSubmenuIntent } from './submenu-intent.ts'

const DELAY_MS = 100

/** Lets the pointer highlight the items of a menu, and open the submenus that it rests on. */
export function createMenuHover(menu: MenuInternal) {
  const safeArea = createSubmenuIntent()
  let last: { readonly x: number; readonly y: number } | undefined
  let timer: ReturnType<typeof setTimeout> | undefined
  const cancelHoverOpen = () => clearTimeout(timer)

  /** Notes where the pointer is, and tells whether it came there by itself: the menu may also move under it. */
  const trackPointer = (event: PointerEvent): boolean => {
    const { x, y, movementX, movementY } = event
    const hasMoved = last ? x !== last.x || y !== last.y : movementX !== 0 || movementY !== 0
    last = { x, y }
    return hasMoved
  }
  const openSoon = (entry: MenuEntry, event: PointerEvent) => {
    const { submenu, disabled } = entry
    cancelHoverOpen()
    if (!submenu || disabled || submenu.isOpen || menu.store.get().presentation === 'sheet') return
    timer = setTimeout(() => {
      // Keys may have moved on.
      const isHighlighted = menu.store.get().highlighted === entry.key
      if (isHighlighted && !entry.disabled) void submenu.show({ focus: 'none', reason: 'trigger-hover', event })
    }, menu.options().delay ?? DELAY_MS)
  }
  const point = (element: HTMLElement, event: PointerEvent) => {
    const entry = menu.entries.of(element)
    if (!entry) return
    const open = menu.openSubmenu
    if (open && open !== entry.submenu) {
      if (safeArea.contains(event, () => point(element, event))) return
      safeArea.stop()
      if (!open.hide({ reason: 'submenu-switch', event, focus: false })) return
    }
    const isFocused = deepActiveElement(element.ownerDocument) === element
    if (menu.store.get().highlighted !== entry.key || !isFocused) menu.highlight(entry.key)
    openSoon(entry, event)
  }

  return {
    safeArea,
    cancelHoverOpen,
    trackPointer,
    /** The pointer moves on an item. */
    hoverItem: (element: HTMLElement, event: PointerEvent) => {
      if (event.pointerType === 'touch') return
      if (trackPointer(event) || menu.store.get().highlighted === null) point(element, event)
    },
    end: () => {
      cancelHoverOpen()
      safeArea.stop()
      last = undefined
    },
  }
}
export type MenuHover = ReturnType<typeof createMenuHover>
