import { useEffect, useRef, useState } from 'react'
import { flashFadeMs, flashMs } from '#src/conversation/message-row/mention-flash.ts'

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
      timer.current = setTimeout(() => fade(undefined), flashFadeMs)
    }, flashMs)
  }
  return [flash, start] as const
}
