import { consentTexts } from '../stage/call-texts.ts'
import { VoiceDockButton } from '../stage/voice-control-button.tsx'
import type { JoinedVoice } from './joined-voice.ts'
import { cameraLockText } from './live-controls.ts'
import { useParticipantEvents } from './use-participant-events.ts'

const updates = ['videoUpdate'] as const

/** The dock's camera button. */
export function KitCamera({ voice }: { readonly voice: JoinedVoice }) {
  const { meeting, canVideo, toggleCamera } = voice
  useParticipantEvents(meeting, updates)
  const isOn = meeting.self.videoEnabled
  return (
    <VoiceDockButton
      icon={isOn ? 'camera' : 'cameraOff'}
      label={isOn ? 'Turn off camera' : 'Turn on camera'}
      pressed={isOn}
      locked={canVideo ? undefined : cameraLockText}
      data-agent-confirm={isOn ? undefined : consentTexts.camera}
      onClick={toggleCamera}
    />
  )
}
