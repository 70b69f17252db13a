import { registerShortcut } from '#kit/behaviours/shortcut-registry.ts'
import type { Part, PartProps } from '#kit/core/parts/part.ts'
import { itemsWithShortcut } from './menu-data.ts'
import type { MenuApi, MenuInternal } from './menu-internal.ts'
import type { MenuState } from './menu-state.ts'

/** Lets the shortcuts of a menu's data work while the menu is closed, as long as its trigger can be reached. */
export function bindMenuItemShortcuts(trigger: HTMLElement, part: Part<PartProps, MenuApi, MenuState>): () => void {
  const { store } = part
  let ends: readonly (() => void)[] = []
  const clear = () => ends.forEach(end => end())
  const update = () => {
    clear()
    ends = itemsWithShortcut(store.get().shortcutItems ?? []).map(({ value, shortcut }) =>
      registerShortcut(shortcut, event => runItem(part.api.internal, value, event), { layer: trigger }),
    )
  }
  update()
  const stop = store.subscribe((_liveOnly, _quiet, changed) => {
    if (changed.includes('shortcutItems')) update()
  })
  return () => {
    stop()
    clear()
  }
}

function runItem(menu: MenuInternal, value: string, event: Event) {
  const { actions } = menu
  const key = `shortcut:${value}`
  const action = () => menu.options().onAction?.(value, {})
  if (!actions.isPending(key)) actions.run(key, action, event, () => {})
}
