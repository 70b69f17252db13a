import { changeSource, withSource } from '#kit/core/change-source.ts'
import type { MenuEntry } from './menu-entries.ts'

/** Chooses an item without a click. A link is clicked all the same: nothing else follows it. */
export function chooseEntry({ el, submenu, activate }: MenuEntry, event: Event) {
  if (!submenu && el.matches('a[href]')) withSource(changeSource('item-press', event), () => el.click())
  else activate(event)
}
