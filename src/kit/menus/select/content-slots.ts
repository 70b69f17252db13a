import { accessibleName } from '#kit/behaviours/accessible-name.ts'
import { holdFlag } from '#kit/behaviours/batch-set.ts'
import type { ListData } from '#kit/behaviours/list-data.ts'
import type { ItemMeta } from '#kit/behaviours/list-entry.ts'
import { isOwnEvent } from '#kit/behaviours/own-parts.ts'
import { isDisabled } from '#kit/collections/list-parts/field-state.ts'
import { itemSelects, liveItem } from '#kit/collections/list-parts/item-selects.ts'
import { keepFocusOnPress } from '#kit/collections/list-parts/keep-focus-on-press.ts'
import { listItemProps, positionAttrs, registerSelectableItem } from '#kit/collections/list-parts/list-item.ts'
import { liveAttrs } from '#kit/core/live-attributes.ts'
import type { Attributes, AttrView } from '#kit/core/part.ts'
import { placementProps } from '#kit/overlays/popup/content-slots.ts'
import { popupContentAttrs } from '#kit/overlays/popup/popup-attributes.ts'
import { defineSelectSlot } from './define-select-slot.ts'
import { bindScrollArrow } from './scroll-arrow.ts'
import type { SelectApi } from './select-api.ts'
import { hasVirtualFocus, type SelectState } from './select-state.ts'

type View = Pick<AttrView<object, SelectApi>, 'id' | 'api'>
type ItemView = AttrView<ItemMeta, SelectApi>

const NO_ITEMS: ListData = []
const SEARCH_KEYS = ['ArrowDown', 'ArrowUp', 'PageDown', 'PageUp', 'ctrl+n', 'ctrl+p', 'Enter', 'Tab']
const LIST_KEYS = [...SEARCH_KEYS, 'Home', 'End', 'Space', 'typeahead']

export const contentSlot = defineSelectSlot({
  props: { ...placementProps, alignItemWithTrigger: 'boolean', keepMounted: 'boolean' },
  present: ({ mounted, prepared }, { props }) => mounted || prepared || props.keepMounted === true,
  role: ({ listed }) => (listed ? null : 'listbox'),
  roles: ['listbox'],
  keys: ({ searchable, focusInList }) => (searchable && !focusInList ? SEARCH_KEYS : LIST_KEYS),
  state: ({ open, presentation, multiple, status }, { api }) => ({
    open,
    presentation,
    multiple,
    items: api.internal.listbox.visibleData()?.list ?? NO_ITEMS,
    status,
  }),
  attrs: (state, view) => ({
    ...popupContentAttrs(state, view.id),
    'data-presentation': state.presentation,
    ...(state.listed ? {} : listAttrs(state, view)),
  }),
  on: {
    keydown: (event, { el, api }) => {
      if (!el || !isOwnEvent(el, event)) return
      // The search field's keys bubble up from it.
      if (event.target === api.internal.searchElement()) api.internal.onInputKeyDown(event)
      else api.internal.onListKeyDown(event)
    },
  },
  bind: (element, part) => part.api.internal.bindContent(element, part),
})

export const listSlot = defineSelectSlot({
  role: 'listbox',
  keys: { none: 'The content around it handles them.' },
  attrs: (state, view) => ({ id: `${view.id}-list`, ...listAttrs(state, view) }),
  bind: (_, { store }) => holdFlag(store, 'listed'),
})

/** What the list is called, and what screen readers should know of it. */
const listAttrs = (state: SelectState, view: View): Attributes => ({
  'aria-multiselectable': state.multiple ? 'true' : null,
  'aria-busy': state.status === 'loading' ? 'true' : null,
  ...listNameAttrs(state, view),
})

function listNameAttrs({ labeled, open }: SelectState, { id, api }: View): Attributes {
  if (labeled) return { 'aria-labelledby': `${id}-label` }
  const trigger = open && labeled === false ? api.internal.controlElement() : undefined
  const name = trigger && accessibleName(trigger)
  return name ? { 'aria-label': name } : { 'aria-labelledby': `${id}-trigger` }
}

export const inputSlot = defineSelectSlot({
  role: 'combobox',
  focus: 'native',
  keys: { none: 'The content around it handles them as they bubble from the field.' },
  attrs: (state, { id }) => ({
    id: `${id}-input`,
    type: 'text',
    value: state.query,
    autocomplete: 'off',
    autocapitalize: 'none',
    spellcheck: 'false',
    'aria-autocomplete': 'list',
    'aria-expanded': String(state.open),
    'aria-controls': `${id}-list`,
    disabled: isDisabled(state) ? '' : null,
  }),
  live: liveAttrs((_: SelectState, { api }: View) => ({ 'aria-activedescendant': api.internal.activeDescendant() })),
  on: {
    input: (event, { el, api }) => {
      if (el instanceof HTMLInputElement) api.internal.typed(el.value, event)
    },
    compositionend: (event, { el, api }) => {
      if (el instanceof HTMLInputElement) api.internal.compositionEnd(el.value, event)
    },
  },
  bind: (_, { api, store }) => {
    store.set({ searchable: true })
    return () => {
      // Another field may take its place in this turn.
      setTimeout(() => store.set({ searchable: api.internal.searchElement() !== undefined }))
    }
  },
})

export const itemSlot = defineSelectSlot({
  props: listItemProps,
  role: 'option',
  focus: state => (hasVirtualFocus(state) ? 'active-descendant' : 'roving'),
  selects: itemSelects,
  state: ({ highlighted }, { key, props, api }) => ({
    highlighted: highlighted === key,
    selected: api.internal.isSelected(key, props.value),
    disabled: api.internal.isItemDisabled(key, props.disabled),
  }),
  attrs: (_, { key, props, api }) => {
    const { isSelected, isItemDisabled, listbox } = api.internal
    const selected = isSelected(key, props.value)
    const disabled = isItemDisabled(key, props.disabled)
    return {
      tabindex: '-1',
      'aria-selected': String(selected),
      'aria-disabled': disabled ? 'true' : null,
      'data-selected': selected ? '' : null,
      'data-disabled': disabled ? '' : null,
      ...positionAttrs(props.index, () => listbox.entries().length),
    }
  },
  live: liveItem(({ highlighted }: SelectState, { key, props, api }: ItemView) => ({
    'data-highlighted': highlighted === key ? '' : null,
    hidden: api.internal.filterQuery() && !api.internal.listbox.matches(key, props) ? '' : null,
  })),
  on: {
    pointermove: (event, { key, api }) => api.internal.hover(key, event),
    pointerdown: (event, part) => {
      if (hasVirtualFocus(part.store.get())) keepFocusOnPress.pointerdown(event, part)
    },
    mousedown: (event, part) => {
      if (hasVirtualFocus(part.store.get())) keepFocusOnPress.mousedown(event, part)
    },
  },
  press: ({ key, api }, event) => api.internal.choose(key, event),
  bind: registerSelectableItem,
})

export const scrollArrowSlot = (direction: -1 | 1) =>
  defineSelectSlot({
    attrs: () => ({ 'aria-hidden': 'true' }),
    bind: (element, { api }) => bindScrollArrow(element, direction, api.internal.scroller),
  })
