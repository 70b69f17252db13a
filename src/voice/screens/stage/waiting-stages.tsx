import { useMemberLook } from '#src/people/looks/member-look.ts'
import type { VoiceSnapshot } from '../../call/voice-snapshot.ts'
import type { CallPerson } from '../../call/voice-target.ts'
import { shareWaitText } from './call-texts.ts'
import { CallStageMessage, CallStageWait } from './stage-messages.tsx'

// What the stage shows without a meeting.

type DialingStageProps = { readonly voice: Pick<VoiceSnapshot, 'answering'>; readonly who: CallPerson }

/** A direct call while it rings, or while one is being connected with who rang. */
export function DialingStage({ voice: { answering }, who: { id, name } }: DialingStageProps) {
  const look = useMemberLook()
  const title = answering ? `Connecting to ${name}…` : `Calling ${name}…`
  return <CallStageMessage member={look(id, name)} title={title} ringing={!answering} />
}

/** While a screen share begins. */
export const ShareWaitStage = () => (
  <CallStageWait title={shareWaitText} hint="You'll be back in the call in a moment." />
)
