import { useEffectEvent, useLayoutEffect, useState } from 'react'
import type { RowMessage } from '#src/conversation/message-row/row-message.ts'

type Shown = {
  readonly messages: readonly RowMessage[]
  readonly loaded: boolean
  readonly done: boolean
  readonly latest: boolean
}

/**
 * The message that is being answered or changed, as it is now. It stays while others are on show, and goes when it is
 * deleted.
 */
export function useMessageTarget(shown: Shown, onGone?: (message: RowMessage) => void) {
  const [target, setTarget] = useState<RowMessage>()
  const [gone, setGone] = useState<RowMessage>()
  const listed = target && shown.messages.find(({ id }) => id === target.id)
  const isGone = target !== undefined && !listed && coversTime(shown, target.at)
  if (isGone) {
    setTarget(undefined)
    setGone(target)
  }
  const tell = useEffectEvent((message: RowMessage) => onGone?.(message))
  // At once: somebody may be typing.
  useLayoutEffect(() => {
    if (gone) tell(gone)
  }, [gone])
  return [isGone ? undefined : (listed ?? target), setTarget] as const
}

/** Whether a message of that time would be among those that are on show. */
function coversTime({ messages, loaded, done, latest }: Shown, at: number): boolean {
  if (!loaded) return false
  const [first, last] = [messages[0], messages.at(-1)]
  return (done || (first?.at ?? Infinity) <= at) && (latest || (last?.at ?? -Infinity) >= at)
}
