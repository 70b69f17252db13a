import type { Layer } from '#kit/behaviours/layer.ts'
import type { Store } from '#kit/core/state/store.ts'

type NestingState = {
  /** The dialog was opened from inside another one. */
  nested: boolean
  /** How many dialogs are open above it, one from the other. */
  stack: number
}

const dialogs = new WeakMap<Layer, DialogNesting>()

/** What an open dialog knows of those that it was opened from, and that were opened from it. */
export class DialogNesting {
  readonly #store: Store<NestingState>
  readonly #close: () => void
  readonly #children = new Set<DialogNesting>()
  #parent: DialogNesting | undefined

  constructor(store: Store<NestingState>, close: () => void) {
    this.#store = store
    this.#close = close
  }

  /** The result leaves the dialog around, also when the page takes this one away while it is open. */
  join(layer: Layer): () => void {
    const parent = dialogAround(layer)
    dialogs.set(layer, this)
    this.#setParent(parent)
    this.#store.set({ nested: parent !== undefined })
    return () => this.#setParent(undefined)
  }

  /** Closes the dialogs that were opened from this one, and leaves the one that it was opened from. */
  leave() {
    for (const child of this.#children) child.#close()
    this.#setParent(undefined)
  }

  #setParent(parent: DialogNesting | undefined) {
    const previous = this.#parent
    this.#parent = parent
    previous?.changeChildren(children => children.delete(this))
    parent?.changeChildren(children => children.add(this))
  }

  changeChildren(change: (children: Set<DialogNesting>) => void) {
    change(this.#children)
    this.count()
  }

  count() {
    const stacks = Array.from(this.#children, child => child.#store.get().stack + 1)
    this.#store.set({ stack: Math.max(0, ...stacks) })
    this.#parent?.count()
  }
}

function dialogAround(layer: Layer): DialogNesting | undefined {
  for (let outer = layer.parent; outer; outer = outer.parent) {
    const dialog = dialogs.get(outer)
    if (dialog) return dialog
  }
  return undefined
}
