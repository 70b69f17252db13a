import type { ListData } from '#kit/behaviours/list-data.ts'
import { kind, type OptionValues } from '#kit/core/declaring/declaration.ts'
import { defineComponent } from '#kit/core/declaring/define-component.ts'
import type { Lenient } from '#kit/core/declaring/lenient.ts'
import { liveAttrs } from '#kit/core/parts/live-attributes.ts'
import { partSelects } from '#kit/core/state/selections.ts'
import { type FieldState, fieldOptions, fieldStateAttrs, isDisabled, syncField } from '../list-parts/field-state.ts'
import { formInputSlot, valueInputSlot } from '../list-parts/form-slots.ts'
import { groupLabelOf, groupLabelSlot } from '../list-parts/group-slots.ts'
import { itemIconSlot } from '../list-parts/item-icon-slot.ts'
import { itemIndicatorSlot } from '../list-parts/item-indicator-slot.ts'
import { keepFocusOnPress } from '../list-parts/keep-focus-on-press.ts'
import { listItemProps, optionId, positionAttrs, registerListItem } from '../list-parts/list-item.ts'
import { listValueOptions, type ListValueState, startListValue } from '../list-parts/list-value.ts'
import { createListboxApi } from './listbox-api.ts'

export type HighlightDetails = { readonly index: number; readonly event?: Event }
export const listboxOptions = {
  ...listValueOptions,
  ...fieldOptions,
  /** Whether the selection follows the highlight, or waits for a press. */
  activation: kind<'automatic' | 'manual'>('string'),
  /** In a single selection, pressing the selected item clears it. */
  deselectable: 'boolean',
  orientation: kind<'vertical' | 'horizontal'>('string'),
  loop: 'boolean',
  /** The focus stays on the list, which points at the highlighted item. */
  virtualFocus: 'boolean',
  keepInView: 'boolean',
  onHighlight: kind<Lenient<[value: unknown, details: HighlightDetails], void>>('callback'),
  controller: 'value',
} as const

export type ListboxState = ListValueState &
  FieldState &
  ReturnType<typeof fromOptions> & {
    highlighted: string | null
    /** The item that Tab reaches. */
    stop: string | null
    groupLabels: readonly string[]
  }

const fromOptions = (given: OptionValues<typeof listboxOptions>) => {
  const { multiple = false, activation, orientation } = given
  const usual = multiple ? 'manual' : 'automatic'
  return {
    ...syncField(given),
    multiple,
    activation: activation ?? usual,
    deselectable: given.deselectable ?? false,
    orientation: orientation === 'horizontal' ? orientation : ('vertical' as const),
    keepInView: given.keepInView ?? true,
    virtualFocus: given.virtualFocus ?? false,
    items: given.items,
  }
}
const NO_ITEMS: ListData = []

