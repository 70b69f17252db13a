import type { VoiceSnapshot } from '../../call/voice-snapshot.ts'
import { deafenLockText, muteLockText, shareLockText, undeafenConsent } from '../live/live-controls.ts'
import { consentTexts, shareWaitText } from '../stage/call-texts.ts'
import { VoiceDockButton } from '../stage/voice-control-button.tsx'

// They read what the person wants, so that they work before there is a meeting.

type DockButtonProps = { readonly voice: VoiceSnapshot }

export function DockMuteButton({ voice }: DockButtonProps) {
  const { selfMuted, serverMuted, deafened, listening, toggleMute } = voice
  // Deafening turns the microphone off too.
  const isOff = (selfMuted || serverMuted || deafened) && !listening
  return (
    <VoiceDockButton
      icon={isOff || listening ? 'microphoneOff' : 'microphone'}
      label={listening ? 'Turn on microphone' : isOff ? 'Unmute' : 'Mute'}
      pressed={isOff}
      locked={serverMuted ? muteLockText : undefined}
      data-agent-confirm={isOff || listening ? consentTexts.microphone : undefined}
      onClick={toggleMute}
    />
  )
}

export function DockDeafenButton({ voice }: DockButtonProps) {
  const { deafened, serverDeafened, toggleDeafen } = voice
  const isDeafened = deafened || serverDeafened
  return (
    <VoiceDockButton
      icon={isDeafened ? 'headphonesOff' : 'headphones'}
      label={isDeafened ? 'Undeafen' : 'Deafen'}
      pressed={isDeafened}
      locked={serverDeafened ? deafenLockText : undefined}
      data-agent-confirm={undeafenConsent(voice)}
      onClick={toggleDeafen}
    />
  )
}

export function DockShareButton({ voice }: DockButtonProps) {
  const { sharing, canShare, connected, openingShare, toggleShare } = voice
  const lock = connected ? shareLockText : "You can share once you're connected"
  return (
    <VoiceDockButton
      icon="screenShare"
      label={sharing ? 'Stop sharing' : 'Share your screen'}
      pressed={sharing}
      locked={sharing || canShare ? undefined : lock}
      busy={openingShare ? shareWaitText : undefined}
      data-agent-confirm={sharing ? undefined : consentTexts.screen}
      onClick={toggleShare}
    />
  )
}
