import { useCallQuality } from '../../audio/call-quality.ts'
import type { VoiceSnapshot } from '../../call/voice-snapshot.ts'
import { callingStatus, callStatus, useCallTitle } from '../stage/call-texts.ts'

/** The name of a call, and how it stands. */
export function useCallHeader(voice: VoiceSnapshot) {
  const { target, meeting, dialing, answering } = voice
  const quality = useCallQuality(meeting)?.quality
  const status = meeting || !dialing ? callStatus(voice, quality === 'poor') : callingStatus(answering)
  return { title: useCallTitle(target), dm: target?.dm, status }
}
