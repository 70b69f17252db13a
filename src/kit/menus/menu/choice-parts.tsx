import { useId } from 'react'
import type { ElementProps } from '#kit/core/react/bind-parts.ts'
import type { ChangeDetails } from '#kit/core/state/change.ts'
import {
  enclosingPartProps as useEnclosingPart,
  markProviding,
  requireHandle as useRequiredHandle,
} from '#kit/core/parts/part-scope.ts'
import { useRenderedPart } from '#kit/core/react/use-rendered-part.ts'
import { choiceSlots } from './choice-slots.ts'
import { itemId } from './item-slots.ts'
import { radioKey } from './menu-choices.ts'
import { menu } from './menu.ts'

const choices = { slots: choiceSlots }
markProviding(menu, 'checkbox-item')
markProviding(menu, 'radio-group')
markProviding(menu, 'radio-item')

type ItemProps = {
  readonly value: string
  /** What typing finds the item by, in place of its text. */
  readonly label?: string
  readonly disabled?: boolean
  /** Choosing the item leaves the menu open unless this is true. */
  readonly closeOnSelect?: boolean
}
type ItemState = { readonly highlighted: boolean; readonly disabled: boolean; readonly checked: boolean }
type Props<Own, State, Tag = 'div'> = Own & ElementProps<Tag, keyof Own, State>

type CheckboxProps = ItemProps & {
  readonly checked?: boolean
  readonly defaultChecked?: boolean
  readonly onCheckedChange?: (checked: boolean, details: ChangeDetails) => void
}

export function MenuCheckboxItem(props: Props<CheckboxProps, ItemState>) {
  const { value, label, disabled, closeOnSelect, checked, defaultChecked, onCheckedChange, ...element } = props
  const item = { value, label, disabled, closeOnSelect, checked, defaultChecked, onCheckedChange }
  const root = useChoiceSlots()
  return useRenderedPart(menu, 'checkbox-item', item, { id: itemId(root, value), ...element }, 'div')
}

type GroupProps = {
  /** Without one the group is known again by its place among the unnamed ones. */
  readonly name?: string
  readonly value?: string
  readonly defaultValue?: string
  readonly onValueChange?: (value: string, details: ChangeDetails) => void
}

/** Of the radio items inside, one is chosen. */
export function MenuRadioGroup(props: Props<GroupProps, { readonly value: string | null }>) {
  const { name, value, defaultValue, onValueChange, ...element } = props
  const ownName = useId()
  const group = { id: name ?? ownName, unnamed: name === undefined, value, defaultValue, onValueChange }
  useChoiceSlots()
  return useRenderedPart(menu, 'radio-group', group, element, 'div')
}

export function MenuRadioItem(props: Props<ItemProps, ItemState>) {
  const { value, label, disabled, closeOnSelect, ...element } = props
  const group = useEnclosingPart(menu, 'radio-group')?.id
  if (typeof group !== 'string') throw new Error('<MenuRadioItem> must be used inside <MenuRadioGroup>.')
  const item = { id: radioKey(group, value), group, value, label, disabled, closeOnSelect }
  const root = useChoiceSlots()
  return useRenderedPart(menu, 'radio-item', item, { id: itemId(root, `${group}-${value}`), ...element }, 'div')
}

type IndicatorProps = {
  /** The indicator stays while its item isn't chosen. */
  readonly keepMounted?: boolean
}

/** Is there while the item around it is chosen. */
export function MenuItemIndicator(props: Props<IndicatorProps, Omit<ItemState, 'highlighted'>, 'span'>) {
  const { keepMounted, ...element } = props
  const radio = useEnclosingPart(menu, 'radio-item')
  const checkbox = useEnclosingPart(menu, 'checkbox-item')
  const id = useId()
  if (!radio && !checkbox) throw new Error('<MenuItemIndicator> must be used inside a checkbox or radio item.')
  const item = radio
    ? { item: 'radio-item', itemKey: radio.id, group: radio.group }
    : { item: 'checkbox-item', itemKey: checkbox?.value }
  return useRenderedPart(menu, 'item-indicator', { id, keepMounted, ...item }, element, 'span')
}

/** Menus without choices do without their slots. Gives the menu's id. */
function useChoiceSlots(): string {
  const { instance } = useRequiredHandle(menu)
  instance.use(choices)
  return instance.id
}