/** A list that is always there, of which one item or several are selected. */
export const listbox = defineComponent({
  name: 'listbox',
  options: listboxOptions,
  state: (given): ListboxState => ({
    ...startListValue(given),
    ...fromOptions(given),
    formDisabled: false,
    highlighted: null,
    stop: null,
    groupLabels: [],
  }),
  sync: given => (given.value === undefined ? fromOptions(given) : { ...fromOptions(given), value: given.value }),
  live: ['highlighted'],
  api: createListboxApi,
  slots: define => ({
    root: define({
      role: 'listbox',
      keys: ({ orientation, multiple }) => [
        ...(orientation === 'vertical' ? ['ArrowDown', 'ArrowUp'] : ['ArrowRight', 'ArrowLeft']),
        'Home',
        'End',
        'PageUp',
        'PageDown',
        'Enter',
        'Space',
        'typeahead',
        ...(multiple ? ['mod+a'] : []),
      ],
      state: (state, { api }) => ({
        multiple: state.multiple,
        orientation: state.orientation,
        disabled: isDisabled(state),
        readOnly: state.readOnly,
        required: state.required,
        items: api.internal.listbox.visibleData()?.list ?? NO_ITEMS,
      }),
      attrs: (state, { id }) => ({
        id: `${id}-listbox`,
        tabindex: state.virtualFocus && !isDisabled(state) ? '0' : '-1',
        'aria-multiselectable': state.multiple ? 'true' : null,
        'aria-orientation': state.orientation,
        'data-orientation': state.orientation,
        'aria-disabled': isDisabled(state) ? 'true' : null,
        'aria-readonly': state.readOnly ? 'true' : null,
        'aria-required': state.required ? 'true' : null,
        ...fieldStateAttrs(state),
      }),
      live: liveAttrs(({ virtualFocus, highlighted }: ListboxState, { id }) => ({
        'aria-activedescendant': virtualFocus && highlighted !== null ? optionId(id, highlighted) : null,
      })),
      on: {
        keydown: (event, { el, api }) => el && api.internal.onKeyDown(event, el),
        focusin: ({ target }, { el, api }) => {
          if (target === el) api.internal.focusStop()
        },
        focusout: (event, { el, api }) => el && api.internal.blurred(event, el),
      },
    }),
    item: define({
      props: listItemProps,
      role: 'option',
      focus: ({ virtualFocus }) => (virtualFocus ? 'active-descendant' : 'roving'),
      selects: partSelects({ highlighted: ({ key }) => [key], stop: ({ key }) => [key, null] }),
      state: ({ highlighted }, { key, props, api }) => ({
        highlighted: highlighted === key,
        selected: api.internal.isSelected(key, props.value),
        disabled: api.internal.isItemDisabled(key, props.disabled),
      }),
      attrs: (state, { id, key, props, api }) => {
        const { isSelected, isItemDisabled, itemTabIndex, listbox: list } = api.internal
        const selected = isSelected(key, props.value)
        const disabled = isItemDisabled(key, props.disabled)
        return {
          id: optionId(id, key),
          tabindex: itemTabIndex(key, { selected, disabled }),
          'aria-selected': String(selected),
          'aria-disabled': disabled ? 'true' : null,
          'data-disabled': disabled ? '' : null,
          'data-selected': selected ? '' : null,
          ...positionAttrs(props.index, () => list.entries().length),
        }
      },
      live: liveAttrs(({ highlighted }: ListboxState, { key }) => ({
        'data-highlighted': highlighted === key ? '' : null,
      })),
      on: {
        focusin: (event, { key, api }) => api.internal.focused(key, event),
        pointermove: (event, { key, api, store }) => {
          const { virtualFocus, highlighted } = store.get()
          if (virtualFocus && highlighted !== key && event.pointerType !== 'touch') {
            api.internal.highlightVirtually(key, event)
          }
        },
        pointerdown: (event, part) => {
          if (part.store.get().virtualFocus) keepFocusOnPress.pointerdown(event, part)
        },
        mousedown: (event, part) => {
          const { virtualFocus, multiple } = part.store.get()
          if (virtualFocus) keepFocusOnPress.mousedown(event, part)
          // The press selects items, not their text.
          else if (multiple && event.shiftKey) event.preventDefault()
        },
      },
      press: ({ key, api }, event) => api.internal.press(key, event),
      bind: registerListItem,
    }),
    'item-indicator': define({ ...itemIndicatorSlot, selects: partSelects({ highlighted: [], stop: [] }) }),
    'item-icon': define(itemIconSlot()),
    group: define({
      props: { id: 'id' },
      role: 'group',
      attrs: (state, view) => ({ 'aria-labelledby': groupLabelOf(state, view) }),
    }),
    'group-label': define(groupLabelSlot),
    separator: define({ role: 'none', attrs: () => ({ 'aria-hidden': 'true' }) }),
    'form-input': define(formInputSlot),
    'value-input': define(valueInputSlot),
  }),
  agent: { actions: ['setValue', 'clear', 'selectAll'], closed: true },
})
