/** Gives the last result again until an argument changes. */
export function keepLast<Args extends unknown[], Result>(make: (...args: Args) => Result): (...args: Args) => Result {
  let last: { readonly args: Args; readonly result: Result } | undefined
  return (...args) => {
    const isSame = last?.args.every((arg, index) => Object.is(arg, args[index]))
    if (!last || !isSame) last = { args, result: make(...args) }
    return last.result
  }
}

/** Makes one result for each object, for as long as the object lives. */
export function keepFor<Key extends object, Result>(make: (key: Key) => Result): (key: Key) => Result {
  const known = new WeakMap<Key, { readonly result: Result }>()
  return key => {
    const kept = known.get(key) ?? { result: make(key) }
    known.set(key, kept)
    return kept.result
  }
}
