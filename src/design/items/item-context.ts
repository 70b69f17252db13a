import { createContext } from 'react'

/** What kind of list an item stands in, if any. */
export const ItemListContext = createContext<'plain' | 'bordered' | undefined>(undefined)

/** Whether items stand in something that has its own padding. */
export const MwItemNestedContext = createContext(false)
