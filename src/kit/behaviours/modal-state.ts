import { pageSingleton } from '#kit/core/input/page-singleton.ts'
import type { SharedHolds } from './shared-hold.ts'
import type { watchInert } from './watch-inert.ts'

type ModalState = {
  readonly scrollLocks: SharedHolds<Document>
  readonly inert: Map<Element, InertHold>
}

/** An element that the kit made inert. */
type InertHold = {
  /** By how many layers. */
  count: number
  /** Whether the kit has hidden it from screen readers, too: the page had not. */
  readonly isHidden: boolean
  /** Tells who else wrote `inert` since. */
  readonly stopWatching: ReturnType<typeof watchInert>
}

export const modalState = pageSingleton<ModalState>('ui-sdk.modal@2', () => ({
  scrollLocks: new Map(),
  inert: new Map(),
}))

/** Whether the page itself hides the element from screen readers. Behind a dialog, a text still says what it said. */
export const isAriaHidden = (element: Element): boolean =>
  element.ariaHidden === 'true' && !modalState.inert.get(element)?.isHidden
