import type { ReactNode } from 'react'
import { useMemberLook } from '#src/people/looks/member-look.ts'
import { CallPaneHeader } from '../stage/call-pane-header.tsx'
import { CallStage } from '../stage/call-stage.tsx'
import { CallMemberTile, CallTileGrid } from '../stage/call-tiles.tsx'
import { CallTrackVideo } from '../stage/call-video.tsx'
import { StageText } from '../stage/stage-messages.tsx'
import { type JoinedVoice, peopleIn } from './joined-voice.ts'
import { useLiveCallControls } from './live-controls.ts'
import { useParticipantEvents } from './use-participant-events.ts'

const updates = ['screenShareUpdate', 'videoUpdate'] as const

type KitStreamProps = {
  readonly voice: JoinedVoice
  /** Whose screen it is. */
  readonly userId: string
  readonly leading?: ReactNode
}

/** One person's shared screen. */
export function KitStream({ voice, userId, leading }: KitStreamProps) {
  const { meeting, stopWatching } = voice
  useParticipantEvents(meeting, updates)
  const look = useMemberLook()
  const sessions = peopleIn(meeting).filter(({ customParticipantId }) => customParticipantId === userId)
  const sharer = sessions.find(({ screenShareEnabled }) => screenShareEnabled) ?? sessions[0]
  const isLive = sharer?.screenShareEnabled === true
  const status = sharer === meeting.self ? 'Your stream' : 'Streaming'
  return (
    <>
      <CallPaneHeader
        leading={leading}
        title={sharer?.name ?? 'Stream'}
        status={isLive ? status : undefined}
        closeLabel="Close stream"
        onClose={stopWatching}
      />
      <CallStage controls={useLiveCallControls(voice)}>
        {isLive ? (
          <CallTileGrid>
            <CallMemberTile
              member={look(userId, sharer.name)}
              screen
              video={
                <CallTrackVideo
                  track={sharer.screenShareTracks.video}
                  label={`${sharer.name}'s screen`}
                  fit="contain"
                />
              }
            />
          </CallTileGrid>
        ) : (
          <StageText
            title={sharer ? `${sharer.name} isn't streaming` : 'The stream ended'}
            hint="When they go live again, click LIVE next to their name."
          />
        )}
      </CallStage>
    </>
  )
}
