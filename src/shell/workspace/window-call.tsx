import { useRouter } from '@tanstack/react-router'
import { createContext, type ReactNode, use, useEffect, useMemo } from 'react'
import { VoiceStateReporter } from '#src/host/voice-state-reporter.tsx'
import { usePathname } from '#src/navigation/navigation.ts'
import { useVoice } from '#src/voice/call/use-voice.ts'
import type { VoiceSnapshot } from '#src/voice/call/voice-snapshot.ts'
import { isInWorkspace } from '../place/is-in-workspace.ts'

const WindowCallContext = createContext<VoiceSnapshot | null>(null)

/** Holds the window's call around all pages: it goes on when an invitation or another page takes the workspace's place. */
export function WindowCall({ children }: { readonly children: ReactNode }) {
  const voice = useVoice()
  const isAway = !isInWorkspace(useRouter(), usePathname())
  const { stopWatching } = voice
  useEffect(() => {
    if (isAway) stopWatching() // or it would cover the place to which one comes back
  }, [isAway, stopWatching])
  const hostVoice = useMemo(() => ({ ...voice, target: voice.target ?? undefined }), [voice])
  return (
    <WindowCallContext value={voice}>
      <VoiceStateReporter voice={hostVoice} />
      {children}
    </WindowCallContext>
  )
}

export function useWindowCall(): VoiceSnapshot {
  const voice = use(WindowCallContext)
  if (!voice) throw new Error('There is no WindowCall around this')
  return voice
}
