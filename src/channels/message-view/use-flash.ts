import { useEffect, useRef, useState } from 'react'

/** How long a message stays highlighted after a jump to it, and how long that takes to fade. */
export const FLASH_MS = 5320
const FADE_MS = 320

export type Flash = { readonly id: string; readonly n: number; readonly phase?: 'on' | 'fading' }

/** The message that somebody has jumped to. `n` rises with every jump, also to the same message. */
export function useFlash() {
  const [flash, setFlash] = useState<Flash>()
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(timer.current), [])

  const fade = (phase: 'fading' | undefined) =>
    setFlash(current => (current ? { id: current.id, n: current.n, ...(phase && { phase }) } : current))
  const start = (id: string) => {
    clearTimeout(timer.current)
    setFlash(current => ({ id, n: (current?.n ?? 0) + 1, phase: 'on' }))
    timer.current = setTimeout(() => {
      fade('fading')
      timer.current = setTimeout(() => fade(undefined), FADE_MS)
    }, FLASH_MS)
  }
  return [flash, start] as const
}
