import { trackModality } from '#kit/behaviours/list-modality.ts'
import { focusByKit, eventInputType } from '#kit/core/input/modality.ts'
import { deepActiveElement } from '#kit/core/input/page.ts'
import type { PopupInternal, PopupRules } from '#kit/overlays/popup/popup-internal.ts'
import { choosePresentation } from '#kit/overlays/popup/popup-presentation.ts'
import { isLocked } from '../list-parts/field-state.ts'
import type { ComboboxChoice } from './combobox-choice.ts'
import type { AutoHighlight } from './combobox-highlight.ts'
import type { ComboboxContext, ComboboxList } from './combobox-list.ts'
import type { ComboboxText } from './combobox-text.ts'

type Setup = {
  readonly text: ComboboxText
  readonly highlight: AutoHighlight
  readonly list: () => ComboboxList
  readonly choice: () => ComboboxChoice
}

/** What a combobox does otherwise than other popups as it opens and closes. */
export function createComboboxOpening(context: ComboboxContext, { text, highlight, list, choice }: Setup) {
  const { store } = context
  const element = (slot: string) => context.element(slot)
  /** The item that a key wants highlighted in the opened list. */
  let wanted: 'first' | 'last' | undefined
  /** The field is the page's: only while the popup is a sheet it stands there. */
  let isLent = false

  const inputInside = () => {
    const input = element('input')
    return input && element('content')?.contains(input) ? input : undefined
  }
  /** What the popup belongs to: the field, or the button before it where the field is inside. */
  const anchorElement = () =>
    (inputInside() && !isLent ? element('trigger') : undefined) ?? element('input') ?? element('trigger')
  const presentation = () => choosePresentation(context.options().presentation, 'popover')

  return {
    anchorElement,
    presentation,
    rules: (internal: PopupInternal): PopupRules => ({
      trigger: anchorElement,
      contains: node => ['input', 'trigger', 'clear', 'label'].some(slot => element(slot)?.contains(node)),
      returnFocus: false,
      // Escape as well leaves the focus to the field, which may just be moving out of a sheet.
      dismiss: (reason, { event }) => internal.control.hide({ reason, event }),
      open: ({ by = 'imperative', event, focus }, proceed) => {
        if (isLocked(store.get())) return false
        wanted = focus === 'first' || focus === 'last' ? focus : undefined
        const isVirtual = event !== undefined && eventInputType(event) === 'virtual'
        store.set({ focusInList: isVirtual && event.target !== element('input') })
        // A finger takes the focus out of the field only where the list has a field of its own.
        const hasOpened = proceed(by === 'touch' && presentation() !== 'sheet' ? 'pointer' : by)
        if (!hasOpened) store.set({ focusInList: false })
        return hasOpened
      },
      close: (_, proceed) => {
        const content = internal.popup.element
        const hadFocus = content?.contains(deepActiveElement(document))
        const target = anchorElement()
        const hasClosed = proceed()
        if (hasClosed && hadFocus && target && !content?.contains(target)) focusByKit(target)
        return hasClosed
      },
      onShow: layer => {
        const { opener } = internal.popup
        const isPointer = opener === 'pointer' || opener === 'touch'
        return trackModality(layer.el, isPointer ? 'pointer' : 'keyboard', () => [element('input')])
      },
      onOpenChange: (open, details) => {
        isLent = open && store.get().inlineInput
        if (open) return text.releaseFilter()
        wanted = undefined
        highlight.forget()
        text.holdFilter()
        store.set({ highlighted: null, focusInList: false })
        choice().commitOnClose(details?.reason ?? 'imperative')
      },
      onOpenChangeComplete: open => {
        if (!open) text.releaseFilter()
      },
    }),
    /** Highlights an item in the opened list, and gives what gets the focus there. */
    initialFocus: (): HTMLElement | undefined => {
      const { listbox, isSelected } = list()
      const { autoHighlight } = context.options()
      const request = wanted
      wanted = undefined
      if (store.get().focusInList) {
        const entries = listbox.entries().filter(entry => !entry.pinned && !entry.disabled)
        const entry = entries.find(({ key, value }) => isSelected(key, value)) ?? entries[0]
        if (entry) listbox.highlight(entry.key, { focus: false })
        return (entry && listbox.element(entry.key)) ?? element('content')
      }
      const isAutomatic = autoHighlight === 'always' || (autoHighlight === 'selected' && highlight.hasTarget())
      if (isAutomatic) highlight.apply(false)
      else if (request === 'first' && autoHighlight && highlight.isFiltered()) highlight.apply(true)
      else if (request) listbox.move(request)
      return inputInside()
    },
  }
}
