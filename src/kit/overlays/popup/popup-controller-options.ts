import type { Layer } from '#kit/behaviours/layer.ts'
import type { ModalModes } from '#kit/behaviours/modal-modes.ts'
import type { Opener } from '#kit/behaviours/opener.ts'
import type { ChangeReason, ChangeSource } from '#kit/core/state/change-source.ts'
import type { Store } from '#kit/core/state/store.ts'
import type { Anchor } from '../placement/anchor-box.ts'
import type { PlacementOptions } from '../placement/placement-options.ts'
import type { positionPopup } from '../placement/position-popup.ts'
import type { SnapValue } from '../sheet/snap-points.ts'
import type { PopupBehavior, PopupKind } from './popup-behaviors.ts'
import type { FinalFocus } from './focus/return-focus.ts'

type MaybeElement = HTMLElement | null | undefined

/** How the open popup was opened; "initial" when it was open from the start. */
export type PopupOpener = Opener | 'hover' | 'initial'

/** How focus returns when a popup closes: now, not at all, once the pointer is released, or unless it went elsewhere. */
export type FocusReturnMode = boolean | 'later' | 'unless-moved'

/** What a close is asked for with. */
export type CloseRequest = {
  readonly event?: Event
  readonly focus?: FocusReturnMode
  /** What the popup answers whoever opened it. */
  readonly returnValue?: string
}
/** Why a popup closed. */
export type CloseDetails = {
  readonly reason: ChangeReason
  readonly source: ChangeSource
  readonly returnValue?: string
}

export type PopupControllerOptions = {
  readonly preset: PopupKind
  /** Where the popup differs from others of its kind. */
  readonly behavior?: Partial<PopupBehavior>
  readonly store: Store<{ open: boolean; mounted: boolean }>
  /** Nothing for popups without an anchor. */
  readonly position?: typeof positionPopup
  readonly owner: { readonly component: string; readonly id: string }
  readonly trigger: () => MaybeElement
  /** Where focus returns by default, if not to the trigger. */
  readonly returnTrigger?: () => MaybeElement
  /** What counts as inside besides the popup, if not the trigger. */
  readonly contains?: (node: Node, event?: Event) => boolean
  readonly close: (reason: ChangeReason, request: CloseRequest) => void
  readonly modal: () => ModalModes
  readonly parent?: () => Layer | undefined
  /** Elements that count as inside and stay usable while the page is inert. */
  readonly persistent?: () => readonly HTMLElement[]
  readonly finalFocus?: () => FinalFocus | null | undefined
  readonly takesEscape?: () => boolean
  readonly onEscape?: (event: KeyboardEvent) => void
  readonly onShow?: (layer: Layer) => (() => void) | void
  readonly onOpenChange?: (open: boolean, details?: CloseDetails) => void
  /** Told when the popup has appeared or disappeared completely. */
  readonly onOpenChangeComplete?: (open: boolean, details?: CloseDetails) => void
}

/** How one content element is shown. */
export type PopupBinding = {
  /** The element stays in place: neither above the page nor beside an anchor. */
  readonly inline?: boolean
  /** What is shown above the page in the content's place. */
  readonly host?: () => HTMLElement
  /** Where the popup is placed, if not at the trigger. */
  readonly anchor?: () => Anchor | null | undefined
  readonly position?: () => PlacementOptions
  /** Calls the function when the content's properties change; the result ends it. */
  readonly rendered?: (follow: () => void) => () => void
  readonly initialFocus?: () => MaybeElement
  /** Whether the page chose what gets the focus. */
  readonly chosenFocus?: () => boolean
  readonly backdrop?: () => MaybeElement
  readonly onShow?: (layer: Layer) => (() => void) | void
  readonly onClose?: () => void
  /** Given the sheet that shows the content, and nothing once that is gone. */
  readonly onSheet?: (sheet: { nudge(): void } | undefined) => void
  /** Where the sheet rests; at the size of its content when left out. */
  readonly snapPoints?: readonly SnapValue[]
  /** For a popup inside a sheet that takes the place of the one it opens from: that one, and what stays of it. */
  readonly drillIn?: () => { readonly popup?: HTMLElement; readonly trigger?: HTMLElement }
}
