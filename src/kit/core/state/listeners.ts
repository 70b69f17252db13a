type Entry<Args extends unknown[]> = {
  readonly listener: (...args: Args) => void
  readonly order: number
  isActive: boolean
  previous: Entry<Args> | undefined
  next: Entry<Args> | undefined
}

/** Listeners in the order of their subscription. A chain costs next to nothing for the many that have one or two. */
export class Listeners<Args extends unknown[]> {
  #first: Entry<Args> | undefined = undefined
  #last: Entry<Args> | undefined = undefined
  #newest = 0

  /** The same function may be added twice. */
  add(listener: (...args: Args) => void): () => void {
    const entry: Entry<Args> = {
      listener,
      order: ++this.#newest,
      isActive: true,
      previous: this.#last,
      next: undefined,
    }
    if (this.#last) this.#last.next = entry
    else this.#first = entry
    this.#last = entry
    return () => this.#remove(entry)
  }

  /** Who subscribes meanwhile isn't called, nor is who leaves. */
  call(...args: Args) {
    const newest = this.#newest
    for (let entry = this.#first; entry && entry.order <= newest; entry = entry.next) {
      if (entry.isActive) entry.listener(...args)
    }
  }

  /** The entry keeps its `next`, for a call that stands on it. */
  #remove(entry: Entry<Args>) {
    if (!entry.isActive) return
    entry.isActive = false
    if (entry.previous) entry.previous.next = entry.next
    else this.#first = entry.next
    if (entry.next) entry.next.previous = entry.previous
    else this.#last = entry.previous
  }
}
