import { type ReactNode, Suspense } from 'react'
import type { VoiceSnapshot } from '../../call/voice-snapshot.ts'
import { DialingStage, ShareWaitStage } from '../stage/waiting-stages.tsx'
import { isJoined } from './joined-voice.ts'
import { LateCall, LateCallRow, LateStream } from './load-voice-kit.ts'

// Whoever loads them is about to be in a call.
void LateCall.preload()

// Each decides what of a call a pane shows, if anything.

type SwitchProps = { readonly voice: VoiceSnapshot; readonly leading?: ReactNode }
type CallSwitchProps = SwitchProps & { readonly onChat?: () => void; readonly chatOpen?: boolean }

export function CallStageSwitch({ voice, leading, ...chat }: CallSwitchProps) {
  const { callOpen, dialing, openingShare } = voice
  if (!callOpen) return null
  if (isJoined(voice)) {
    return (
      <Suspense>
        <LateCall voice={voice} leading={leading} {...chat} />
      </Suspense>
    )
  }
  if (dialing) return <DialingStage voice={voice} who={dialing} leading={leading} />
  return openingShare && <ShareWaitStage voice={voice} leading={leading} />
}

export const StreamStageSwitch = ({ voice, leading }: SwitchProps) =>
  voice.watching !== null &&
  isJoined(voice) && (
    <Suspense>
      <LateStream voice={voice} userId={voice.watching} leading={leading} />
    </Suspense>
  )

export const CallRowSwitch = ({ voice, leading, onOpen }: SwitchProps & { readonly onOpen?: () => void }) =>
  (voice.callOpen || voice.connected) &&
  isJoined(voice) && (
    <Suspense>
      <LateCallRow voice={voice} leading={leading} onOpen={onOpen} />
    </Suspense>
  )
