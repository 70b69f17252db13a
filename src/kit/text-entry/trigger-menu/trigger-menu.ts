import { holdFlag } from '#kit/behaviours/batch-set.ts'
import { openAttrs } from '#kit/behaviours/state-attributes.ts'
import { groupLabelSlot, groupSlot, separatorSlot } from '#kit/collections/list-parts/group-slots.ts'
import { itemIconSlot } from '#kit/collections/list-parts/item-icon-slot.ts'
import { itemSelects, liveItem } from '#kit/collections/list-parts/item-selects.ts'
import { keepFocusOnPress } from '#kit/collections/list-parts/keep-focus-on-press.ts'
import { listItemProps, registerListItem } from '#kit/collections/list-parts/list-item.ts'
import { kind } from '#kit/core/declaring/declaration.ts'
import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { liveAttrs } from '#kit/core/parts/live-attributes.ts'
import type { Attributes, AttrView } from '#kit/core/parts/part.ts'
import { placementProps } from '#kit/overlays/popup/content-slots.ts'
import { popupContentAttrs } from '#kit/overlays/popup/popup-attributes.ts'
import { isTextField } from '../text-control.ts'
import { createTriggerWatcher } from '../trigger-watcher.ts'
import { editorNameAttrs } from './editor-name.ts'
import { showHint } from './show-hint.ts'
import { createTriggerMenuApi, type TriggerMenuApi } from './trigger-menu-api.ts'
import { startTriggerMenu, syncTriggerMenu, triggerMenuOptions, type TriggerMenuState } from './trigger-menu-state.ts'
import type { SelectTrigger, TriggerData } from './trigger-rule.ts'

type View = AttrView<object, TriggerMenuApi>

const NO_ITEMS: TriggerData = []
const KEYS = { none: 'The editor handles them, and keeps focus while they move the highlight.' }
const LIVE_REGION = { 'aria-live': 'polite', 'aria-atomic': 'true' }

/** Suggestions for what a person is writing, such as people after "@", beside the place where they write it. */
export const triggerMenu = defineComponent({
  name: 'trigger-menu',
  options: triggerMenuOptions,
  state: startTriggerMenu,
  sync: syncTriggerMenu,
  live: ['highlighted', 'navigated'],
  api: createTriggerMenuApi,
  slots: define => ({
    /** A text field of the menu's own. */
    input: define({
      role: ({ field }) => (field === 'input' ? 'combobox' : null),
      focus: 'native',
      keys: 'ArrowDown ArrowUp PageDown PageUp ctrl+n ctrl+p Enter Tab Escape Home End'.split(' '),
      state: ({ open, trigger }) => ({ open, trigger }),
      attrs: ({ open, trigger }) => ({
        'aria-autocomplete': 'list',
        'aria-haspopup': 'listbox',
        'data-trigger': trigger,
        ...openAttrs(open),
      }),
      live: liveAttrs((_: TriggerMenuState, { api }: View) => api.internal.fieldAttrs()),
      on: { keydown: (event, { api }) => api.internal.onKeyDown(event) },
      bind: (element, { api, store }) => {
        if (!isTextField(element)) return undefined
        store.set({ field: element instanceof HTMLInputElement ? 'input' : 'multiline' })
        api.internal.setOwnEditor(createTriggerWatcher(element))
        return () => api.internal.setOwnEditor(undefined)
      },
    }),
    content: define({
      props: { ...placementProps, keepMounted: 'boolean' },
      present: ({ mounted }, { props }) => mounted || props.keepMounted === true,
      role: ({ listed }) => (listed ? 'presentation' : 'listbox'),
      roles: ['listbox'],
      keys: KEYS,
      state: listState,
      attrs: (state, view) => ({
        ...popupContentAttrs(state, view.id),
        ...(state.listed ? {} : listAttrs(view)),
        'data-trigger': state.trigger,
      }),
      on: keepFocusOnPress,
      bind: (element, part) => part.api.internal.bindContent(element, part),
    }),
    list: define({
      role: 'listbox',
      keys: KEYS,
      state: listState,
      attrs: (_, view) => ({ id: `${view.id}-list`, ...listAttrs(view) }),
      bind: (_, { store }) => holdFlag(store, 'listed'),
    }),
    item: define({
      props: { ...listItemProps, onSelect: kind<SelectTrigger>('action') },
      role: 'option',
      focus: 'active-descendant',
      selects: itemSelects,
      state: ({ highlighted }, { key, props, api }) => ({
        highlighted: highlighted === key,
        disabled: api.internal.isItemDisabled(key, props.disabled),
      }),
      attrs: (_, { key, props, api }) => {
        const disabled = api.internal.isItemDisabled(key, props.disabled)
        return { 'aria-disabled': disabled ? 'true' : null, 'data-disabled': disabled ? '' : null }
      },
      live: liveItem(({ highlighted }: TriggerMenuState, { key, props, api }: View) => ({
        'aria-selected': String(highlighted === key),
        'data-highlighted': highlighted === key ? '' : null,
        hidden: api.internal.listbox.matches(key, props) ? null : '',
      })),
      on: { ...keepFocusOnPress, pointermove: (event, { key, api }) => api.internal.hover(key, event) },
      press: ({ key, api }, event) => api.internal.choose(key, event),
      bind: registerListItem,
    }),
    'item-icon': define(itemIconSlot()),
    group: define(groupSlot),
    'group-label': define(groupLabelSlot),
    separator: define(separatorSlot),
    /** Says that nothing matches; while it is there the menu stays open for that. */
    empty: define({
      role: 'status',
      state: emptyState,
      attrs: (state, view) => {
        const { loading, empty } = emptyState(state, view)
        return { ...LIVE_REGION, 'data-empty': empty ? '' : null, 'data-loading': loading ? '' : null }
      },
      bind: (_, { api }) => api.internal.holdEmpty(),
    }),
    status: define({
      props: { text: 'boolean' },
      role: 'status',
      state: ({ open, argument }, { api }) => ({
        open,
        status: api.internal.loadingStatus(),
        loading: api.internal.loadingStatus() === 'loading',
        count: api.internal.itemCount(),
        argument,
      }),
      attrs: () => LIVE_REGION,
      bind: (element, { api, props }) => api.internal.bindStatus(element, props.text ?? false),
    }),
    /** What the chosen command asks for next. */
    hint: define({
      props: { text: 'boolean' },
      present: ({ hint }) => hint !== '',
      state: ({ argument, hint }) => ({ argument, hint }),
      attrs: () => ({ 'aria-hidden': 'true' }),
      bind: (element, { api, store, props }) => showHint(element, api.internal.caretAnchor, store, props.text ?? false),
    }),
  }),
  agent: { actions: ['setOpen', 'insert'] },
})

function listState({ open, trigger, query, argument }: TriggerMenuState, { api }: View) {
  const status = api.internal.loadingStatus()
  return { open, trigger, query, argument, status, items: api.internal.listbox.visibleData()?.list ?? NO_ITEMS }
}

function listAttrs({ id, api }: View): Attributes {
  return {
    ...editorNameAttrs(api.internal.editor()?.element, id),
    'aria-busy': api.internal.loadingStatus() === 'loading' ? 'true' : null,
  }
}

function emptyState({ query }: TriggerMenuState, { api }: View) {
  return { loading: api.internal.loadingStatus() === 'loading', empty: api.internal.isEmpty(), query }
}
