/**
 * Keeps the last result for each object, for as long as the facts beside it are the same. Long lists are made again
 * with every change, and their rows are drawn again only where something is new.
 */
export function rememberResults<Source extends object, Result>() {
  const known = new WeakMap<Source, { readonly facts: readonly unknown[]; readonly result: Result }>()
  return (source: Source, facts: readonly unknown[], make: () => Result): Result => {
    const last = known.get(source)
    if (last && last.facts.length === facts.length && last.facts.every((fact, index) => Object.is(fact, facts[index])))
      return last.result
    const result = make()
    known.set(source, { facts, result })
    return result
  }
}
