import type { Store } from '../server/store.ts'

type Block = { readonly userId: string; readonly blockedId: string; readonly createdAt: string }

/** Whom a person blocks, by account. */
export const blocks = (store: Store, userId: string) => store.table<Block>(`blocks ${userId}`)

export const isBlocked = (store: Store, userId: string, otherId: string) => !!blocks(store, userId).get(otherId)
