import type { VoiceTracks } from '#modules/voice/data.ts'
import type { Emitter } from './emitter.ts'
import type { ParticipantList } from './participants.ts'
import type { LeaveState, SfuSelf } from './sfu-self.ts'

/** Makes the node through which the microphone's sound goes in the given context. */
export type AudioMiddleware = (context: AudioContext) => AudioNode | Promise<AudioNode>

/** A direct call's channel is `dm:<chat>`. */
export type MeetingRoom = { readonly channelId: string; readonly dm?: boolean; readonly serverId?: string }

export type ConnectionState = 'new' | 'connecting' | 'connected' | 'reconnecting' | 'closed'
export type MetaEvents = { readonly socketConnectionUpdate: { readonly state: ConnectionState } }

/** One attempt to be in one call. Once left it is never used again. */
export type SfuMeeting = {
  readonly room: MeetingRoom
  readonly self: SfuSelf
  readonly participants: { readonly joined: ParticipantList }
  readonly meta: Emitter<MetaEvents>
  readonly joined: boolean
  readonly left: boolean

  /** Begins what a join needs, while the microphone is still being opened. */
  readonly prepare: () => Promise<void>
  readonly join: () => Promise<void>
  readonly leave: (state?: LeaveState, error?: unknown) => Promise<void>
  /** Leaves because of the error. */
  readonly fail: (error: unknown) => void

  readonly setMic: (on: boolean) => Promise<void>
  /** Opens the microphone of somebody who only listened. */
  readonly unlisten: () => Promise<void>
  readonly setCamera: (on: boolean) => Promise<void>
  readonly setShare: (on: boolean) => Promise<void>
  /** Makes the microphone's chain anew. `reopen`: also the microphone itself. */
  readonly rebuild: (reopen?: boolean) => Promise<void>

  /** What the others can get of us. */
  readonly sending: () => VoiceTracks
  readonly announceTracks: () => void
}
