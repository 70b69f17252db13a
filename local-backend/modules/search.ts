import { search } from '#modules/search/contract.ts'
import { findThings } from '../places/found.ts'
import { seesScope } from '../places/scopes.ts'
import { defineHandlers } from '../server/handlers.ts'
import { makeCursor, readCursor } from '../server/paging.ts'

export const searchModule = defineHandlers(search, {
  search({ placeId, text, kind, timeZone, cursor, limit }, { store, userId, refuse }) {
    if (!seesScope(store, userId, placeId)) throw refuse('NOT_FOUND')
    const list = `search ${userId} ${placeId} ${kind} ${limit} ${text}`
    const page = cursor === undefined ? 0 : Number(readCursor(cursor, list))
    if (Number.isNaN(page)) throw refuse('INVALID_CURSOR')

    const { words, hits } = findThings[kind]({ store, userId, placeId, text, timeZone })
    const pages = Math.max(1, Math.ceil(hits.length / limit))
    const to = (number: number) => makeCursor(list, String(number))
    return {
      hits: hits.slice(page * limit, (page + 1) * limit),
      words: [...words],
      ...(page + 1 < pages && { next: to(page + 1) }),
      ...(page > 0 && { previous: to(page - 1) }),
      total: hits.length,
      page,
      pages,
    }
  },
})
