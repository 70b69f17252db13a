import type { ReactNode } from 'react'
import { useMemberLook } from '#src/people/looks/member-look.ts'
import type { VoiceSnapshot } from '../../call/voice-snapshot.ts'
import type { CallPerson } from '../../call/voice-target.ts'
import type { CallControlsSpec } from './call-controls.tsx'
import { CallPaneHeader } from './call-pane-header.tsx'
import { CallStage } from './call-stage.tsx'
import { callingStatus, notConnectedLock, shareWaitText, useCallTitle } from './call-texts.ts'
import { CallStageMessage, CallStageWait } from './stage-messages.tsx'

// The stages without a meeting.

type StageProps = { readonly voice: VoiceSnapshot; readonly leading?: ReactNode }

/** A direct call while it rings, or while one is being connected with who rang. */
export function DialingStage({ voice, who, leading }: StageProps & { readonly who: CallPerson }) {
  const { target, answering, stopWatching } = voice
  const title = useCallTitle(target)
  const look = useMemberLook()
  return (
    <>
      <CallPaneHeader
        leading={leading}
        title={title}
        dm={target?.dm}
        status={callingStatus(answering)}
        closeLabel="Hide call"
        onClose={stopWatching}
      />
      <CallStage controls={controlsBefore(voice)}>
        <CallStageMessage
          member={look(who.id, who.name)}
          title={answering ? `Connecting to ${who.name}…` : `Calling ${who.name}…`}
          ringing={!answering}
        />
      </CallStage>
    </>
  )
}

/** The call view while a screen share begins. */
export function ShareWaitStage({ voice, leading }: StageProps) {
  const { target, stopWatching } = voice
  const controls = controlsBefore(voice)
  const title = useCallTitle(target)
  return (
    <>
      <CallPaneHeader leading={leading} title={title} dm={target?.dm} closeLabel="Hide call" onClose={stopWatching} />
      <CallStage controls={{ ...controls, share: { ...controls.share, locked: undefined, busy: shareWaitText } }}>
        <CallStageWait title={shareWaitText} hint="You'll be back in the call in a moment." />
      </CallStage>
    </>
  )
}

function controlsBefore(voice: VoiceSnapshot): CallControlsSpec {
  const { selfMuted, deafened, toggleMute, toggleDeafen, toggleCamera, toggleShare, leave } = voice
  return {
    mic: { on: !selfMuted && !deafened, onToggle: toggleMute },
    deafen: { on: deafened, onToggle: toggleDeafen },
    camera: { on: false, locked: notConnectedLock, onToggle: toggleCamera },
    share: { on: false, locked: notConnectedLock, onToggle: toggleShare },
    onLeave: () => void leave(),
  }
}
