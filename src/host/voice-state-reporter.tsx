import { useEffect, useRef } from 'react'
import { sameJson } from '#src/records/same-json.ts'
import type { ShellState } from '#bridge/shell-state.ts'
import { getHost } from './host.ts'

type VoiceState = ShellState['voice']

/** What the desktop application shows and steers of a voice call. */
export type VoiceControls = {
  readonly connected: boolean
  readonly target?: { readonly channelName: string }
  readonly deafened: boolean
  readonly meeting?: { readonly self: OwnAudio }
  toggleMute(): void
  toggleDeafen(): void
  toggleCamera(): void
  leave(): Promise<void>
  hold(key: 'push-to-talk' | 'push-to-mute', down: boolean): void
}
type OwnAudio = {
  readonly audioEnabled: boolean
  on(event: 'audioUpdate', listener: () => void): void
  removeListener(event: 'audioUpdate', listener: () => void): void
}

let shown: VoiceControls | undefined

/** The call that is on the page. */
export const getVoice = (): VoiceControls | undefined => shown

/** Lets the menus, the tray and the shortcuts outside the page know of the call, and act on it. */
export function VoiceStateReporter({ voice }: { readonly voice: VoiceControls }) {
  const { connected, deafened, target, meeting } = voice
  const self = meeting?.self
  const reported = useRef<VoiceState | undefined>(undefined)

  useEffect(() => {
    shown = voice
    const report = () => {
      const state = voiceStateOf(voice)
      if (sameJson(state, reported.current)) return
      reported.current = state
      getHost()?.setVoice(state)
    }
    report()
    self?.on('audioUpdate', report)
    return () => self?.removeListener('audioUpdate', report)
  }, [voice, connected, deafened, target?.channelName, self])

  useEffect(
    () => () => {
      shown = undefined
      reported.current = undefined
      getHost()?.setVoice(null)
    },
    [],
  )
  return null
}

function voiceStateOf({ connected, target, deafened, meeting }: VoiceControls): VoiceState {
  if (!connected) return null
  return { channel: target?.channelName ?? '', muted: meeting?.self.audioEnabled === false, deafened }
}
