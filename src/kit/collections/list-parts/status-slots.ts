import type { SlotSpec } from '#kit/core/declaring/declaration.ts'
import type { ListStatus } from './load-more.ts'

type StatusState = { status: ListStatus }
type StatusApi = {
  readonly internal: {
    readonly isEmpty: () => boolean
    readonly itemCount: () => number
    readonly filterQuery: () => string
  }
}

/** What a list says in place of its items. */
export const emptySlot = {
  role: 'status',
  state: ({ status }, { api }) => ({
    loading: status === 'loading',
    empty: api.internal.isEmpty(),
    query: api.internal.filterQuery(),
  }),
  attrs: ({ status }, { api }) => ({ ...liveRegion(status), 'data-empty': api.internal.isEmpty() ? '' : null }),
} satisfies SlotSpec<StatusState, StatusApi>

/** What a list says of how it is getting its items. */
export const statusSlot = {
  role: 'status',
  state: ({ status }, { api }) => ({ status, loading: status === 'loading', count: api.internal.itemCount() }),
  attrs: ({ status }) => liveRegion(status),
} satisfies SlotSpec<StatusState, StatusApi>

const liveRegion = (status: ListStatus) => ({
  'aria-live': 'polite',
  'aria-atomic': 'true',
  'data-loading': status === 'loading' ? '' : null,
})
