import { pageSingleton } from '#kit/core/input/page-singleton.ts'
import type { SharedHolds } from './shared-hold.ts'
import type { watchInert } from './watch-inert.ts'

type ModalState = {
  readonly scrollLocks: SharedHolds<Document>
  /** Elements that modal layers made inert: by how many, and what tells who else wrote `inert` since. */
  readonly inert: Map<HTMLElement, { count: number; readonly stopWatching: ReturnType<typeof watchInert> }>
}

export const modalState = pageSingleton<ModalState>('ui-sdk.modal@2', () => ({
  scrollLocks: new Map(),
  inert: new Map(),
}))
