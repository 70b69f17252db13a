import { createListeners, type Stop } from '#src/lib/listeners.ts'

/** Whether this window leads, and who wants to know. */
export function leadership() {
  const changes = createListeners<[boolean]>()
  let leads = false
  let ended = false

  const isLeader = () => leads

  /** Changes without a word: whoever asked for the lead learns it from the answer. */
  const take = () => void (leads = true)

  const announce = (value: boolean) => {
    if (value === leads) return
    leads = value
    if (!ended) changes.tell(value)
  }

  const onLeadershipChange = (listener: (leads: boolean) => void): Stop => {
    let listens = true
    const stop = changes.add(listener)
    if (leads) queueMicrotask(() => leads && listens && !ended && listener(true))
    return () => {
      listens = false
      stop()
    }
  }

  const forget = () => void (ended = true)

  return { isLeader, take, announce, onLeadershipChange, forget }
}
