import type { ChatPlaceId } from '#modules/fields.ts'

const KIND = /^(?:channel|dm):/

const isChatPlace = (id: string): id is ChatPlaceId => KIND.test(id)

/** The place that a route or a list names by its bare id. `room` is the server, or `dm:<id>`. */
export function toPlaceId(id: string, room?: string): ChatPlaceId {
  if (isChatPlace(id)) return id
  return room?.startsWith('dm:') ? `dm:${id}` : `channel:${id}`
}

/** The id of a channel, thread or direct chat by itself. Other places keep their kind. */
export const placeLocalId = (placeId: string): string => placeId.replace(KIND, '')
