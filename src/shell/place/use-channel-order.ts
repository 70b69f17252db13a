import { useState } from 'react'
import { channelOrder } from './channel-sections.ts'
import { inOrder } from './channel-order.ts'

type Listed = Parameters<typeof channelOrder>[0][number]
/** Takes all ids in their new order. Without a truthy answer the old order comes back. */
export type OnReorder = (ids: readonly string[]) => unknown

/** The channels as the person has just arranged them, until the server has them so or refuses. */
export function useChannelOrder<Channel extends Listed>(channels: readonly Channel[], onReorder?: OnReorder) {
  const given = channelOrder(channels)
  const from = given.join(' ')
  const [arranged, setArranged] = useState<{ readonly from: string; readonly ids: readonly string[] }>()
  const own = arranged?.from === from ? arranged.ids : undefined

  const forget = (ids: readonly string[]) => setArranged(now => (now?.ids === ids ? undefined : now))
  return {
    channels: own ? inOrder(channels, own) : channels,
    order: own ?? given,
    /** Only shows the order, as during a drag. */
    arrange: (ids: readonly string[] | undefined) => setArranged(ids && { from, ids }),
    async commit(ids: readonly string[] | undefined = own) {
      if (!ids || !onReorder) return
      setArranged({ from, ids })
      const isTaken = await Promise.resolve(onReorder(ids)).catch(() => false) // whoever refuses says why
      if (!isTaken) forget(ids)
    },
  }
}
