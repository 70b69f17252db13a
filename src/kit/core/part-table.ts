import type { Part } from './part.ts'

/** Up to this many parts, a look at each is quicker than an index. */
const FEW = 8

/** The registered parts of one instance. */
export class PartTable {
  #parts: Part[] = []
  /** By slot and key, once there are many. */
  #index: Map<string, Map<string, Part>> | undefined = undefined
  #newestRank = 0
  #isOrdered = true
  /** How many of the parts are only still there because nobody has tidied up. */
  #dropped = 0

  get(slot: string, key: string): Part | undefined {
    if (this.#index) return this.#index.get(slot)?.get(key)
    for (const part of this.#parts) if (part.slot === slot && part.key === key && !part.dropped) return part
    return undefined
  }

  /** The parts of a slot by rank: in the order in which their elements were last attached. */
  inSlot(slot: string): readonly Part[] {
    const parts = this.#index ? [...(this.#index.get(slot)?.values() ?? [])] : this.#parts
    return parts.filter(part => part.slot === slot && !part.dropped).sort(byRank)
  }

  /** All parts by rank. */
  list(): readonly Part[] {
    this.#tidy()
    return [...this.#parts]
  }

  add(part: Part) {
    const replaced = this.get(part.slot, part.key)
    if (replaced) this.drop(replaced)
    // A part that comes back may still be among those that nobody has tidied up.
    if (part.rank > 0) this.#tidy()
    part.dropped = false
    part.rank = ++this.#newestRank
    // Most components have one part, and an array made with it stays small.
    if (this.#parts.length === 0) this.#parts = [part]
    else this.#parts.push(part)
    if (this.#index) addTo(this.#index, part)
    else if (this.#parts.length > FEW) {
      const index = new Map<string, Map<string, Part>>()
      for (const one of this.#parts) if (!one.dropped) addTo(index, one)
      this.#index = index
    }
  }

  drop(part: Part) {
    part.dropped = true
    this.#index?.get(part.slot)?.delete(part.key)
    if (++this.#dropped * 2 > this.#parts.length) this.#tidy()
  }

  /** Puts the part behind all others. */
  moveToEnd(part: Part) {
    if (part.rank === this.#newestRank) return
    part.rank = ++this.#newestRank
    this.#isOrdered = false
  }

  #tidy() {
    if (this.#dropped > 0) this.#parts = this.#parts.filter(part => !part.dropped)
    if (!this.#isOrdered) this.#parts.sort(byRank)
    this.#dropped = 0
    this.#isOrdered = true
  }
}

function addTo(index: Map<string, Map<string, Part>>, part: Part) {
  const parts = index.get(part.slot) ?? new Map<string, Part>()
  index.set(part.slot, parts.set(part.key, part))
}

const byRank = (a: Part, b: Part) => a.rank - b.rank
