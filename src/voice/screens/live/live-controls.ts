import type { VoiceSnapshot } from '../../call/voice-snapshot.ts'
import type { SfuMeeting } from '../../transport/meeting.ts'
import type { CallControlsSpec } from '../stage/call-controls.tsx'
import type { ScreenShareEntry } from '../stage/call-stage.tsx'
import { consentTexts, notConnectedLock, shareWaitText } from '../stage/call-texts.ts'
import { peopleIn } from './joined-voice.ts'
import { useParticipantEvents } from './use-participant-events.ts'

export const cameraLockText = "Camera isn't on for this call yet"
export const shareLockText = "Screen share isn't on for this server yet"
export const muteLockText = 'Server muted'
export const deafenLockText = 'Server deafened'

/** Undeafening turns the microphone on again, unless something else keeps it off. */
export const undeafenConsent = ({ deafened, selfMuted, serverMuted }: VoiceSnapshot): string | undefined =>
  deafened && !selfMuted && !serverMuted ? consentTexts.microphone : undefined

const ownUpdates = ['audioUpdate', 'videoUpdate'] as const

/** The controls of a call, also while it is being connected. */
export function useLiveCallControls(voice: VoiceSnapshot): CallControlsSpec {
  const { meeting, listening, deafened, serverMuted, serverDeafened, sharing, openingShare, dialing } = voice
  useParticipantEvents(meeting, ownUpdates)
  const { audioEnabled = !voice.selfMuted && !deafened, videoEnabled = false } = meeting?.self ?? {}
  const lockOf = (can: boolean, text: string) => (can ? undefined : meeting ? text : notConnectedLock)
  return {
    mic: {
      on: audioEnabled,
      listening,
      locked: serverMuted ? muteLockText : undefined,
      onToggle: voice.toggleMute,
    },
    deafen: {
      on: deafened || serverDeafened,
      locked: serverDeafened ? deafenLockText : undefined,
      confirm: undeafenConsent(voice),
      onToggle: voice.toggleDeafen,
    },
    camera: {
      on: videoEnabled,
      locked: lockOf(meeting !== undefined && voice.canVideo, cameraLockText),
      onToggle: voice.toggleCamera,
    },
    share: {
      on: sharing,
      locked: lockOf(sharing || (meeting ? voice.canShare : !dialing), shareLockText),
      busy: openingShare && (meeting || !dialing) ? shareWaitText : undefined,
      onToggle: voice.toggleShare,
    },
    onLeave: () => void voice.leave(),
  }
}

/** Who shares their screen, each person once. */
export function screenShares(meeting: SfuMeeting): ScreenShareEntry[] {
  const shares = new Map<string, ScreenShareEntry>()
  for (const { customParticipantId: id, name, screenShareEnabled } of peopleIn(meeting)) {
    if (screenShareEnabled && id && !shares.has(id)) {
      shares.set(id, { id, name, own: id === meeting.self.customParticipantId })
    }
  }
  return Array.from(shares.values())
}
