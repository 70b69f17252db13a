import { checkedAttrs } from '#kit/behaviours/state-attributes.ts'
import { enterFresh } from '#kit/behaviours/transitions.ts'
import type { ChangeDetails } from '#kit/core/state/change.ts'
import { kind } from '#kit/core/declaring/declaration.ts'
import type { AttrView } from '#kit/core/parts/part.ts'
import { partSelects } from '#kit/core/state/selections.ts'
import { defineMenuSlot } from './define-menu-slot.ts'
import { groupAttrs, hoverItem, notOfItems } from './item-slots.ts'
import { type ChoiceProps, valueName } from './menu-choices.ts'
import type { MenuApi } from './menu-internal.ts'
import { disabledItemAttrs } from './trigger-attributes.ts'

/** An item that is chosen or not: by itself, or as one of a group. */
const choiceSlot = (role: 'menuitemcheckbox' | 'menuitemradio') =>
  defineMenuSlot({
    props: {
      id: 'id',
      /** The radio group that the item belongs to. */
      group: 'string',
      value: 'string',
      label: 'string',
      disabled: 'boolean',
      checked: 'boolean',
      defaultChecked: 'boolean',
      onCheckedChange: kind<(checked: boolean, details: ChangeDetails) => void>('callback'),
      /** Choosing the item leaves the menu open unless this is true. */
      closeOnSelect: 'boolean',
    },
    role,
    focus: 'roving',
    state: ({ highlighted }, { key, props, api }) => ({
      highlighted: highlighted === key,
      disabled: props.disabled ?? false,
      checked: api.internal.choices.isChecked(props),
    }),
    attrs: (_, { props, api }) => {
      const checked = api.internal.choices.isChecked(props)
      return {
        tabindex: '-1',
        'aria-checked': String(checked),
        ...disabledItemAttrs(props.disabled),
        ...checkedAttrs(checked),
      }
    },
    selects: partSelects({
      ...notOfItems,
      pending: [],
      highlighted: ({ key }) => [key],
      values: ({ props }) => [valueName(props)],
    }),
    on: { pointermove: hoverItem },
    press: ({ props, api }, event) => api.internal.choices.press(props, event),
    bind: (element, part) => {
      const { entries, choices } = part.api.internal
      return entries.register(element, {
        key: part.key,
        label: () => part.props.label,
        activate: event => choices.press(part.props, event),
      })
    },
  })

/** Slots that a menu takes on when something in it can be chosen. */
export const choiceSlots = {
  'checkbox-item': choiceSlot('menuitemcheckbox'),
  'radio-item': choiceSlot('menuitemradio'),
  'radio-group': defineMenuSlot({
    props: {
      id: 'id',
      /** The page gave the group no name; the one that it has changes when the menu opens again. */
      unnamed: 'boolean',
      value: 'string',
      defaultValue: 'string',
      onValueChange: kind<(value: string, details: ChangeDetails) => void>('callback'),
    },
    role: 'group',
    state: (_, { key, api }) => ({ value: api.internal.choices.groupValue(key) }),
    attrs: (state, { id, key }) => groupAttrs(state, id, key),
    bind: (_, { key, api }) => {
      // By then its items are there.
      const timer = setTimeout(() => api.internal.choices.forgetOtherPlace(key))
      return () => clearTimeout(timer)
    },
  }),
  /** Shows whether the item around it is chosen. */
  'item-indicator': defineMenuSlot({
    props: {
      id: 'id',
      item: kind<IndicatorProps['item']>('string'),
      itemKey: 'string',
      group: 'string',
      keepMounted: 'boolean',
    },
    present: (_, view) => view.props.keepMounted === true || itemOf(view).checked,
    state: (_, view) => itemOf(view),
    attrs: (_, view) => {
      const { checked, disabled } = itemOf(view)
      return { 'aria-hidden': 'true', ...checkedAttrs(checked), 'data-disabled': disabled ? '' : null }
    },
    selects: partSelects({
      ...notOfItems,
      pending: [],
      highlighted: [],
      error: [],
      values: ({ props }: AttrView<IndicatorProps>) => [valueName({ group: props.group, value: props.itemKey })],
    }),
    bind: (element, part) => (itemOf(part).checked ? enterFresh(element) : undefined),
  }),
}

type IndicatorProps = {
  readonly item?: 'checkbox-item' | 'radio-item'
  readonly itemKey?: string
  readonly group?: string
}

function itemOf({ props, api }: AttrView<IndicatorProps, MenuApi>) {
  const item: ChoiceProps = api.internal.partProps(props.item ?? '', props.itemKey)
  return { checked: api.internal.choices.isChecked(item), disabled: item.disabled ?? false }
}
