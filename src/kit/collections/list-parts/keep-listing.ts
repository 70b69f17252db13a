import { emptyListing, type Listing, type ListListing } from '#kit/behaviours/list-listing.ts'
import { deriveFromState } from '#kit/core/declaring/derive.ts'
import { queueFlush } from '#kit/core/state/flush-queue.ts'
import { shallowEqual } from '#kit/core/state/equality.ts'
import { sameValue, type Store } from '#kit/core/state/store.ts'

type Codes = {
  /** The component's own code of an item, such as "s" for a selected one. */
  readonly entry: (key: string, value: unknown) => string
  /** Spares a look at every item where only these are coded "s". */
  readonly selectedKeys: () => readonly string[] | undefined
  /** What else changes the codes. */
  readonly inputs: () => readonly unknown[]
}

/** Keeps the state's `listing`, by which each item learns that it looks different now. */
export function keepListing(
  store: Store<{ listing: Listing }>,
  list: Pick<ListListing, 'listing' | 'withRemaining' | 'listingInputs'>,
  { entry, selectedKeys, inputs }: Codes,
) {
  let made: { readonly from: readonly unknown[]; readonly listing: Listing } | undefined
  const tellRemaining = () => {
    if (!made) return
    const listing = list.withRemaining(made.listing, entry)
    if (shallowEqual(made.listing, listing)) return
    made = { ...made, listing }
    store.set({ listing })
  }
  deriveFromState(
    { store },
    ['listing'],
    () => {
      const from = [...list.listingInputs(), ...inputs()]
      if (!made || !sameValue(made.from, from)) {
        const previous = made?.listing ?? emptyListing
        const next = list.listing(entry, selectedKeys(), previous)
        made = { from, listing: shallowEqual(previous, next) ? previous : next }
        queueFlush(tellRemaining)
      }
      return { listing: made.listing }
    },
    { live: false },
  )
}
