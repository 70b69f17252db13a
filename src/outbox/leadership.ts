import type { Stop } from '#live/live-transport.ts'

/** Whether this window leads, and who wants to know. */
export function leadership() {
  const listeners = new Set<(leads: boolean) => void>()
  let leads = false

  const isLeader = () => leads

  /** Changes without a word: whoever asked for the lead learns it from the answer. */
  const take = () => void (leads = true)

  const announce = (value: boolean) => {
    if (value === leads) return
    leads = value
    for (const listener of new Set(listeners)) listener(value)
  }

  const onLeadershipChange = (listener: (leads: boolean) => void): Stop => {
    listeners.add(listener)
    if (leads) queueMicrotask(() => leads && listeners.has(listener) && listener(true))
    return () => void listeners.delete(listener)
  }

  const forget = () => listeners.clear()

  return { isLeader, take, announce, onLeadershipChange, forget }
}
