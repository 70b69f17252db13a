import { readStateRecords } from '#modules/read-state/records.ts'
import { useNativeView } from '#src/backend/modules/native-view.ts'

/** All screens ask with the same input, so that one answer serves them. */
export const EVERYWHERE = { limit: 100 } as const

export const useUnreadPlaces = () => useNativeView(readStateRecords, 'mine', EVERYWHERE)
