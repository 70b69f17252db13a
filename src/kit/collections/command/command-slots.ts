import { falseIfUnset, holdFlag } from '#kit/behaviours/batch-set.ts'
import { listNameAttrs, readFieldName } from '#kit/behaviours/field-name.ts'
import type { ListData } from '#kit/behaviours/list-data.ts'
import type { ItemMeta } from '#kit/behaviours/list-entry.ts'
import { shortcutAriaKeys } from '#kit/behaviours/shortcut-keys.ts'
import { kind } from '#kit/core/declaring/declaration.ts'
import type { AttrView } from '#kit/core/parts/part.ts'
import { itemSelects, liveItem } from '../list-parts/item-selects.ts'
import { keepFocusOnPress } from '../list-parts/keep-focus-on-press.ts'
import { listItemProps, positionAttrs, registerListItem } from '../list-parts/list-item.ts'
import { holdSettled } from '../list-parts/list-results.ts'
import { queryFieldSlot } from '../list-parts/query-field-slot.ts'
import type { CommandApi } from './command-api.ts'
import { bindDataShortcuts, bindItemShortcut } from './command-shortcuts.ts'
import type { CommandState } from './command-state.ts'
import { defineCommandSlot } from './define-command-slot.ts'

type ItemView = AttrView<ItemMeta, CommandApi>

const NO_ITEMS: ListData = []

/** The page that is open now; null for the first one. */
const pageOf = ({ pages }: CommandState) => pages.at(-1) ?? null

export const rootSlot = defineCommandSlot({
  state: state => ({ page: pageOf(state), loading: state.status === 'loading' }),
  attrs: ({ status }) => ({ 'data-loading': status === 'loading' ? '' : null }),
  bind: bindDataShortcuts,
})

export const inputSlot = defineCommandSlot({
  ...queryFieldSlot,
  keys: ['ArrowDown', 'ArrowUp', 'PageDown', 'PageUp', 'ctrl+n', 'ctrl+p', 'Enter', 'Escape', 'Backspace'],
  state: state => ({ page: pageOf(state) }),
  attrs: (state, view) => ({
    ...queryFieldSlot.attrs(state, view),
    'aria-expanded': 'true',
    'aria-controls': state.listed === false ? null : `${view.id}-list`,
  }),
  on: {
    ...queryFieldSlot.on,
    keydown: (event, { el, api }) => {
      if (el instanceof HTMLInputElement) api.internal.onKeyDown(event, el)
    },
  },
  bind: (element, { store, id }) => {
    readFieldName(element, store, id)
    falseIfUnset(store, 'listed')
  },
})

export const listSlot = defineCommandSlot({
  role: 'listbox',
  keys: { none: 'The search field handles them, and keeps focus while they move the highlight.' },
  state: ({ status }, { api }) => ({ status, items: api.internal.listbox.visibleData()?.list ?? NO_ITEMS }),
  attrs: ({ status, fieldName }, { id }) => ({
    id: `${id}-list`,
    'aria-busy': status === 'loading' ? 'true' : null,
    ...listNameAttrs({ fieldName }, id),
  }),
  on: keepFocusOnPress,
  bind: (element, { api, store }) => {
    const ends = [holdSettled(store), holdFlag(store, 'listed'), api.internal.loadMore.bind(element)]
    return () => ends.forEach(end => end())
  },
})

export const itemSlot = defineCommandSlot({
  props: {
    ...listItemProps,
    shortcut: 'string',
    /** The page that the item opens. */
    page: 'string',
    /** The item is pending until a promise that this gives settles. Nothing follows if it prevents the default. */
    onSelect: kind<(event: Event) => unknown>('action'),
    /** The item is rendered from the palette's data. */
    data: 'boolean',
  },
  role: 'option',
  focus: 'active-descendant',
  selects: itemSelects,
  state: ({ highlighted, pending, error }, { key, props, api }) => ({
    highlighted: highlighted === key,
    disabled: api.internal.isItemDisabled(key, props.disabled),
    pending: pending.includes(key),
    error: error?.key === key ? error.reason : undefined,
  }),
  attrs: ({ pending, apple }, { key, props, api }) => {
    const { isItemDisabled, listbox } = api.internal
    const disabled = isItemDisabled(key, props.disabled)
    const isPending = pending.includes(key)
    return {
      'aria-disabled': disabled || isPending ? 'true' : null,
      'aria-busy': isPending ? 'true' : null,
      'aria-keyshortcuts': props.shortcut ? shortcutAriaKeys(props.shortcut, apple) : null,
      'data-pending': isPending ? '' : null,
      'data-disabled': disabled ? '' : null,
      ...positionAttrs(props.index, () => listbox.entries().length),
    }
  },
  live: liveItem(({ highlighted }: CommandState, { key, props, api }: ItemView) => ({
    'aria-selected': String(highlighted === key),
    'data-highlighted': highlighted === key ? '' : null,
    hidden: api.internal.filterQuery() && !api.internal.listbox.matches(key, props) ? '' : null,
  })),
  on: { ...keepFocusOnPress, pointermove: (event, { key, api }) => api.internal.hover(key, event) },
  press: ({ key, api }, event) => api.internal.run(key, { reason: 'item-press', event }),
  bind: (element, part) => {
    const ends = [
      part.api.internal.registerItem(part),
      registerListItem(element, part),
      bindItemShortcut(element, part),
    ]
    return () => ends.forEach(end => end())
  },
})

/** Holds the parts of one page; of the first one when it names none. */
export const pageSlot = defineCommandSlot({
  props: { value: 'string' },
  role: 'none',
  present: (state, { props }) => pageOf(state) === (props.value ?? null),
})
