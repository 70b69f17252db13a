import { Emitter } from './emitter.ts'

export type ShareTracks = { readonly video?: MediaStreamTrack; readonly audio?: MediaStreamTrack }

type ParticipantEvents = {
  readonly audioUpdate: { readonly audioEnabled: boolean }
  readonly videoUpdate: { readonly videoEnabled: boolean }
  readonly screenShareUpdate: { readonly screenShareEnabled: boolean }
}

/** Somebody else in the call: one for each of their sessions on the voice server. */
export class SfuParticipant extends Emitter<ParticipantEvents> {
  /** Their session. */
  readonly id: string
  /** The person. */
  readonly customParticipantId: string
  readonly name: string

  audioEnabled = false
  audioTrack?: MediaStreamTrack
  /** The microphone that is followed now. */
  pulled?: { readonly name: string; readonly stop: () => void }
  /** They have no microphone. */
  listening = false
  videoEnabled = false
  videoTrack?: MediaStreamTrack
  screenShareEnabled = false
  screenShareTracks: ShareTracks = {}
  /** What they were last seen to send, as it stands in the log. */
  listing = ''

  constructor(id: string, userId: string, name: string) {
    super()
    this.id = id
    this.customParticipantId = userId
    this.name = name
  }

  get userId(): string {
    return this.customParticipantId
  }
}

type ListEvents = {
  readonly [
    Name in 'audioUpdate' | 'videoUpdate' | 'screenShareUpdate' | 'participantJoined' | 'participantLeft'
  ]: SfuParticipant
}

/** Everybody else in the call, in the order in which they came. */
export class ParticipantList extends Emitter<ListEvents> {
  readonly map = new Map<string, SfuParticipant>()

  toArray(): SfuParticipant[] {
    return Array.from(this.map.values())
  }

  get size(): number {
    return this.map.size
  }
}
