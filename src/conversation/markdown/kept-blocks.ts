const MAX_KEPT = 64

/** Keeps what was made of a block of code, newest last. The block that wasn't used for longest makes room. */
export function keepBlock<Value>(kept: Map<string, Value>, key: string, value: Value): Value {
  kept.delete(key)
  kept.set(key, value)
  const [oldest] = kept.size > MAX_KEPT ? kept.keys() : []
  if (oldest !== undefined) kept.delete(oldest)
  return value
}
