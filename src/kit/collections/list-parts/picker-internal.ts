import { onPartProps, type Part, type PartProps } from '#kit/core/parts/part.ts'
import { placementPreset } from '#kit/overlays/placement/placement-preset.ts'
import { createDismissal } from '#kit/overlays/popup/dismissal.ts'
import type { PopupBinding } from '#kit/overlays/popup/popup-controller-options.ts'
import type { PopupInternal } from '#kit/overlays/popup/popup-internal.ts'
import { popupPresentation } from '#kit/overlays/popup/popup-presentation.ts'
import { createListResults, holdSettled } from './list-results.ts'
import type { PickerList } from './picker-list.ts'
import type { PickerContext } from './picker-state.ts'

/** What the popup of every picker can do. */
export const pickerPreset = {
  dismissal: createDismissal,
  placement: placementPreset,
  presentation: popupPresentation,
} as const
/** How high the list stands as a sheet: half of the screen, or all of it. */
const SHEET_HEIGHTS = [0.5, 1]

type Setup = {
  readonly popup: PopupInternal
  readonly list: PickerList
  /** Whether the person sees the list and can search it. */
  readonly isShown: () => boolean
  readonly initialFocus: () => HTMLElement | undefined
}

/** What the parts of every picker ask of it. */
export function createPickerInternal(context: PickerContext, { popup, list, isShown, initialFocus }: Setup) {
  const { store } = context
  const { listbox, control, isSelected, isItemDisabled } = list

  /** Renders the closed content where only its items know the labels of the values. */
  const prepareIfNeeded = () => {
    const { items, prepared } = store.get()
    if (prepared || items || context.options().itemToLabel) return
    if (control.selection.needsItems()) store.set({ prepared: true })
  }
  store.subscribe((_live, _quiet, changed) => {
    if (changed.includes('value')) prepareIfNeeded()
  })

  return {
    ...control,
    ...createListResults(context, { ...list, isShown }),
    listbox,
    popup: popup.popup,
    isSelected,
    isItemDisabled,
    prepareIfNeeded,
    activeDescendant: () => {
      const { open, focusInList, highlighted } = store.get()
      const item = open && !focusInList && highlighted !== null ? listbox.element(highlighted) : undefined
      return item?.isConnected ? item.id : null
    },
    /** Opens the popup in the content part, where the picker places it. */
    bindContent: (content: HTMLElement, part: Part<PartProps>, place: Pick<PopupBinding, 'anchor' | 'position'>) => {
      const binding = {
        ...place,
        rendered: (follow: () => void) => onPartProps(part, follow),
        initialFocus,
        snapPoints: SHEET_HEIGHTS,
      }
      const ends = [holdSettled(store), list.loadMore.bind(content), popup.presentation?.bind(content, binding)]
      return () => ends.forEach(end => end?.())
    },
  }
}
export type PickerInternal = ReturnType<typeof createPickerInternal>
