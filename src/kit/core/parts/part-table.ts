import type { Part } from './part.ts'

/** Up to this many parts, a look at each is quicker than an index. */
const FEW = 8

/** The registered parts of one instance: a chain by rank, in the order in which their elements were last attached. */
export class PartTable {
  #first: Part | undefined = undefined
  #last: Part | undefined = undefined
  #size = 0
  /** By slot and key, once there are many. */
  #index: Map<string, Map<string, Part>> | undefined = undefined

  get(slot: string, key: string): Part | undefined {
    if (this.#index) return this.#index.get(slot)?.get(key)
    for (let part = this.#first; part; part = part.next) if (part.slot === slot && part.key === key) return part
    return undefined
  }

  /** The parts of a slot by rank. */
  inSlot(slot: string): readonly Part[] {
    if (this.#index) return [...(this.#index.get(slot)?.values() ?? [])].sort((a, b) => a.rank - b.rank)
    return this.list().filter(part => part.slot === slot)
  }

  /** All parts by rank. */
  list(): readonly Part[] {
    const parts: Part[] = []
    for (let part = this.#first; part; part = part.next) parts.push(part)
    return parts
  }

  add(part: Part) {
    const replaced = this.get(part.slot, part.key)
    if (replaced) this.drop(replaced)
    part.dropped = false
    this.#append(part)
    this.#size++
    if (this.#index) addTo(this.#index, part)
    else if (this.#size > FEW) {
      const index = new Map<string, Map<string, Part>>()
      for (const one of this.list()) addTo(index, one)
      this.#index = index
    }
  }

  drop(part: Part) {
    part.dropped = true
    this.#unlink(part)
    this.#size--
    this.#index?.get(part.slot)?.delete(part.key)
  }

  /** Puts the part behind all others. */
  moveToEnd(part: Part) {
    if (part === this.#last) return
    this.#unlink(part)
    this.#append(part)
  }

  #append(part: Part) {
    part.rank = (this.#last?.rank ?? 0) + 1
    part.previous = this.#last
    if (this.#last) this.#last.next = part
    else this.#first = part
    this.#last = part
  }

  #unlink(part: Part) {
    if (part.previous) part.previous.next = part.next
    else this.#first = part.next
    if (part.next) part.next.previous = part.previous
    else this.#last = part.previous
    part.previous = undefined
    part.next = undefined
  }
}

function addTo(index: Map<string, Map<string, Part>>, part: Part) {
  const parts = index.get(part.slot) ?? new Map<string, Part>()
  index.set(part.slot, parts.set(part.key, part))
}
