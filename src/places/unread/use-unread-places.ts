import { readStateRecords } from '#modules/read-state/records.ts'
import { useNativeView } from '#src/backend/modules/native-view.ts'

/** Whoever asks what is unread asks this, so that one answer serves all. */
export const EVERYWHERE = { limit: 100 } as const

export const useUnreadPlaces = () => useNativeView(readStateRecords, 'mine', EVERYWHERE)
