import { Suspense } from 'react'
import { voiceRecords } from '#modules/voice/records.ts'
import { Presence, PresenceItem } from '#design/motion/presence.tsx'
import { Meta } from '#design/type/text.tsx'
import { registerPersistentElement } from '#kit/behaviours/persistent-elements.ts'
import { currentProfileId } from '#src/backend/backend.ts'
import { openVoiceSettings } from '#src/host/voice-settings.ts'
import { useRecordsView } from '#src/records/records-binding.tsx'
import { useCallQuality } from '../../audio/call-quality.ts'
import { problemAction } from '../../call/voice-problem.ts'
import type { VoiceFailure, VoiceSnapshot } from '../../call/voice-snapshot.ts'
import type { VoiceTarget } from '../../call/voice-target.ts'
import { isJoined } from '../live/joined-voice.ts'
import { LateCamera } from '../live/load-voice-kit.ts'
import { useCallTitle } from '../stage/call-texts.ts'
import { VoiceDockButton } from '../stage/voice-control-button.tsx'
import { DockDeafenButton, DockMuteButton, DockShareButton } from './dock-buttons.tsx'
import { VoiceAlertCard } from './voice-alert-card.tsx'
import { VoiceCard } from './voice-card.tsx'

type VoiceDockProps = { readonly voice: VoiceSnapshot }

/** The call, or why there is none, at the foot of the sidebar. */
export function VoiceDock({ voice }: VoiceDockProps) {
  const { target, failed } = voice
  return (
    <Presence initial={false}>
      {target && (
        <PresenceItem key="call" ref={keepAtHand}>
          <Call voice={voice} target={target} />
        </PresenceItem>
      )}
      {!target && failed && (
        <PresenceItem key="failure">
          <Failure voice={voice} failed={failed} />
        </PresenceItem>
      )}
    </Presence>
  )
}

/** One mutes oneself in a hurry, whatever dialog is open. */
const keepAtHand = (card: HTMLElement | null) => (card ? registerPersistentElement(card) : undefined)

function Call({ voice, target }: VoiceDockProps & { readonly target: VoiceTarget }) {
  const { meeting, connected, reconnecting, leave, openCall } = voice
  const title = useCallTitle(target)
  const place = `${target.dm ? target.channelName : title}, ${target.serverName}`
  return (
    <VoiceCard
      state={reconnecting ? 'reconnecting' : connected ? 'connected' : 'connecting'}
      stats={useCallQuality(meeting)}
      place={place}
      note={target.serverId && <UsageNote serverId={target.serverId} />}
      onLeave={() => void leave()}
      onOpen={connected ? openCall : undefined}
    >
      <DockMuteButton voice={voice} />
      <DockDeafenButton voice={voice} />
      {isJoined(voice) && (
        <Suspense>
          <LateCamera voice={voice} />
        </Suspense>
      )}
      <DockShareButton voice={voice} />
      <VoiceDockButton icon="settings" label="Voice settings" pressed={false} onClick={openVoiceSettings} />
    </VoiceCard>
  )
}

function UsageNote({ serverId }: { readonly serverId: string }) {
  const { data } = useRecordsView(voiceRecords, 'usage', { scopeId: `server:${serverId}` })
  const { near = false, usedHours = 0, capHours } = data ?? {}
  if (!near && capHours === undefined) return null
  const hours = capHours === undefined ? undefined : `${usedHours} of ${capHours} free voice hours used this month`
  return (
    <Meta as="p" title={hours}>
      {near ? 'This server is close to its free voice time for the month.' : hours}
    </Meta>
  )
}

function Failure({ voice, failed }: VoiceDockProps & { readonly failed: VoiceFailure }) {
  const { target, problem } = failed
  // In a call of two the other person has left by now, so they are rung again.
  const ring = () =>
    voice.call(target, { id: '', name: target.channelName.slice(1) }, { selfId: currentProfileId() ?? '' })
  const rejoin = { label: 'Rejoin', onAction: () => void (target.pair ? ring() : voice.join(target)) }
  return (
    <VoiceAlertCard
      title={problem.title}
      description={problem.description}
      place={`${target.channelName}, ${target.serverName}`}
      action={problemAction(problem, rejoin.onAction, rejoin.label) ?? rejoin}
      onDismiss={voice.dismissFailed}
    />
  )
}
