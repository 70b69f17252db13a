import { addToListKey } from '#kit/behaviours/batch-set.ts'
import { escapeIdPart } from '#kit/behaviours/escape-id-part.ts'
import { shortcutAriaKeys } from '#kit/behaviours/shortcut-keys.ts'
import { kind } from '#kit/core/declaring/declaration.ts'
import type { PartProps, PartView } from '#kit/core/parts/part.ts'
import { partSelects } from '#kit/core/state/selections.ts'
import { defineMenuSlot } from './define-menu-slot.ts'
import type { MenuApi } from './menu-internal.ts'
import type { MenuState } from './menu-state.ts'
import { pressMenuItem } from './press-menu-item.ts'
import { disabledItemAttrs } from './trigger-attributes.ts'

/** State keys that concern no item. */
export const notOfItems = {
  open: [],
  mounted: [],
  presentation: [],
  openChild: [],
  opening: [],
  trigger: [],
  payload: [],
  barStop: [],
  barDisabled: [],
  groupLabels: [],
  triggers: [],
  triggerElements: [],
  shortcutItems: [],
  named: [],
} as const

export const hoverItem = (event: PointerEvent, { el, api }: PartView<PartProps, MenuApi>) => {
  if (el) api.internal.hover.hoverItem(el, event)
}

/** React writes it like an id of the page's: nothing refers to it, so no part has to follow it on its element. */
export const itemId = (menu: string | undefined, name: string) => `${menu}-item-${escapeIdPart(name)}`

/** An item that does something. */
export const itemSlot = defineMenuSlot({
  props: {
    id: 'id',
    /** What the menu's `onAction` is told. */
    value: 'string',
    /** What typing finds the item by, in place of its text. */
    label: 'string',
    disabled: 'boolean',
    destructive: 'boolean',
    shortcut: 'string',
    closeOnSelect: 'boolean',
    /** The item is pending until a promise that this gives settles. Nothing follows if it prevents the default. */
    onSelect: kind<(event: Event) => unknown>('action'),
  },
  role: 'menuitem',
  focus: 'roving',
  state: ({ highlighted, pending, error }, { key, props }) => ({
    highlighted: highlighted === key,
    disabled: props.disabled ?? false,
    pending: pending.includes(key),
    error: error?.key === key ? error.reason : undefined,
  }),
  attrs: ({ pending, apple }, { key, props }) => {
    const isPending = pending.includes(key)
    return {
      tabindex: '-1',
      ...disabledItemAttrs(props.disabled),
      'aria-disabled': props.disabled || isPending ? 'true' : null,
      'aria-busy': isPending ? 'true' : null,
      'aria-keyshortcuts': props.shortcut ? shortcutAriaKeys(props.shortcut, apple) : null,
      'data-pending': isPending ? '' : null,
      'data-destructive': props.destructive ? '' : null,
    }
  },
  selects: partSelects({
    ...notOfItems,
    values: [],
    highlighted: ({ key }) => [key],
    pending: ({ key }) => [key],
  }),
  on: { pointermove: hoverItem },
  press: ({ key, props, api }, event) => pressMenuItem(api.internal, key, props, event),
  bind: (element, part) => {
    const { key, api } = part
    return api.internal.entries.register(element, {
      key,
      label: () => part.props.label,
      activate: (event, selection) => pressMenuItem(api.internal, key, part.props, event, selection),
    })
  },
})

export const groupSlot = defineMenuSlot({
  props: { id: 'id' },
  role: 'group',
  attrs: (state, { id, key }) => groupAttrs(state, id, key),
})

/** What names a group that has a label. */
export const groupAttrs = ({ groupLabels }: MenuState, id: string, group: string) => ({
  'aria-labelledby': groupLabels.includes(group) ? labelId(id, group) : null,
})

export const groupLabelSlot = defineMenuSlot({
  props: { id: 'id', group: 'string' },
  attrs: (_, { id, props }) => ({ id: labelId(id, props.group ?? '') }),
  bind: (_, { store, props }) => addToListKey(store, 'groupLabels', props.group ?? ''),
})

const labelId = (id: string, group: string) => `${id}-label-${escapeIdPart(group)}`

export const separatorSlot = defineMenuSlot({
  props: { id: 'id' },
  role: 'separator',
  attrs: () => ({ 'aria-orientation': 'horizontal' }),
})

/** Shows an item's shortcut. */
export const shortcutSlot = defineMenuSlot({
  props: { id: 'id' },
  state: ({ apple }) => ({ apple }),
  attrs: () => ({ 'aria-hidden': 'true', translate: 'no' }),
})
