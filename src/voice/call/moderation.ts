import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import type { VoiceModerationState } from '#modules/voice/data.ts'
import { unasked } from '#src/lib/asked-first.ts'
import type { Stop } from '#src/lib/listeners.ts'
import { watchMyModeration } from '../transport/room-polls.ts'
import { VoiceRpcError, type VoiceClient } from '../transport/voice-client.ts'
import type { CallStore } from './call-state.ts'
import type { VoiceTarget } from './voice-target.ts'

type Tools = {
  readonly store: CallStore
  readonly client: VoiceClient
  readonly join: (target: VoiceTarget) => Promise<boolean>
}

/** Whether somebody is no longer in the call's server, which then refuses them. */
export const isRemoved = async (client: VoiceClient, { serverId }: VoiceTarget): Promise<boolean> =>
  serverId !== undefined &&
  client.myModeration({ scopeId: `server:${serverId}` }).then(
    () => false,
    (error: unknown) => error instanceof VoiceRpcError && error.status === 403,
  )

/** Does what the owners of the call's server want: mute, deafen, and move to another room. */
export function followModeration({ store, client, join }: Tools) {
  let serverId: string | undefined
  let stop: Stop = () => {}
  let seenMoveAt: number | undefined
  let handledMoveAt: number | undefined

  const acknowledge = (scopeId: string, at: number) => {
    handledMoveAt = at
    client.ackMove({ scopeId, at }).catch(() => {}) // it isn't followed twice anyway
  }

  function take({ scopeId, serverDeafened, serverMuted: isMuted, move }: VoiceModerationState): void {
    const { serverMuted: wasMuted, selfMuted, deafened, target, meeting } = store.get()
    const serverMuted = isMuted || serverDeafened
    seenMoveAt = move?.at
    store.set({ serverDeafened, serverMuted })
    if (!meeting) return
    const { self } = meeting
    if (serverMuted && self.audioEnabled) {
      void self.disableAudio()
      defaultToaster(`The server owner ${serverDeafened ? 'deafened' : 'muted'} you`)
    } else if (wasMuted && !serverMuted && !selfMuted && !deafened) {
      void self.enableAudio()
    }
    if (!target || !move || move.at === handledMoveAt) return
    acknowledge(scopeId, move.at)
    if (move.roomId === target.channelId) return
    const channelName = move.roomName ?? move.roomId
    defaultToaster(`The server owner moved you to ${channelName}`)
    void unasked(() => join({ ...target, channelId: move.roomId, channelName }))
  }

  return {
    /** Follows the server of the call; none for a direct call. */
    follow(next: string | undefined): void {
      if (next === serverId) return
      stop()
      serverId = next
      seenMoveAt = handledMoveAt = undefined
      store.set({ serverMuted: false, serverDeafened: false })
      const onError = (error: unknown) => console.warn("[voice] couldn't refresh your server mute", error)
      stop = next ? watchMyModeration(client, `server:${next}`, take, onError) : () => {}
    },

    /** Whether one begins muted. */
    async isMuted(): Promise<boolean> {
      if (!serverId) return false
      const answer = await client.myModeration({ scopeId: `server:${serverId}` }).catch(() => undefined)
      if (answer) seenMoveAt = answer.move?.at
      return store.get().serverMuted || answer?.serverMuted === true || answer?.serverDeafened === true
    },

    /** A move from before the join is over: whoever joins since has chosen the room. */
    skipMove(): void {
      if (serverId && seenMoveAt !== undefined) acknowledge(`server:${serverId}`, seenMoveAt)
    },
  }
}
