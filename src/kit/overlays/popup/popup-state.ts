import type { ModalKind } from '#kit/behaviours/modal-modes.ts'
import type { ChangeReason } from '#kit/core/state/change-source.ts'
import { kind, type OptionValues } from '#kit/core/declaring/declaration.ts'

/** A popup beside its anchor, in the middle of the page, or coming in from its edge. */
export type PopupPresentation = 'popover' | 'dialog' | 'sheet'

/** What the state of every popup component holds. */
export type PopupState = {
  open: boolean
  /** The content is rendered, also while it disappears. */
  mounted: boolean
  /** The key of the trigger that owns the popup. */
  trigger: string | null
  payload: unknown
  /** Whether a title names the popup; null until its parts have bound. */
  titled: boolean | null
  described: boolean
  modal: ModalKind
  presentation: PopupPresentation
}

/** Options that popups have in common; each component offers some of them. */
export const popupOptions = {
  /** Where the content is rendered. */
  container: kind<HTMLElement | null>('value'),
  open: 'boolean',
  defaultOpen: 'boolean',
  onOpenChange: 'callback',
  onOpenChangeComplete: kind<(open: boolean) => void>('callback'),
  onPayloadChange: 'callback',
  controller: kind<object>('value'),
  modal: parseModal,
  presentation: kind<'sheet' | 'auto' | 'popover' | 'dialog'>('string'),
  /** When false, presses outside, Escape and the like don't close the popup. */
  dismissible: 'boolean',
  onDismissAttempt: kind<(attempt: DismissAttempt) => void>('callback'),
  openOnHover: 'boolean',
  /** How long the pointer rests on a trigger until the popup opens, and how long it is away until it closes. */
  delay: 'number',
  closeDelay: 'number',
  disabled: 'boolean',
} as const
export type PopupOptionKinds = typeof popupOptions

/** Those of popups that open while the pointer or the focus rests on their trigger. */
export const hoverPopupOptions = {
  container: popupOptions.container,
  open: popupOptions.open,
  defaultOpen: popupOptions.defaultOpen,
  onOpenChange: popupOptions.onOpenChange,
  onOpenChangeComplete: popupOptions.onOpenChangeComplete,
  onPayloadChange: popupOptions.onPayloadChange,
  delay: popupOptions.delay,
  closeDelay: popupOptions.closeDelay,
  disabled: popupOptions.disabled,
  controller: popupOptions.controller,
} as const

/** Something that would have closed the popup if that were allowed. */
export type DismissAttempt = { readonly reason: ChangeReason; readonly event?: Event }

export function startPopupState({
  open,
  defaultOpen,
}: Pick<OptionValues<PopupOptionKinds>, 'open' | 'defaultOpen'>): PopupState {
  const isOpen = open ?? defaultOpen ?? false
  return {
    open: isOpen,
    mounted: isOpen,
    trigger: null,
    payload: undefined,
    titled: null,
    described: false,
    modal: false,
    presentation: 'popover',
  }
}

function parseModal(text: string | null | undefined): ModalKind | undefined {
  if (text === null || text === undefined) return undefined
  return text === 'pointer' || text === 'trap-focus' ? text : text !== 'false'
}
