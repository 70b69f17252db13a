import { selectableEntry } from '#kit/behaviours/list-choices.ts'
import { openerOf } from '#kit/behaviours/opener.ts'
import { announceResults } from '#kit/collections/list-parts/announce-results.ts'
import { isDisabled, isLocked } from '#kit/collections/list-parts/field-state.ts'
import type { ValueRequest } from '#kit/collections/list-parts/value-control.ts'
import type { ComponentContext } from '#kit/core/declaration.ts'
import { deriveFromOptions } from '#kit/core/derive.ts'
import { onPartProps, type Part } from '#kit/core/part.ts'
import { placementPreset } from '#kit/overlays/placement/placement-preset.ts'
import { createPopup } from '#kit/overlays/popup/create-popup.ts'
import { createDismissal } from '#kit/overlays/popup/dismissal.ts'
import type { OpenRequest } from '#kit/overlays/popup/open-requests.ts'
import { popupPresentation } from '#kit/overlays/popup/popup-presentation.ts'
import type { PopupPreset } from '#kit/overlays/popup/popup-preset.ts'
import { createSelectKeys } from './select-keys.ts'
import { createSelectList } from './select-list.ts'
import { createSelectOpening } from './select-opening.ts'
import { createSelectPlacement, type SelectContentProps } from './select-placement.ts'
import { createSelectPointer } from './select-pointer.ts'
import { createSelectSearch } from './select-search.ts'
import type { selectOptions, SelectState } from './select-state.ts'

const selectPreset: PopupPreset = {
  behavior: 'select',
  modal: 'pointer',
  dismissal: createDismissal,
  placement: placementPreset,
  presentation: popupPresentation,
}
/** How high the list stands as a sheet: half of the screen, or all of it. */
const SHEET_HEIGHTS = [0.5, 1]

export function createSelectApi(context: ComponentContext<typeof selectOptions, SelectState>) {
  const { store } = context
  const element = (slot: string) => context.element(slot)
  const trigger = () => element('trigger')

  const selectedItem = () => {
    const key = list.control.selection.keys().find(selected => listbox.element(selected)?.isConnected)
    return key === undefined ? undefined : listbox.element(key)
  }
  const search = createSelectSearch(context, () => list.listbox)
  const opening = createSelectOpening({
    list: () => list,
    element,
    selectedItem,
    onClose: () => {
      search.end()
      placement.reset()
    },
    onClosed: search.clear,
  })
  const popup = createPopup(context, { preset: selectPreset, rules: opening.rules })
  const { popup: controller, control: requests, presentation } = popup.internal
  const placement = createSelectPlacement({
    trigger,
    selectedItem,
    isByTouch: () => controller.opener === 'touch',
    arrow: () => element('arrow'),
  })
  const list = createSelectList(context, search, () => controller.element)
  const { listbox, control, loadMore } = list
  const { selection } = control

  const show = (request: OpenRequest) => void requests.show(request)
  const choose = (key: string, event: Event) => {
    const entry = selectableEntry(listbox, key)
    if (!entry || isLocked(store.get())) return
    const request = { reason: 'item-press', event } as const
    listbox.remember(key, entry.label, entry.value, entry.keywords)
    if (store.get().multiple) return void control.setValue(selection.toggled(key, entry.value), request)
    control.setValue(entry.value, request)
    requests.hide(request)
  }

  /** Renders the content ahead of its opening. */
  const prepare = () => store.set({ prepared: true })
  const prepareIfNeeded = () => {
    const { items, prepared } = store.get()
    // Data knows its labels itself.
    if (!prepared && !items && !context.options().itemToLabel && selection.needsItems()) prepare()
  }
  store.subscribe((_live, _quiet, changed) => {
    if (changed.includes('value')) prepareIfNeeded()
  })
  deriveFromOptions(context, ['highlighted', 'prepared'], ({ open }, state) =>
    open === false && state.open ? { highlighted: null, prepared: true } : undefined,
  )

  const itemCount = () => listbox.count()
  context.onDestroy(
    announceResults({
      store,
      query: search.filterQuery,
      count: itemCount,
      loading: () => store.get().status === 'loading',
      shown: () => store.get().open && store.get().searchable,
      silent: () => element('status') !== undefined,
      empty: () => element('empty') !== undefined,
      announcement: () => context.options().announcement,
    }),
  )

  const pointer = createSelectPointer({
    ...list,
    trigger,
    show,
    hide: event => requests.hide({ reason: 'trigger-press', event }),
    choose,
    onDestroy: callback => context.onDestroy(callback),
  })
  const keys = createSelectKeys({
    ...list,
    prepare,
    show,
    close: event => requests.hide({ reason: 'item-press', event }),
    choose,
    popupKeydown: event => controller.keydown(event),
  })

  return {
    ...popup,
    getValue: () => store.get().value,
    setValue: control.setValue,
    clear: control.clear,
    getQuery: () => store.get().query,
    setQuery: (text: string, { reason = 'imperative', event }: ValueRequest = {}) =>
      search.setQuery(text, reason, event),
    internal: {
      ...control,
      ...keys,
      listbox,
      popup: controller,
      isSelected: list.isSelected,
      isItemDisabled: list.isItemDisabled,
      choose,
      hover: pointer.hover,
      prepare,
      prepareIfNeeded,
      itemCount,
      isEmpty: () => (store.get().items !== undefined || store.get().settled) && itemCount() === 0,
      filterQuery: search.filterQuery,
      matchQuery: search.filterQuery,
      matchMode: () => {
        const { filter = 'contains' } = context.options()
        return typeof filter === 'string' ? filter : undefined
      },
      typed: search.typed,
      compositionEnd: search.compositionEnd,
      controlElement: trigger,
      searchElement: () => element('input'),
      /** Where the list scrolls. */
      scroller: () => element('list') ?? controller.element,
      activeDescendant: () => {
        const { open, focusInList, highlighted } = store.get()
        const item = open && !focusInList && highlighted !== null ? listbox.element(highlighted) : undefined
        return item?.isConnected ? item.id : null
      },
      pointerPress: pointer.press,
      triggerPress: (event: Event) => {
        if (pointer.takeClick() || isDisabled(store.get())) return
        if (store.get().open) requests.hide({ reason: 'trigger-press', event })
        else show({ by: openerOf(event), reason: 'trigger-press', event })
      },
      clearPress: (event: Event) => {
        trigger()?.focus({ preventScroll: true })
        control.clear({ reason: 'clear-press', event })
      },
      bindContent: (content: HTMLElement, part: Part<SelectContentProps>): (() => void) => {
        const timer = setTimeout(() => store.set({ settled: true }))
        const binding = {
          anchor: () => requests.anchor ?? placement.anchor(content, part.props),
          position: () => placement.options(content, part.props),
          rendered: (follow: () => void) => onPartProps(part, follow),
          initialFocus: opening.initialFocus,
          snapPoints: SHEET_HEIGHTS,
        }
        const ends = [loadMore.bind(content), presentation?.bind(content, binding)]
        return () => {
          clearTimeout(timer)
          store.set({ settled: false })
          ends.forEach(end => end?.())
        }
      },
    },
  }
}
export type SelectApi = ReturnType<typeof createSelectApi>
