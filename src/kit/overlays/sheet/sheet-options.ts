import type { ChangeReason } from '#kit/core/state/change-source.ts'
import type { SheetPhysics } from './sheet-physics.ts'
import type { SheetSide, SheetSideName } from './sheet-side.ts'
import type { SheetOutlet } from './sheet-variables.ts'
import type { Sheet } from './create-sheet.ts'
import type { SnapPoint, SnapValue } from './snap-points.ts'

/** What the functions give may change at any time. */
export type SheetOptions = {
  /** The element around the sheet, shown above the page. */
  readonly host: HTMLElement
  /** Whether the host's `::backdrop` dims the page. */
  readonly hostBackdrop: boolean
  readonly side: () => SheetSideName
  /** Where the sheet rests, and where it opens: at the first of them when left out. */
  readonly snapPoints: () => readonly SnapValue[]
  readonly snapPoint: () => SnapValue | null
  /** A swipe may close the sheet. */
  readonly dismissible: () => boolean
  /** The largest snap point at which the page behind stays usable and bright. */
  readonly modalAbove: () => SnapValue | undefined
  /** What moves the sheet: the browser's scrolling, or the kit. "auto" takes the former on touch screens. */
  readonly driver: () => 'auto' | 'scroll-snap' | 'pointer'
  /** Scrolling the content down first makes the sheet as large as it gets. */
  readonly expandOnScroll: () => boolean
  readonly physics: () => Partial<SheetPhysics> | undefined
  readonly backdrop: () => HTMLElement | null | undefined
  readonly outlets: () => readonly SheetOutlet[]
  /** The sheet that this one lies on. */
  readonly parent: () => Sheet | undefined
  /** Whether the colour that the browser gives its own frame darkens with the page. */
  readonly themeColor: () => boolean
  /** Whether a swipe from the side of the window stays with the page, where browsers go back by it. */
  readonly preventEdgeSwipe: () => boolean
  /** Whether the press of a mouse there may drag the sheet; on controls it doesn't. */
  readonly canMouseDrag?: (target: EventTarget | null) => boolean
  readonly onSnap: (value: SnapValue, reason: ChangeReason, event?: Event) => void
  /** Told null when the sheet has closed. */
  readonly onRest: (value: SnapValue | null) => void
  readonly onDismiss?: (event?: Event) => void
  readonly onDismissAttempt: (event?: Event) => void
  readonly onDragChange: (isDragging: boolean) => void
  readonly onLayout: (layout: { readonly side: SheetSide; readonly snapPoints: readonly SnapPoint[] }) => void
}

const nothing = () => undefined

export const sheetDefaults: Omit<SheetOptions, 'host'> = {
  hostBackdrop: false,
  side: () => 'bottom',
  snapPoints: () => ['content'],
  snapPoint: () => null,
  dismissible: () => true,
  modalAbove: nothing,
  driver: () => 'auto',
  expandOnScroll: () => true,
  physics: nothing,
  backdrop: nothing,
  outlets: () => [],
  parent: nothing,
  themeColor: () => false,
  preventEdgeSwipe: () => false,
  onSnap: nothing,
  onRest: nothing,
  onDismissAttempt: nothing,
  onDragChange: nothing,
  onLayout: nothing,
}
