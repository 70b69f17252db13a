import { useCallback } from 'react'
import type { Stop } from '#src/lib/listeners.ts'
import { useSteady } from '#src/lib/use-steady.ts'
import type { VoiceSnapshot } from '../../call/voice-snapshot.ts'
import { levelFraction } from '../../audio/levels.ts'

export type BindLevel = (userId: string, element: HTMLElement | null) => Stop

/** Keeps how loud somebody is in an element's `--level`, on every frame and without drawing anything anew. */
export function useLevelBinder(voice: Pick<VoiceSnapshot, 'level'>): BindLevel {
  const { level } = useSteady({ level: voice.level })
  return useCallback(
    (userId, element) => {
      if (!element) return () => {}
      let frame = 0
      let shown = -1
      const show = () => {
        const fraction = levelFraction(level(userId))
        // Most people are silent most of the time.
        if (fraction !== shown) element.style.setProperty('--level', String(fraction))
        shown = fraction
        frame = requestAnimationFrame(show)
      }
      show()
      return () => cancelAnimationFrame(frame)
    },
    [level],
  )
}
