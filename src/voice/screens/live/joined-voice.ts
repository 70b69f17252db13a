import type { VoiceSnapshot } from '../../call/voice-snapshot.ts'
import type { SfuMeeting } from '../../transport/meeting.ts'

/** A call that has begun. */
export type JoinedVoice = VoiceSnapshot & { readonly meeting: SfuMeeting }

export const isJoined = (voice: VoiceSnapshot): voice is JoinedVoice => voice.meeting !== undefined

/** Everybody in the call, oneself first. */
export const peopleIn = ({ self, participants }: SfuMeeting) => [self, ...participants.joined.toArray()]
