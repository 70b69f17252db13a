import type { DeclaredSlot, DeclaredSlots } from '../declaring/declared-slots.ts'
import { createFlushQueue } from '../state/flush-queue.ts'
import { noteOwnId } from './part-ids.ts'
import { Part, partKey, type PartProps } from './part.ts'
import { PartTable } from './part-table.ts'
import type { Store } from '../state/store.ts'

type Sleep = {
  readonly wake: () => void
  /** Element setups that wait for the api. */
  binds: Set<() => void> | undefined
}

/** The parts of one instance, and what they share. */
export class PartOwner<S extends object = object, Api = unknown> {
  readonly id: string
  readonly name: string
  readonly store: Store<S>
  slots: DeclaredSlots
  /** There while the instance has no api yet. */
  sleep: Sleep | undefined = undefined
  readonly parts = new PartTable()
  /** Parts whose elements have an id of the page's own, and how references name them. */
  renamed: Set<Part> | undefined = undefined
  aliases: { readonly version: number; readonly ids: ReadonlyMap<string | undefined, string | undefined> } | undefined =
    undefined
  #api: Api | undefined = undefined

  constructor(id: string, name: string, store: Store<S>, slots: DeclaredSlots) {
    this.id = id
    this.name = name
    this.store = store
    this.slots = slots
  }

  get api(): Api {
    this.sleep?.wake()
    if (this.#api === undefined) throw new Error(`The api of ${this.name} was read while it was being made.`)
    return this.#api
  }

  awake(api: Api) {
    this.#api = api
  }

  slot(slot: string): DeclaredSlot {
    const declared = this.slots.get(slot)
    if (!declared) throw new Error(`The ${this.name} component has no ${slot} part.`)
    return declared
  }

  /** Finds or makes a part. With `peek` an existing one keeps its props, and a new one stays only if something holds it. */
  part(slot: string, props: PartProps, peek = false): Part {
    const key = partKey(props)
    const known = this.parts.get(slot, key)
    if (known) {
      if (!peek) known.setProps(props)
      return known
    }
    const part: Part = new Part(this, slot, key, props)
    this.parts.add(part)
    if (peek) queueRelease(part)
    return part
  }
}

/** Keeps the part registered; bindings and subscriptions hold it. */
export function holdPart(part: Part) {
  if (part.dropped) part.owner.parts.add(part)
  part.leases++
}

export function releasePart(part: Part) {
  if (--part.leases === 0) queueRelease(part)
}

const queueRelease = createFlushQueue<Part>(part => {
  if (part.leases > 0 || part.dropped) return
  part.owner.parts.drop(part)
  // The render that named it may have been given up; an element that comes later tells its id itself.
  noteOwnId(part, undefined)
})
