type Entry<Args extends unknown[]> = {
  readonly listener: (...args: Args) => void
  isActive: boolean
  previous: Entry<Args> | undefined
  next: Entry<Args> | undefined
}

/** Listeners in the order of their subscription. A chain costs next to nothing for the many that have one or two. */
export class Listeners<Args extends unknown[]> {
  #first: Entry<Args> | undefined = undefined
  #last: Entry<Args> | undefined = undefined

  /** The same function may be added twice. */
  add(listener: (...args: Args) => void): () => void {
    const entry: Entry<Args> = { listener, isActive: true, previous: this.#last, next: undefined }
    if (this.#last) this.#last.next = entry
    else this.#first = entry
    this.#last = entry
    return () => this.#remove(entry)
  }

  /** Who subscribes meanwhile isn't called, nor is who leaves. */
  call(...args: Args) {
    const last = this.#last
    for (let entry = this.#first; entry; entry = entry === last ? undefined : entry.next) {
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
