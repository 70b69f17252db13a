import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { IconButton } from '#design/button/icon-button.tsx'
import { dimensionTokens } from '#design/tokens/tokens.stylex.ts'
import { useMemberLook } from '#src/people/looks/member-look.ts'
import { CallPaneHeader } from '../stage/call-pane-header.tsx'
import { consentTexts } from '../stage/call-texts.ts'
import { CallMemberTile, CallTileGrid } from '../stage/call-tiles.tsx'
import { CallTrackVideo } from '../stage/call-video.tsx'
import { CallStageMessage } from '../stage/stage-messages.tsx'
import { Tipped, VoiceIconToggle } from '../stage/voice-control-button.tsx'
import { type JoinedVoice, peopleIn } from './joined-voice.ts'
import { muteLockText } from './live-controls.ts'
import { useCallHeader } from './use-call-header.ts'
import { useLevelBinder } from './use-level-binder.ts'
import { useParticipantEvents } from './use-participant-events.ts'

const rowUpdates = ['audioUpdate'] as const

type KitCallProps = { readonly voice: JoinedVoice }

/** What the stage shows of a call that has begun. */
export function KitCall({ voice }: KitCallProps) {
  const { target, meeting, calling, awaited, leftBy } = voice
  const { self, participants } = meeting
  const look = useMemberLook()
  if (calling) {
    return <CallStageMessage member={look(calling.id, calling.name)} title={`Calling ${calling.name}…`} ringing />
  }
  if (awaited) {
    return <CallStageMessage member={look(awaited.id, awaited.name)} title={`Connecting to ${awaited.name}…`} />
  }
  if (leftBy) {
    const title = `${leftBy.name} left the call`
    return <CallStageMessage member={look(leftBy.id, leftBy.name)} title={title} hint="Ending the call…" />
  }
  if (participants.joined.size === 0 && !self.videoEnabled) {
    const hint = target?.dm ? undefined : `Anyone in ${target?.serverName} can join.`
    return (
      <CallStageMessage member={look(self.customParticipantId, self.name)} title="Waiting for others" hint={hint} />
    )
  }
  return <People voice={voice} />
}

function People({ voice }: KitCallProps) {
  const { meeting } = voice
  const look = useMemberLook()
  const bindLevel = useLevelBinder(voice)
  return (
    <CallTileGrid>
      {sessionsByPerson(meeting).map(([id, sessions]) => {
        const name = sessions[0]?.name ?? ''
        const seen = sessions.find(({ videoEnabled, videoTrack }) => videoEnabled && videoTrack)
        return (
          <CallMemberTile
            key={id}
            member={look(id, name)}
            muted={sessions.every(({ audioEnabled, listening }) => !audioEnabled && !listening)}
            listening={sessions.every(({ listening }) => listening)}
            tileRef={tile => bindLevel(id, tile)}
            video={
              seen?.videoTrack && (
                <CallTrackVideo track={seen.videoTrack} label={`${name}'s camera`} mirror={seen === meeting.self} />
              )
            }
          />
        )
      })}
    </CallTileGrid>
  )
}

/** Somebody who has joined on two computers is one person. */
function sessionsByPerson(meeting: JoinedVoice['meeting']) {
  const people = new Map<string, ReturnType<typeof peopleIn>[number][]>()
  for (const session of peopleIn(meeting)) {
    const { customParticipantId: id } = session
    people.set(id, [...(people.get(id) ?? []), session])
  }
  return [...people]
}

type KitCallRowProps = KitCallProps & {
  readonly leading?: ReactNode
  /** The way back to the call. */
  readonly onOpen?: () => void
}

/** The call as one line above a chat. */
export function KitCallRow({ voice, leading, onOpen }: KitCallRowProps) {
  const { meeting, listening, serverMuted, toggleMute, leave } = voice
  useParticipantEvents(meeting, rowUpdates)
  const isOn = meeting.self.audioEnabled
  const isOff = !isOn && !listening
  return (
    <CallPaneHeader
      {...useCallHeader(voice)}
      leading={leading}
      onOpen={onOpen}
      actions={
        <>
          <VoiceIconToggle
            icon={isOn ? 'microphone' : 'microphoneOff'}
            label={listening ? 'Turn on microphone' : isOn ? 'Mute' : 'Unmute'}
            off={isOff}
            pressed={isOff}
            locked={serverMuted ? muteLockText : undefined}
            tipSide="left"
            data-agent-confirm={isOn ? undefined : consentTexts.microphone}
            onClick={toggleMute}
          />
          <Tipped tip="Leave call">
            <IconButton
              icon="hangUp"
              variant="destructive"
              aria-label="Leave call"
              data-agent-confirm="Leaves the call"
              onClick={() => void leave()}
            />
          </Tipped>
          <span {...stylex.props(styles.hidden)} />
        </>
      }
    />
  )
}

const styles = stylex.create({
  /** “Hide call” stood here: a second press on it does nothing. */
  hidden: { width: dimensionTokens.heightMedium },
})
