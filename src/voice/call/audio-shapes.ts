import type { AudioMiddleware, SfuMeeting } from '../transport/meeting.ts'

export type VoiceGateConfig = {
  readonly mode: 'voice' | 'push-to-talk'
  /** The threshold follows the noise of the room. */
  readonly auto: boolean
  /** dB */
  readonly threshold: number
  /** How long the gate stays open after push-to-talk is released, in ms. */
  readonly releaseDelay: number
}
export type HoldKey = 'push-to-talk' | 'push-to-mute'

/** Decides whether the microphone is heard. It outlives the nodes that it makes. */
export type VoiceGate = {
  readonly middleware: AudioMiddleware
  readonly configure: (config: VoiceGateConfig) => void
  readonly hold: (key: HoldKey, down: boolean) => void
  readonly talking: boolean
  /** The last level in dB when the gate is open, else -100. */
  readonly sent: number
  /** Called after every block, with levels in dB. Returns how to end it. */
  readonly onLevel: (listener: (level: number, talking: boolean, threshold: number) => void) => () => void
}

export type CallAudioSettings = {
  readonly deafened: boolean
  /** By the person's id; 1 where there is none. */
  readonly volumes: Readonly<Record<string, number>>
  readonly mutes: readonly string[]
  /** Whose shared screen is watched: only that one is heard. */
  readonly watching: string | null
}

/** Plays the others. */
export type CallAudio = {
  /** How loud somebody's microphone is, in dB. */
  readonly level: (userId: string) => number
  /** How loud all that is heard is, in dB. */
  readonly output: () => number
  readonly set: (settings: CallAudioSettings) => void
  readonly close: () => void
}

export type VoiceSound =
  | 'join'
  | 'leave'
  | 'peer-join'
  | 'peer-leave'
  | 'mute'
  | 'unmute'
  | 'deafen'
  | 'undeafen'
  | 'ptt-on'
  | 'ptt-off'
  | 'stream-start'
  | 'stream-stop'
  | 'ring'

/** What the controller needs of the page's sound. */
export type AudioParts = {
  readonly createGate: () => VoiceGate
  readonly createCallAudio: (meeting: SfuMeeting) => CallAudio
  readonly playVoiceSound: (sound: VoiceSound) => void
  readonly rnnoiseMiddleware: AudioMiddleware
}
