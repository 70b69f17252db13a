import { type ReactNode, Suspense } from 'react'
import { IconButton } from '#design/button/icon-button.tsx'
import type { VoiceSnapshot } from '../../call/voice-snapshot.ts'
import { CallPaneHeader } from '../stage/call-pane-header.tsx'
import { CallStage } from '../stage/call-stage.tsx'
import { Tipped } from '../stage/voice-control-button.tsx'
import { DialingStage, ShareWaitStage } from '../stage/waiting-stages.tsx'
import { isJoined } from './joined-voice.ts'
import { screenShares, useLiveCallControls } from './live-controls.ts'
import { LateCall } from './load-voice-kit.ts'
import { useCallHeader } from './use-call-header.ts'
import { useParticipantEvents } from './use-participant-events.ts'

const updates = ['screenShareUpdate', 'videoUpdate'] as const

export type CallPaneProps = {
  readonly voice: VoiceSnapshot
  readonly leading?: ReactNode
  /** Opens or closes the chat beside the call. */
  readonly onChat?: () => void
  readonly chatOpen?: boolean
}

/** A call from the first ring on. Its controls stay the same ones, since somebody may have a finger on them. */
export function CallPane({ voice, leading, onChat, chatOpen = false }: CallPaneProps) {
  const { target, meeting, dialing, stopWatching, watch } = voice
  useParticipantEvents(meeting, updates)
  return (
    <>
      <CallPaneHeader
        {...useCallHeader(voice)}
        leading={leading}
        closeLabel="Hide call"
        onClose={stopWatching}
        actions={
          meeting &&
          onChat && (
            <Tipped tip={chatOpen ? 'Close chat' : 'Open chat'}>
              <IconButton
                icon="message"
                variant={chatOpen ? 'secondary' : 'ghost'}
                size="icon"
                aria-label="Chat"
                aria-pressed={chatOpen}
                onClick={onChat}
              />
            </Tipped>
          )
        }
      />
      <CallStage
        shares={meeting && screenShares(meeting)}
        onWatch={userId => target && watch(target, userId)}
        controls={useLiveCallControls(voice)}
      >
        {isJoined(voice) ? (
          <Suspense>
            <LateCall voice={voice} />
          </Suspense>
        ) : dialing ? (
          <DialingStage voice={voice} who={dialing} />
        ) : (
          <ShareWaitStage />
        )}
      </CallStage>
    </>
  )
}
