import { type Dispatch, type SetStateAction, useEffect, useEffectEvent, useState } from 'react'
import { valueStore } from '#src/lib/value-store.ts'

/** Which item of each list is open, such as a card of a board; null where none is. */
type OpenedItems = Readonly<Record<string, string | null>>

/** Of the lists on this page. Followers have the same open, with their own data. */
export const openedItems = valueStore<OpenedItems>({})
/** Of the page of whom this one follows. */
const ledItems = valueStore<OpenedItems>({})

/** Also when they are the same as before: the person may have closed one since. */
export const showOpenedItems = (items: OpenedItems) => ledItems.set({ ...items })

/** Like `useState`, for the item that is open, which followers then see too. */
export function useOpenedItem(
  list: string,
  initial?: string,
): readonly [string | undefined, Dispatch<SetStateAction<string | undefined>>] {
  const [opened, open] = useState(initial)
  useFollowedItem(list, opened, open)
  return [opened, open]
}

/** Tells followers what is open, and opens what a leader has open. */
export function useFollowedItem(list: string, opened: string | undefined, open: (id: string | undefined) => void) {
  useEffect(() => openedItems.set({ ...openedItems.get(), [list]: opened ?? null }), [list, opened])
  useEffect(
    () => () => {
      const { [list]: _, ...others } = openedItems.get()
      openedItems.set(others)
    },
    [list],
  )

  const follow = useEffectEvent(() => {
    const led = ledItems.get()[list]
    if (led !== undefined && led !== (opened ?? null)) open(led ?? undefined)
  })
  useEffect(() => {
    // An item that the follower's own link has opened stays.
    if (ledItems.get()[list]) follow()
    return ledItems.subscribe(() => follow())
  }, [list])
}
