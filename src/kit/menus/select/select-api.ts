import { selectableEntry } from '#kit/behaviours/list-choices.ts'
import { openerOf } from '#kit/behaviours/opener.ts'
import { isDisabled, isLocked } from '#kit/collections/list-parts/field-state.ts'
import { createPickerInternal, pickerPreset } from '#kit/collections/list-parts/picker-internal.ts'
import { deriveFromOptions } from '#kit/core/declaring/derive.ts'
import type { Part } from '#kit/core/parts/part.ts'
import type { ChangeCause } from '#kit/core/state/change-source.ts'
import { createPopup } from '#kit/overlays/popup/create-popup.ts'
import type { OpenRequest } from '#kit/overlays/popup/open-requests.ts'
import type { PopupPreset } from '#kit/overlays/popup/popup-preset.ts'
import { createSelectKeys } from './select-keys.ts'
import { createSelectList } from './select-list.ts'
import { createSelectOpening } from './select-opening.ts'
import { createSelectPlacement, type SelectContentProps } from './select-placement.ts'
import { createSelectPointer } from './select-pointer.ts'
import { createSelectSearch } from './select-search.ts'
import type { SelectContext } from './select-state.ts'

const selectPreset: PopupPreset = { ...pickerPreset, behavior: 'select', modal: 'pointer' }

export function createSelectApi(context: SelectContext) {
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
  const { popup: controller, control: requests } = popup.internal
  const placement = createSelectPlacement({
    trigger,
    selectedItem,
    isByTouch: () => controller.opener === 'touch',
    arrow: () => element('arrow'),
  })
  const list = createSelectList(context, search)
  const { listbox, control } = list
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

  const internal = createPickerInternal(context, {
    popup: popup.internal,
    list,
    isShown: () => store.get().open && store.get().searchable,
    initialFocus: opening.initialFocus,
  })
  /** Renders the content ahead of its opening. */
  const prepare = () => store.set({ prepared: true })
  deriveFromOptions(context, ['highlighted', 'prepared'], ({ open }, state) =>
    open === false && state.open ? { highlighted: null, prepared: true } : undefined,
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
    write: (query, event) => search.setQuery(query, 'input-change', event),
    choose,
    popupKeydown: event => controller.keydown(event),
  })

  return {
    ...popup,
    getValue: () => store.get().value,
    setValue: control.setValue,
    clear: control.clear,
    getQuery: () => store.get().query,
    setQuery: (text: string, { reason = 'imperative', event }: ChangeCause = {}) =>
      search.setQuery(text, reason, event),
    internal: {
      ...internal,
      ...keys,
      choose,
      hover: pointer.hover,
      prepare,
      typed: search.typed,
      compositionEnd: search.compositionEnd,
      controlElement: trigger,
      searchElement: () => element('input'),
      /** Where the list scrolls. */
      scroller: () => element('list') ?? element('content'),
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
      bindContent: (content: HTMLElement, part: Part<SelectContentProps>): (() => void) =>
        internal.bindContent(content, part, {
          anchor: () => requests.anchor ?? placement.anchor(content, part.props),
          position: () => placement.options(content, part.props),
        }),
    },
  }
}
export type SelectApi = ReturnType<typeof createSelectApi>
