/** What runs for each key, with the number of those who need it. */
export type SharedHolds<Key> = Map<Key, { count: number; readonly stop: () => void }>

/** Starts the work of the key with its first holder; it stops when the last one lets go. */
export function holdShared<Key>(holds: SharedHolds<Key>, key: Key, start: (key: Key) => () => void): () => void {
  const hold = holds.get(key) ?? { count: 0, stop: start(key) }
  holds.set(key, hold)
  hold.count++
  let isHeld = true
  return () => {
    if (!isHeld) return
    isHeld = false
    hold.count--
    if (hold.count > 0) return
    holds.delete(key)
    hold.stop()
  }
}
