/** A number of items forwards or backwards, or an end of the list. */
export type ListStep = number | 'first' | 'last'

/** Where a step leads, round the ends with `loop` and up to them without. */
export function stepIndex(index: number, step: ListStep, count: number, loop: boolean): number {
  if (step === 'first') return 0
  if (step === 'last') return count - 1
  const next = index + step
  return loop ? ((next % count) + count) % count : Math.min(Math.max(next, 0), count - 1)
}

type Steppable = { readonly key: string; readonly disabled: boolean }

/** The entry that a step leads to from the current key. */
export function stepEntry<Entry extends Steppable>(
  entries: readonly Entry[],
  current: string | null,
  step: ListStep,
  { loop, skipDisabled }: { readonly loop: boolean; readonly skipDisabled: boolean },
): Entry | undefined {
  const reachable = skipDisabled ? entries.filter(entry => !entry.disabled) : entries
  if (step === 'first') return reachable[0]
  if (step === 'last') return reachable.at(-1)
  const index = entries.findIndex(({ key }) => key === current)
  const from = entries[index]
  if (!from) return step > 0 ? reachable[0] : reachable.at(-1)

  let place = reachable.indexOf(from)
  if (place < 0) {
    // From a disabled entry the count starts at its neighbour on the side that the step leaves.
    const passed = entries.slice(0, index).filter(entry => !entry.disabled).length
    const isAtEnd = passed === (step > 0 ? reachable.length : 0)
    if (isAtEnd && !loop) return reachable.length > 0 ? from : undefined
    place = step > 0 ? passed - 1 : passed
  }
  return reachable[stepIndex(place, step, reachable.length, loop)]
}
