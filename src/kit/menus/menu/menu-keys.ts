import { isOwnEvent } from '#kit/behaviours/own-parts.ts'
import { createTypeahead, isPrintableKey } from '#kit/behaviours/typeahead.ts'
import { deepActiveElement, isRtl } from '#kit/core/input/page.ts'
import type { MenuEntry } from './menu-entries.ts'
import type { MenuInternal } from './menu-internal.ts'

type Step = { readonly direction: 1 | -1; readonly fromEnd?: boolean }
const STEPS: { readonly [key: string]: Step | undefined } = {
  ArrowDown: { direction: 1 },
  ArrowUp: { direction: -1 },
  Home: { direction: 1, fromEnd: true },
  PageUp: { direction: 1, fromEnd: true },
  End: { direction: -1, fromEnd: true },
  PageDown: { direction: -1, fromEnd: true },
}

/** The keys of an open menu. */
export function createMenuKeys(menu: MenuInternal) {
  const typeahead = createTypeahead()

  const type = (event: KeyboardEvent, current: MenuEntry | undefined): boolean => {
    const entries = menu.entries.list()
    const labels = entries.map(({ label }) => label)
    const found = entries[typeahead(event.key, labels, current ? entries.indexOf(current) : -1)]
    if (!found) return false
    event.preventDefault()
    menu.highlight(found.key, { scroll: true })
    return true
  }
  const press = (event: KeyboardEvent, current: MenuEntry | undefined) => {
    if (event.key === ' ' && typeahead.active()) {
      if (type(event, current)) return
      typeahead.reset()
    }
    // The key that opened the menu may still be held.
    const isNew = !event.repeat
    // An item takes an event whose default is prevented for one that was called off.
    if (isNew && current && !current.disabled) current.choose(event)
    event.preventDefault()
  }
  const arrow = (event: KeyboardEvent, direction: 1 | -1, current: MenuEntry | undefined) => {
    if (direction > 0 && current?.submenu && !current.disabled) {
      event.preventDefault()
      void current.submenu.show({ focus: 'first', reason: 'trigger-press', event })
    } else if (direction < 0 && menu.parent) {
      event.preventDefault()
      menu.closeToTrigger(event)
    } else {
      const { root } = menu
      const answer = root.bar?.menuArrow(root.id, direction, event)
      if (answer === 'close') root.hide({ reason: 'escape-key', event })
      if (answer) event.preventDefault()
    }
  }
  const escape = (event: KeyboardEvent) => {
    event.preventDefault()
    const open = menu.openSubmenu
    if (open) open.hide({ reason: 'escape-key', event, focus: false })
    else if (menu.parent) menu.closeToTrigger(event)
    else menu.hide({ reason: 'escape-key', event })
  }

  return {
    reset: typeahead.reset,
    keydown: (event: KeyboardEvent, content: HTMLElement) => {
      // Submenus and other popups may lie inside.
      if (!isOwnEvent(content, event, '[role="menu"], [popover]')) return
      const { key } = event
      const current =
        menu.entries.of(deepActiveElement(content.ownerDocument)) ?? menu.entries.get(menu.store.get().highlighted)
      const step = STEPS[key]
      if (step !== undefined) {
        event.preventDefault()
        const { direction, fromEnd } = step
        const entry = menu.entries.next(fromEnd ? undefined : current, direction, menu.options().loop ?? true)
        if (entry) menu.highlight(entry.key, { scroll: true })
      } else if (key === 'ArrowRight' || key === 'ArrowLeft') {
        arrow(event, (key === 'ArrowRight') === isRtl(content) ? -1 : 1, current)
      } else if (key === 'Escape') escape(event)
      else if (key === 'Enter' || key === ' ') press(event, current)
      else if (key === 'Tab') menu.popup.keydown(event)
      else if (isPrintableKey(event)) type(event, current)
    },
  }
}
export type MenuKeys = ReturnType<typeof createMenuKeys>
