import type { ChangeReason } from '#kit/core/state/change-source.ts'
import { onPartProps, type Part } from '#kit/core/parts/part.ts'
import { resolveAnchor } from '#kit/overlays/placement/anchor-box.ts'
import { placementPreset } from '#kit/overlays/placement/placement-preset.ts'
import { createPopup } from '#kit/overlays/popup/create-popup.ts'
import { createDismissal } from '#kit/overlays/popup/dismissal.ts'
import type { PopupContentProps } from '#kit/overlays/popup/popup-parts.ts'
import type { PopupPreset } from '#kit/overlays/popup/popup-preset.ts'
import type { EditorAdapter } from '../editor-adapter.ts'
import { caretAnchor } from './caret-anchor.ts'
import type { TriggerLevel, TriggerLevels } from './trigger-levels.ts'
import type { TriggerList } from './trigger-list.ts'
import { loadingStatus, type TriggerMenuContext } from './trigger-menu-state.ts'
import type { StatusSpeaker } from './trigger-status.ts'

const preset: PopupPreset = {
  behavior: 'combobox',
  modal: false,
  dismissal: createDismissal,
  placement: placementPreset,
}

type Setup = {
  readonly editor: () => EditorAdapter | undefined
  readonly levels: () => TriggerLevels
  readonly list: () => TriggerList
  readonly speaker: StatusSpeaker
}

/** Shows the suggestions beside the trigger, as long as there is something to show. */
export function createTriggerPopup(context: TriggerMenuContext, { editor, levels, list, speaker }: Setup) {
  const { store } = context
  /** An empty part went away with the closed content: it comes back to say that nothing matches. */
  let willHaveEmpty = false

  const popup = createPopup(context, {
    preset,
    // The focus stays in the editor.
    behavior: { movesFocus: false },
    rules: ({ dismissal }) => ({
      trigger: () => editor()?.element,
      contains: node => editor()?.element?.contains(node) ?? false,
      details: () => ({ trigger: store.get().trigger }),
      dismiss: (reason, { event }) => {
        if (dismissal?.allows(reason, event) === false) return
        levels().end(reason, event, { dismiss: reason === 'escape-key' })
      },
      onOpenChange: open => {
        if (!open) store.set({ highlighted: null, navigated: false })
      },
      onOpenChangeComplete: open => {
        if (!open) list().releaseFilter()
      },
    }),
  })
  const { popup: controller, control } = popup.internal

  const isLoading = () => loadingStatus(context.options(), store.get()) === 'loading'
  const hasSomethingToShow = (level: TriggerLevel) => {
    const isFreeText = level.item && !level.item.arguments?.[level.starts.length - 1]?.items
    if (isFreeText) return false
    const { items, settled, hasEmpty } = store.get()
    const count = list().listbox.entries().length
    return count > 0 || (!items && !settled) || isLoading() || hasEmpty || willHaveEmpty
  }
  const showOrHide = (reason: ChangeReason, event?: Event) => {
    const level = levels().current()
    if (!level || !hasSomethingToShow(level)) control.hide({ reason, event })
    else if (!store.get().open) void control.show({ reason, event, by: 'keyboard' })
    if (store.get().open) list().highlightFirst()
  }
  const update = (reason: ChangeReason, event?: Event) => {
    showOrHide(reason, event)
    speaker.speak()
  }
  /** What is listed may have changed by itself: a page that renders anew often passes the same again. */
  const check = () => {
    if (!store.get().open) return
    showOrHide('input-change')
    speaker.speakChange()
  }
  store.subscribe((_live, _quiet, changed) => {
    if (changed.includes('mounts') || changed.includes('items')) check()
  })
  const trigger = caretAnchor(editor, () => {
    const level = levels().current()
    return level && (level.item || level.continued ? level.queryStart : level.match.start)
  })

  return {
    control,
    controller,
    update,
    isLoading,
    isEmpty: () => {
      const { items, settled } = store.get()
      return !isLoading() && (items !== undefined || settled) && list().listbox.entries().length === 0
    },
    /** Counts an empty part for as long as it is there. */
    holdEmpty: (): (() => void) => {
      store.set({ hasEmpty: true })
      check()
      return () => {
        willHaveEmpty = !store.get().open
        store.set({ hasEmpty: false })
        check()
      }
    },
    bindContent: (content: HTMLElement, part: Part<PopupContentProps>): (() => void) => {
      const timer = setTimeout(() => {
        willHaveEmpty = false
        store.set({ settled: true })
        check()
      })
      const unbind = controller.bind(content, {
        anchor: () => resolveAnchor(content, part.props.anchor) ?? trigger,
        position: () => placementPreset.options(part.props),
        rendered: follow => onPartProps(part, follow),
      })
      return () => {
        clearTimeout(timer)
        unbind()
        store.set({ settled: false })
      }
    },
  }
}
