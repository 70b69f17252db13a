import { type ReactNode, Suspense } from 'react'
import type { VoiceSnapshot } from '../../call/voice-snapshot.ts'
import { CallPane, type CallPaneProps } from './call-pane.tsx'
import { isJoined } from './joined-voice.ts'
import { LateCall, LateCallRow, LateStream } from './load-voice-kit.ts'

// These switches load just before a call.
void LateCall.preload()

// Each decides what of a call a pane shows, if anything.

type SwitchProps = { readonly voice: VoiceSnapshot; readonly leading?: ReactNode }

export function CallStageSwitch(props: CallPaneProps) {
  const { voice } = props
  const isThere = isJoined(voice) || voice.dialing || voice.openingShare
  return voice.callOpen && isThere ? <CallPane {...props} /> : null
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
