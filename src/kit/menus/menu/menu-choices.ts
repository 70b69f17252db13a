import { type ChangeDetails, changeDetails } from '#kit/core/state/change.ts'
import { eventSource, withSource } from '#kit/core/state/change-source.ts'
import { touchStore } from '#kit/core/state/store.ts'
import type { MenuInternal } from './menu-internal.ts'

export type ChoiceProps = {
  /** The radio group of the item; a checkbox item has none. */
  readonly group?: string
  readonly value?: string
  readonly disabled?: boolean
  readonly checked?: boolean
  readonly defaultChecked?: boolean
  readonly closeOnSelect?: boolean
  readonly onCheckedChange?: (checked: boolean, details: ChangeDetails) => void
}
type GroupProps = {
  readonly unnamed?: boolean
  readonly value?: string
  readonly defaultValue?: string
  readonly onValueChange?: (value: string, details: ChangeDetails) => void
}

/** What is chosen in a menu, where the page doesn't keep that itself. */
export function createMenuChoices(menu: MenuInternal) {
  const { store } = menu
  /** Groups without a name are known again by their place among each other. */
  const places = new Map<string, number>()
  store.subscribe((_liveOnly, _quiet, changed) => {
    if (changed.includes('mounted') && !store.get().mounted && !menu.isKeptMounted) places.clear()
  })

  const write = (values: { readonly [name: string]: boolean | string }) =>
    store.set({ values: { ...store.get().values, ...values } })
  const propsOf = (group: string): GroupProps => menu.partProps('radio-group', group)
  const placeOf = (group: string): string | undefined => {
    if (!propsOf(group).unnamed || !store.get().mounted) return undefined
    const place = places.get(group) ?? places.size
    places.set(group, place)
    return `radio@${place}`
  }

  const groupValue = (group: string): string | null => {
    const { values } = store.get()
    const { value, defaultValue = null } = propsOf(group)
    const place = placeOf(group)
    const own = values[valueName({ group })] ?? (place === undefined ? undefined : values[place])
    return value ?? (typeof own === 'string' ? own : defaultValue)
  }
  const isChecked = (item: ChoiceProps): boolean => {
    if (item.group !== undefined) return groupValue(item.group) === item.value
    const own = store.get().values[valueName(item)]
    return item.checked ?? (typeof own === 'boolean' ? own : (item.defaultChecked ?? false))
  }

  /** False when the page refuses. */
  const toggle = (item: ChoiceProps, event: Event): boolean => {
    const { value = '', checked, onCheckedChange } = item
    const next = !isChecked(item)
    const details = detailsOf(event, { value })
    const isAccepted = ask(details, [
      () => onCheckedChange?.(next, details),
      () => menu.root.options().onCheckedChange?.(next, details),
    ])
    if (isAccepted && checked === undefined) write({ [valueName(item)]: next })
    return isAccepted
  }
  const choose = (group: string, value: string, event: Event): boolean => {
    const { value: given, onValueChange } = propsOf(group)
    const details = detailsOf(event, { group })
    const isAccepted = ask(details, [
      () => onValueChange?.(value, details),
      () => menu.root.options().onValueChange?.(value, details),
    ])
    const place = placeOf(group)
    if (isAccepted && given === undefined) {
      write({ [valueName({ group })]: value, ...(place !== undefined && { [place]: value }) })
    }
    return isAccepted
  }

  return {
    groupValue,
    isChecked,
    press: (item: ChoiceProps, event: Event) => {
      const { group, value = '', disabled, closeOnSelect } = item
      if (disabled) return
      menu.showNews()
      const isDone = group === undefined ? toggle(item, event) : isChecked(item) || choose(group, value, event)
      if (isDone && closeOnSelect) menu.closeAll(event)
    },
    /** Drops a value that another group left at this one's place: none of its items has it. */
    forgetOtherPlace: (group: string) => {
      const place = placeOf(group)
      const { values } = store.get()
      if (place === undefined || values[valueName({ group })] !== undefined) return
      const { [place]: left, ...others } = values
      if (typeof left !== 'string' || menu.entries.has(radioKey(group, left))) return
      store.set({ values: others })
      // Items follow the value under their group's name only.
      touchStore(store)
    },
  }
}
export type MenuChoices = ReturnType<typeof createMenuChoices>

/** What identifies a radio item: groups of one menu may have the same values. */
export const radioKey = (group: string, value: string) => `${group}:${value}`

/** Where the state holds what the item, or its group, shows. */
export const valueName = ({ group, value = '' }: Pick<ChoiceProps, 'group' | 'value'>) =>
  group === undefined ? value : `radio:${group}`

const detailsOf = <Extra extends object>(event: Event, extra: Extra): ChangeDetails<Extra> =>
  Object.assign(changeDetails({ reason: 'item-press', event }, eventSource('item-press', event)), extra)

/** Tells one after the other of a change, until somebody cancels it; gives whether nobody did. */
const ask = (details: ChangeDetails, callbacks: readonly (() => void)[]): boolean =>
  callbacks.every(callback => {
    withSource(details.source, callback)
    return !details.canceled
  })
