import { preparePopoverReset, resetPopoverStyles } from '#kit/behaviours/popover-reset.ts'
import type { ModalKind } from '#kit/behaviours/modal-modes.ts'
import type { Side } from '../placement/compute-placement.ts'
import type { PlacementPreset } from '../placement/placement-preset.ts'
import type { createDismissal } from './dismissal.ts'
import type { focusTrigger } from './focus-trigger.ts'
import type { hoverGroup } from './hover-group.ts'
import type { hoverTrigger } from './hover-trigger.ts'
import type { PopupKind } from './popup-behaviors.ts'
import type { popupPresentation } from './popup-presentation.ts'
import type { pressTrigger } from './press-trigger.ts'
import type { triggerPayload } from './trigger-payload.ts'

export type PopupRole = 'dialog' | 'alertdialog' | 'menu' | 'listbox' | 'tooltip'

/** What a popup is put together from, so that a page loads only what its popups need. */
export type PopupPreset = {
  readonly behavior: PopupKind
  readonly role?: PopupRole
  /** How much of the page the popup holds unless its options say so. */
  readonly modal?: ModalKind
  readonly side?: Side
  /** Milliseconds until a trigger under the pointer opens the popup, until it closes, and until the focus opens it. */
  readonly delay?: number
  readonly closeDelay?: number
  readonly focusDelay?: number
  readonly payload?: typeof triggerPayload
  readonly dismissal?: typeof createDismissal
  readonly placement?: PlacementPreset
  readonly presentation?: typeof popupPresentation
  readonly press?: typeof pressTrigger
  readonly hover?: typeof hoverTrigger
  readonly focus?: typeof focusTrigger
  readonly group?: typeof hoverGroup
  readonly resetStyles?: typeof popoverReset
}

/** Takes the browser's popover styles off the parts that are shown above the page. */
export const popoverReset = {
  prepare: (component: string, slot: string) =>
    preparePopoverReset([selectorOf(`${component}-${slot}`), selectorOf(`${component}-backdrop`)]),
  bind: (element: HTMLElement) =>
    resetPopoverStyles(element.ownerDocument, [selectorOf(element.getAttribute('data-slot') ?? '')]),
}

const selectorOf = (name: string) => `[data-slot="${name}"]`
