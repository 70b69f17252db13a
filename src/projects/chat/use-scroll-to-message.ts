import { type RefObject, useEffect, useEffectEvent, useRef, useState } from 'react'
import { flashFadeMs, flashMs } from '#src/conversation/message-row/mention-flash.ts'

/** The same message is asked for again with another number. */
type Focus = { readonly id: string; readonly n: number }
type Highlight = { readonly id: string; readonly fading: boolean }

/** Finds the row of a message as soon as it is there, and highlights it for a moment. */
export function useScrollToMessage(
  focus: Focus | undefined,
  rows: unknown,
  box: RefObject<HTMLElement | null>,
  onFound: (row: Element) => void,
): Highlight | undefined {
  const handled = useRef<Focus>(undefined)
  const [highlight, setHighlight] = useState<Highlight & Pick<Focus, 'n'>>()

  const find = useEffectEvent(() => {
    if (!focus || (handled.current?.id === focus.id && handled.current.n === focus.n)) return
    const row = box.current?.querySelector(`#${CSS.escape(`message-${focus.id}`)}`)
    if (!row) return
    handled.current = focus
    onFound(row)
    setHighlight({ ...focus, fading: false })
  })
  useEffect(() => {
    const frame = requestAnimationFrame(() => find())
    return () => cancelAnimationFrame(frame)
  }, [focus?.id, focus?.n, rows])

  useEffect(() => {
    if (!highlight) return undefined
    const next = highlight.fading ? undefined : { ...highlight, fading: true }
    const timer = setTimeout(() => setHighlight(next), highlight.fading ? flashFadeMs : flashMs)
    return () => clearTimeout(timer)
  }, [highlight])
  return highlight
}
