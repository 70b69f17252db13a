import { layerContains } from '#kit/behaviours/layer-stack.ts'
import { entryValue, highlightIfSelectable } from '#kit/behaviours/list-choices.ts'
import { openerOf } from '#kit/behaviours/opener.ts'
import type { Part } from '#kit/core/parts/part.ts'
import type { ChangeCause } from '#kit/core/state/change-source.ts'
import { resolveAnchor } from '#kit/overlays/placement/anchor-box.ts'
import { placementPreset } from '#kit/overlays/placement/placement-preset.ts'
import { createPopup } from '#kit/overlays/popup/create-popup.ts'
import type { OpenRequest } from '#kit/overlays/popup/open-requests.ts'
import type { PopupContentProps } from '#kit/overlays/popup/popup-parts.ts'
import type { PopupPreset } from '#kit/overlays/popup/popup-preset.ts'
import { isLocked } from '../list-parts/field-state.ts'
import { createPickerInternal, pickerPreset } from '../list-parts/picker-internal.ts'
import { createComboboxChoice } from './combobox-choice.ts'
import { createAutoHighlight } from './combobox-highlight.ts'
import { createComboboxKeys } from './combobox-keys.ts'
import { type ComboboxContext, createComboboxList } from './combobox-list.ts'
import { createComboboxOpening } from './combobox-opening.ts'
import { createComboboxText } from './combobox-text.ts'

const comboboxPreset: PopupPreset = { ...pickerPreset, behavior: 'combobox', modal: false }

export function createComboboxApi(context: ComboboxContext) {
  const { store } = context
  const input = () => context.element('input')

  const text = createComboboxText(context, () => list.control.selection)
  const highlight = createAutoHighlight(context, () => list)
  const opening = createComboboxOpening(context, { text, highlight, list: () => list, choice: () => choice })
  const popup = createPopup(context, { preset: comboboxPreset, behavior: { blur: 'never' }, rules: opening.rules })
  const { popup: controller, control: requests } = popup.internal
  const list = createComboboxList(context, {
    showsEmptyItems: text.isBlank,
    onHighlight: highlight.highlighted,
  })
  const { listbox, control } = list
  const choice = createComboboxChoice(context, { list, text, hide: requests.hide })
  const show = (request: OpenRequest) => void requests.show(request)
  const keys = createComboboxKeys(context, {
    list,
    choice,
    show,
    close: (reason, event) => requests.hide({ reason, event }),
  })

  const { query, defaultQuery, multiple } = context.options()
  if (query === undefined && defaultQuery === undefined && !multiple) store.set({ query: text.labelOfValue() })

  const internal = createPickerInternal(context, {
    popup: popup.internal,
    list,
    isShown: () => store.get().open,
    initialFocus: opening.initialFocus,
  })

  const typed = (value: string, event: Event, isFocused = true) => {
    if (isLocked(store.get()) || !text.typed(value, event)) return
    if (!value) choice.emptied(event)
    if (!isFocused) return choice.commitOnClose('focus-out')
    const focus = context.options().autoHighlight && value ? 'first' : undefined
    if (!store.get().open) show({ by: 'keyboard', reason: 'input-change', event, focus })
    highlight.apply(true)
  }

  return {
    ...popup,
    getValue: () => store.get().value,
    setValue: control.setValue,
    clear: choice.clear,
    getQuery: () => store.get().query,
    /** The text counts as typed. */
    setQuery: (value: string, request?: ChangeCause): boolean => {
      const hasChanged = text.setQuery(value, request)
      highlight.apply(true)
      return hasChanged
    },
    /** Focuses the field; one in the popup is behind its button while that is closed. */
    focus: () => (store.get().open ? input() : opening.anchorElement())?.focus({ preventScroll: true }),
    getHighlighted: () => entryValue(listbox, store.get().highlighted),
    highlight: (value: unknown): boolean => {
      const { open, highlighted } = store.get()
      return open && highlightIfSelectable(listbox, value === null ? null : control.keyOf(value), highlighted)
    },
    internal: {
      ...internal,
      ...keys,
      choose: choice.choose,
      reset: choice.reset,
      isBlocked: list.isBlocked,
      showLearnedLabel: text.showLearnedLabel,
      typed,
      compositionEnd: (value: string, event: Event) => {
        if (value !== store.get().query) return typed(value, event)
        text.compositionEnd(value, event)
        highlight.apply(true)
      },
      hover: (key: string, event: PointerEvent) => {
        const { open, highlighted } = store.get()
        const isNew = open && highlighted !== key && !listbox.isItemDisabled(key)
        if (isNew && event.pointerType !== 'touch') listbox.highlight(key, { event })
      },
      controlElement: opening.anchorElement,
      show,
      /** The field lost the focus; the list stays while that is in the combobox's own parts. */
      blurred: (event: FocusEvent) => {
        const { relatedTarget } = event
        const { open, presentation: shownAs } = store.get()
        const isElsewhere =
          relatedTarget instanceof Node
            ? !controller.layer || !layerContains(controller.layer, relatedTarget)
            : document.hasFocus() && shownAs !== 'sheet'
        if (open && isElsewhere) requests.hide({ reason: 'focus-out', event })
      },
      presentation: opening.presentation,
      triggerPress: (event: Event) => {
        const request = { reason: 'trigger-press', event } as const
        input()?.focus({ preventScroll: true })
        if (store.get().open) requests.hide(request)
        else show({ ...request, by: openerOf(event) })
      },
      clearPress: (event: Event) => {
        choice.clear({ reason: 'clear-press', event })
        input()?.focus({ preventScroll: true })
      },
      bindContent: (content: HTMLElement, part: Part<PopupContentProps>): (() => void) =>
        internal.bindContent(content, part, {
          anchor: () => requests.anchor ?? resolveAnchor(content, part.props.anchor, opening.anchorElement()),
          position: () => placementPreset.options(part.props, { arrow: context.element('arrow') }),
        }),
    },
  }
}
export type ComboboxApi = ReturnType<typeof createComboboxApi>
