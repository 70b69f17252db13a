import { accessibleName } from '#kit/behaviours/accessible-name.ts'
import { holdFlag } from '#kit/behaviours/batch-set.ts'
import { isOwnEvent } from '#kit/behaviours/own-parts.ts'
import { isDisabled } from '#kit/collections/list-parts/field-state.ts'
import { keepFocusOnPress } from '#kit/collections/list-parts/keep-focus-on-press.ts'
import {
  listStateAttrs,
  pickerContentSlot,
  pickerItemAttrs,
  pickerItemSlot,
} from '#kit/collections/list-parts/picker-slots.ts'
import { queryFieldSlot } from '#kit/collections/list-parts/query-field-slot.ts'
import type { Attributes, AttrView } from '#kit/core/parts/part.ts'
import { placementProps } from '#kit/overlays/popup/content-slots.ts'
import { defineSelectSlot } from './define-select-slot.ts'
import { bindScrollArrow } from './scroll-arrow.ts'
import type { SelectApi } from './select-api.ts'
import { hasVirtualFocus, type SelectState } from './select-state.ts'

type View = Pick<AttrView<object, SelectApi>, 'id' | 'api'>

const SEARCH_KEYS = ['ArrowDown', 'ArrowUp', 'PageDown', 'PageUp', 'ctrl+n', 'ctrl+p', 'Enter', 'Tab']
const LIST_KEYS = [...SEARCH_KEYS, 'Home', 'End', 'Space', 'typeahead']

export const contentSlot = defineSelectSlot({
  ...pickerContentSlot,
  props: { ...placementProps, alignItemWithTrigger: 'boolean', keepMounted: 'boolean' },
  role: ({ listed }) => (listed ? null : 'listbox'),
  keys: ({ searchable, focusInList }) => (searchable && !focusInList ? SEARCH_KEYS : LIST_KEYS),
  attrs: (state, view) => ({
    ...pickerContentSlot.attrs(state, view),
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
  ...listStateAttrs(state),
  ...listNameAttrs(state, view),
})

function listNameAttrs({ labeled, open }: SelectState, { id, api }: View): Attributes {
  if (labeled) return { 'aria-labelledby': `${id}-label` }
  const trigger = open && labeled === false ? api.internal.controlElement() : undefined
  const name = trigger && accessibleName(trigger)
  return name ? { 'aria-label': name } : { 'aria-labelledby': `${id}-trigger` }
}

export const inputSlot = defineSelectSlot({
  ...queryFieldSlot,
  keys: { none: 'The content around it handles them as they bubble from the field.' },
  attrs: (state, view) => ({
    ...queryFieldSlot.attrs(state, view),
    'aria-expanded': String(state.open),
    'aria-controls': `${view.id}-list`,
    disabled: isDisabled(state) ? '' : null,
  }),
  bind: (_, { api, store }) => {
    store.set({ searchable: true })
    return () => {
      // Another field may take its place in this turn.
      setTimeout(() => store.set({ searchable: api.internal.searchElement() !== undefined }))
    }
  },
})

export const itemSlot = defineSelectSlot({
  ...pickerItemSlot,
  focus: state => (hasVirtualFocus(state) ? 'active-descendant' : 'roving'),
  attrs: (_, view) => pickerItemAttrs(view, view.api.internal.isItemDisabled(view.key, view.props.disabled)),
  on: {
    pointermove: (event, { key, api }) => api.internal.hover(key, event),
    pointerdown: (event, part) => {
      if (hasVirtualFocus(part.store.get())) keepFocusOnPress.pointerdown(event, part)
    },
    mousedown: (event, part) => {
      if (hasVirtualFocus(part.store.get())) keepFocusOnPress.mousedown(event, part)
    },
  },
})

export const scrollArrowSlot = (direction: -1 | 1) =>
  defineSelectSlot({
    attrs: () => ({ 'aria-hidden': 'true' }),
    bind: (element, { api }) => bindScrollArrow(element, direction, api.internal.scroller),
  })
