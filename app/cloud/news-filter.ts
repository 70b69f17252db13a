import type { NewMessageNotice } from './unread-places.ts'

/** Picks the notices that are newer than all before them in their room. What is there at first is no news. */
export function createNewsFilter() {
  let known: ReadonlyMap<string, number> | undefined

  return (notices: readonly NewMessageNotice[]): NewMessageNotice[] => {
    const earlier = known
    const newest = new Map(earlier)
    for (const { room, at } of notices) newest.set(room, Math.max(at, newest.get(room) ?? 0))
    known = newest
    return earlier ? notices.filter(({ room, at }) => at > (earlier.get(room) ?? 0)) : []
  }
}
