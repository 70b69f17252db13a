import { useMemo, useState } from 'react'
import { serverPlaceId } from '#src/backend/backend.ts'
import type { BotMood } from '#src/people/avatars/avatar-member.ts'
import { useLastAnswer } from '#src/lib/use-last-answer.ts'
import { usePlaceRoster } from '#src/channels/room/use-place-roster.ts'
import { toPlaceId } from '#src/places/directory/place-id.ts'
import { usePresenceHeartbeat } from '#src/places/presence/presence-lease.ts'
import type { PlaceState } from '../place/place-state.ts'
import { useSame } from './use-same.ts'
import type { OpenRoom } from './screen-shapes.ts'

/** What the open conversation tells the parts around it. */
export type RoomNews = {
  /** What its bots are doing, by their ids. */
  readonly moods: ReadonlyMap<string, BotMood>
  readonly dismiss: NonNullable<OpenRoom['dismiss']>
  readonly jumpToPresent?: () => void
}

/** Who is around the open place, whatever screen shows it. */
export function useOpenRoom({ openRoom = 'dms', me, channel, unreadChannels }: PlaceState) {
  const [news, setRoomNews] = useState<RoomNews | null>(null)
  const isDm = openRoom.startsWith('dm:')
  const placeId = channel && toPlaceId(channel._id, openRoom)
  const room = openRoom === 'dms' ? undefined : openRoom
  const { online, voice, botIdentities, bots, isBotListKnown, botsError } = usePlaceRoster(room, placeId, me?.id)
  usePresenceHeartbeat(room === undefined || isDm ? room : serverPlaceId(room))
  const known = useMemo(() => ({ bots, isBotListKnown }), [bots, isBotListKnown])
  // From one channel to the next, the people below the bots stay where they are.
  const shown = useLastAnswer(isBotListKnown || botsError ? known : undefined, room) ?? known
  const open: OpenRoom = useSame({
    name: openRoom,
    online,
    unread: unreadChannels,
    voice,
    botIdentities,
    ...shown,
    moods: news?.moods,
    dismiss: news?.dismiss,
    jumpToPresent: news?.jumpToPresent,
  })
  return { room: open, setRoomNews }
}
