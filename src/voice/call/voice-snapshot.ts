import type { SfuMeeting } from '../transport/meeting.ts'
import type { HoldKey, VoiceGate } from './audio-shapes.ts'
import type { VoiceProblem } from './voice-problem.ts'
import type { CallPerson, VoiceTarget } from './voice-target.ts'

export type VoiceFailure = { readonly target: VoiceTarget; readonly problem: VoiceProblem }

export type CallOptions = {
  /** Somebody is in the chat's room already. */
  readonly going?: boolean
  /** Ends the call when nobody answers. */
  readonly wait?: boolean
  readonly selfId: string
}

export type VoiceActions = {
  /** Whether one is connected. */
  readonly join: (target: VoiceTarget) => Promise<boolean>
  readonly leave: () => Promise<void>
  readonly toggleMute: () => void
  readonly toggleDeafen: () => void
  readonly toggleCamera: () => void
  readonly toggleShare: () => void
  readonly hold: (key: HoldKey, down: boolean) => void
  /** Watches the screen that somebody shares, and joins the call for it. */
  readonly watch: (target: VoiceTarget, userId: string) => void
  readonly stopWatching: () => void
  readonly openCall: () => void
  readonly dismissFailed: () => void
  readonly call: (target: VoiceTarget, who: CallPerson, options: CallOptions) => Promise<boolean>
  readonly answer: (target: VoiceTarget, who: CallPerson) => Promise<boolean>
  readonly awaitAnswer: (who: CallPerson, seen?: boolean) => void
}

/** The page's one call as the screens see it. Every change makes a new one. */
export type VoiceSnapshot = VoiceActions & {
  /** Only while connected. */
  readonly meeting?: SfuMeeting
  readonly target: VoiceTarget | null
  readonly connected: boolean
  readonly reconnecting: boolean
  readonly deafened: boolean
  readonly selfMuted: boolean
  /** In the call without a microphone. */
  readonly listening: boolean
  /** Muted or deafened by the server. */
  readonly serverMuted: boolean
  readonly serverDeafened: boolean
  readonly gate: VoiceGate
  /** How loud somebody is, in dB. */
  readonly level: (userId: string) => number
  readonly sharing: boolean
  readonly canShare: boolean
  readonly canVideo: boolean
  readonly openingShare: boolean
  /** Whose shared screen is watched. */
  readonly watching: string | null
  /** The call view is open. */
  readonly callOpen: boolean
  /** Whom one waits for after ringing them. */
  readonly calling: CallPerson | null
  /** Whom one waits for after answering them. */
  readonly awaited: CallPerson | null
  /** Whom one is being connected with. */
  readonly dialing: CallPerson | null
  /** Being connected after somebody else's ring. */
  readonly answering: boolean
  /** Who just left a call between two. */
  readonly leftBy: CallPerson | null
  readonly failed: VoiceFailure | null
}

/** Made for one subscriber: ending any subscription ends the call. */
export type VoiceController = {
  readonly getSnapshot: () => VoiceSnapshot
  readonly subscribe: (listener: () => void) => () => void
}
