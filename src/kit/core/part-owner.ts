import type { DeclaredSlot, DeclaredSlots } from './declared-slots.ts'
import { queueFlush } from './flush-queue.ts'
import { Part, partKey, type PartProps } from './part.ts'
import type { Store } from './store.ts'

type Sleep = {
  readonly wake: () => void
  /** Element setups that wait for the api. */
  readonly binds: Set<() => void>
}

/** The parts of one instance, and what they share. */
export class PartOwner<S extends object = object, Api = unknown> {
  readonly id: string
  readonly name: string
  readonly store: Store<S>
  slots: DeclaredSlots
  /** There while the instance has no api yet. */
  sleep: Sleep | undefined = undefined
  made: { readonly api: Api } | undefined = undefined
  /** Every part by slot and key; by rank once `list` has run. */
  readonly parts = new Map<string, Part>()
  /** Parts whose elements have an id of the page's own, and how references name them. */
  renamed: Set<Part> | undefined = undefined
  aliases: { readonly version: number; readonly ids: ReadonlyMap<string | undefined, string | undefined> } | undefined =
    undefined
  /** The only part of a slot, or its parts by key. */
  readonly #slotParts = new Map<string, Part | Map<string, Part>>()
  #newestRank = 0
  #unordered = false

  constructor(id: string, name: string, store: Store<S>, slots: DeclaredSlots) {
    this.id = id
    this.name = name
    this.store = store
    this.slots = slots
  }

  get api(): Api {
    this.sleep?.wake()
    if (!this.made) throw new Error(`The api of ${this.name} was read while it was being made.`)
    return this.made.api
  }

  slot(slot: string): DeclaredSlot {
    const declared = this.slots.get(slot)
    if (!declared) throw new Error(`The ${this.name} component has no ${slot} part.`)
    return declared
  }

  /** Finds or makes a part. With `peek` an existing one keeps its props, and a new one stays only if something holds it. */
  part(slot: string, props: PartProps, peek = false): Part {
    const key = partKey(props)
    const known = this.find(slot, key)
    if (known) {
      if (!peek) known.setProps(props)
      return known
    }
    const part: Part = new Part(this, slot, key, props)
    this.register(part)
    if (peek) queueRelease(part)
    return part
  }

  find(slot: string, key: string): Part | undefined {
    const known = this.#slotParts.get(slot)
    if (known instanceof Map) return known.get(key)
    return known?.key === key ? known : undefined
  }

  /** The parts of one slot, by rank. */
  inSlot(slot: string): readonly Part[] {
    const known = this.#slotParts.get(slot)
    if (!known) return []
    return known instanceof Map ? [...known.values()].sort(byRank) : [known]
  }

  list(): readonly Part[] {
    if (this.#unordered) {
      this.#unordered = false
      const parts = [...this.parts.values()].sort(byRank)
      this.parts.clear()
      for (const part of parts) this.parts.set(part.mapKey, part)
    }
    return [...this.parts.values()]
  }

  register(part: Part) {
    part.dropped = false
    part.rank = ++this.#newestRank
    this.parts.delete(part.mapKey)
    this.parts.set(part.mapKey, part)
    const known = this.#slotParts.get(part.slot)
    if (known instanceof Map) known.set(part.key, part)
    else if (!known || known.key === part.key) this.#slotParts.set(part.slot, part)
    else this.#slotParts.set(part.slot, new Map([known, part].map(one => [one.key, one])))
  }

  /** Lists the part after all others. */
  moveToEnd(part: Part) {
    if (part.rank === this.#newestRank) return
    part.rank = ++this.#newestRank
    this.#unordered = true
  }

  drop(part: Part) {
    part.dropped = true
    if (this.parts.get(part.mapKey) !== part) return
    this.parts.delete(part.mapKey)
    const known = this.#slotParts.get(part.slot)
    if (known instanceof Map) known.delete(part.key)
    else this.#slotParts.delete(part.slot)
  }
}

/** Keeps the part registered; bindings and subscriptions hold it. */
export function holdPart(part: Part) {
  if (part.dropped) part.owner.register(part)
  part.leases++
}

export function releasePart(part: Part) {
  if (--part.leases === 0) queueRelease(part)
}

const released = new Set<Part>()

function queueRelease(part: Part) {
  released.add(part)
  queueFlush(dropReleased)
}

function dropReleased() {
  for (const part of released) if (part.leases === 0 && !part.dropped) part.owner.drop(part)
  released.clear()
}

const byRank = (a: Part, b: Part) => a.rank - b.rank
