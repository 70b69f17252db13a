import type { VoiceModerationState, VoiceRoomState, VoiceTracks } from '#modules/voice/data.ts'
import { createListeners, type Stop } from '#src/lib/listeners.ts'
import type { MeetingRoom } from './meeting.ts'
import { poll } from './poll.ts'
import { VoiceRpcError, type VoiceClient } from './voice-client.ts'
import { NO_SESSION } from './voice-leave.ts'

const MODERATION_MS = 2000
const ROOM_STATE_MS = 1500
const TRACKS_MS = 2000

const { add: news, tell } = createListeners()
/** Something has changed in a call: looks now, not only when the time has come. */
export const lookAtRoomsNow = tell

/** Follows what the server's owners have done to the caller. */
export const watchMyModeration = (
  client: Pick<VoiceClient, 'myModeration'>,
  scopeId: string,
  onState: (state: VoiceModerationState) => void,
  onError: (error: unknown) => void,
): Stop =>
  poll({ ask: () => client.myModeration({ scopeId }), everyMs: MODERATION_MS, onAnswer: onState, onError, news })

export type RoomStateStore = {
  readonly get: () => VoiceRoomState | undefined
  readonly subscribe: (listener: () => void) => Stop
}

/** A room's ring and people. It asks only while somebody listens. */
export function createRoomStateStore(
  client: Pick<VoiceClient, 'roomState'>,
  scopeId: string,
  roomId: string,
): RoomStateStore {
  const listeners = createListeners()
  let state: VoiceRoomState | undefined
  let stop: Stop | undefined
  return {
    get: () => state,
    subscribe(listener) {
      const end = listeners.add(listener)
      stop ??= poll({
        ask: () => client.roomState({ scopeId, roomId }),
        everyMs: ROOM_STATE_MS,
        news,
        onAnswer(answer) {
          state = answer
          listeners.tell()
        },
      })
      return () => {
        end()
        if (listeners.count() > 0) return
        stop?.()
        stop = undefined
      }
    },
  }
}

/** Somebody in a call, and what they send. */
export type SfuListEntry = {
  readonly userId: string
  readonly name: string
  readonly session: string
  readonly tracks: VoiceTracks
}
export type WatchTracks = (room: MeetingRoom, onList: (list: readonly SfuListEntry[]) => void) => Stop

export const watchSfuTracks =
  (client: Pick<VoiceClient, 'sfuTracks'>): WatchTracks =>
  (room, onList) => {
    const input = scopeAndRoom(room)
    return poll({
      ask: () => client.sfuTracks(input),
      everyMs: TRACKS_MS,
      news,
      // A refusal means that the user was taken out, and isn't on the list either.
      onError: error => {
        if (error instanceof VoiceRpcError && error.status === 403) onList([])
      },
      onAnswer: entries =>
        onList(
          entries
            .filter(({ sessionId }) => !NO_SESSION.has(sessionId))
            .map(({ userId, name, sessionId: session, tracks }) => ({ userId, name, session, tracks })),
        ),
    })
  }

/** A meeting's room names its direct chat in full already. */
function scopeAndRoom({ channelId, dm, serverId }: MeetingRoom) {
  if (!dm && !channelId.startsWith('dm:')) return { scopeId: `server:${serverId ?? channelId}`, roomId: channelId }
  const id = channelId.startsWith('dm:') ? channelId : `dm:${channelId}`
  return { scopeId: id, roomId: id }
}
