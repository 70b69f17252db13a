import { useEffect, useEffectEvent, useState } from 'react'
import type { HistoryWindow, MessagePage } from './use-message-page.ts'
import type { PlaceHistory } from './place-history.ts'
import { toastNoSource } from './use-catch-up.ts'

/** How many messages a jump shows from before its target, and from there on. */
const JUMP_OLDER = 10
const JUMP_NEWER = 40
/** How many more each time somebody scrolls to an end of them. */
const STEP = 50

/** Where in a conversation's history somebody has jumped to. */
type JumpTarget = {
  readonly channelId: string
  readonly id: string
  readonly n: number
  readonly exact: boolean
  /** Without a part of its own, all of the latest messages are on show. */
  readonly window?: HistoryWindow
}

export function useJump(channelId: string | undefined) {
  const [last, setLast] = useState<JumpTarget>()
  const [count, setCount] = useState(0)
  const target = last?.channelId === channelId ? last : undefined

  const grow = (end: 'older' | 'newer') =>
    setLast(current => {
      const window = current?.window
      return current && window ? { ...current, window: { ...window, [end]: window[end] + STEP } } : current
    })

  return {
    target,
    /** `isShown`: the message is on the page already, so the page stays as it is. */
    jump(to: { channelId: string; id: string; at?: number; exact: boolean }, isShown: boolean) {
      const { at, ...wanted } = to
      const around = at === undefined ? undefined : { at, older: JUMP_OLDER, newer: JUMP_NEWER }
      setCount(count + 1)
      setLast({ ...wanted, n: count + 1, window: isShown && !to.exact ? target?.window : around })
    },
    showOlder: () => grow('older'),
    showNewer: () => grow('newer'),
    leave: () => setLast(undefined),
  }
}

/**
 * Ends a jump once its message shows among the newest ones: who comes back later has read on. An exact jump to a
 * message that isn't there ends too, and says so.
 */
export function useJumpEnd(
  { target, leave }: Pick<ReturnType<typeof useJump>, 'target' | 'leave'>,
  page: MessagePage | null | undefined,
  history: PlaceHistory | undefined,
) {
  const isThere = target !== undefined && page?.messages.some(({ id }) => id === target.id) === true
  const isMissing = target?.exact === true && page !== undefined && !isThere
  const isDone = isThere && page?.latest === true
  const end = useEffectEvent(leave)
  useEffect(() => {
    if (isDone) end()
  }, [isDone, target?.n])
  const giveUp = useEffectEvent(() => {
    leave()
    toastNoSource()
  })
  /** The jump for which the newest messages were read. Those that show at first may be from the last time. */
  const [readFor, setReadFor] = useState<number>()
  const n = target?.n
  useEffect(() => {
    if (!isMissing) return
    if (readFor === n) giveUp()
    else void history?.refresh().then(() => setReadFor(n))
  }, [isMissing, readFor, n, history])
}
