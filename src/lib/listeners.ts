/** Ends what was started. */
export type Stop = () => void

/** Calls what somebody else gave. What it throws is reported, and holds up neither the caller nor others. */
export function safely(call: () => void): void {
  try {
    call()
  } catch (error) {
    if (typeof reportError === 'function') reportError(error)
    else console.error('A listener failed', error) // the main process has no such reports
  }
}

export type Listeners<Notice extends readonly unknown[] = []> = {
  readonly add: (listener: (...notice: Notice) => void) => Stop
  /** Calls everybody who listens by now; who stops meanwhile isn't called any more. */
  readonly tell: (...notice: Notice) => void
  readonly count: () => number
}

/** Keeps who wants to hear of something. */
export function createListeners<Notice extends readonly unknown[] = []>(): Listeners<Notice> {
  const entries = new Set<{ readonly listener: (...notice: Notice) => void }>()
  return {
    add(listener) {
      const entry = { listener }
      entries.add(entry)
      return () => void entries.delete(entry)
    },
    tell(...notice) {
      for (const entry of Array.from(entries)) if (entries.has(entry)) safely(() => entry.listener(...notice))
    },
    count: () => entries.size,
  }
}
