import type { Part } from '#kit/core/parts/part.ts'
import type { MenuApi } from './menu-internal.ts'
import type { MenuState } from './menu-state.ts'
import { isTriggerDisabled, type MenuTriggerProps } from './trigger-attributes.ts'

/** Makes a menu one of its menubar's, for as long as its trigger is there. */
export function joinMenubar(element: HTMLElement, part: Part<MenuTriggerProps, MenuApi, MenuState>) {
  const { key, store, api } = part
  const { internal: menu } = api
  const { bar } = menu
  if (!bar) return undefined
  const follow = () => {
    const { stop, disabled } = bar
    store.set({ barDisabled: disabled, ...(stop !== null && { barStop: stop === menu.id }) })
  }
  const leave = bar.join(menu.id, element, {
    isOpen: () => menu.isOpen,
    disabled: () => isTriggerDisabled(store.get(), part.props),
    open: request => void menu.show({ ...request, trigger: key, payload: part.props.payload }),
    close: request => menu.hide(request),
  })
  const unsubscribe = bar.subscribe(follow)
  follow()
  return () => {
    unsubscribe()
    leave()
  }
}
