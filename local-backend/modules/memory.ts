import { memory } from '#modules/memory/contract.ts'
import { recordsOf } from '../records/records.ts'
import { defineHandlers } from '../server/handlers.ts'
import { snippetOf } from './snippet.ts'

const entries = recordsOf(memory, 'Entry', { by: ['placeId', 'name'], newestBy: 'updatedAt' })

const MAX_ENTRIES = 200
const MAX_HITS = 50

export const memoryModule = defineHandlers(memory, {
  write(input, context) {
    const { placeId, name, description, type, text } = input
    const { store, userId: writtenBy, now, refuse } = context
    const known = entries.getIfAny({ placeId, name }, context)
    if (!known) {
      const inPlace = [...entries.rows(store).values()].filter(entry => entry.placeId === placeId)
      if (inPlace.length >= MAX_ENTRIES) throw refuse('INDEX_FULL')
      return entries.make(context, { ...input, id: `${placeId}:${name}`, writtenBy, writtenAt: now })
    }
    if (known.text === text && known.description === description && known.type === type) return known
    const writtenAt = known.text === text ? known.writtenAt : now
    return entries.change(context, known, { description, type, text, writtenBy, writtenAt })
  },

  read: entries.get,
  list: entries.list,

  search({ query, limit = MAX_HITS, ...wanted }, context) {
    const hits = entries.list({ ...wanted, limit: MAX_ENTRIES }, context).flatMap(entry => {
      const found = [entry.text, entry.description, entry.name].map(text => snippetOf(text, query))
      const snippet = found.find(text => text !== undefined)
      return snippet === undefined ? [] : { entry, snippet }
    })
    return hits.slice(0, limit)
  },

  remove: entries.remove,
})
