import { isRecord } from '#core/json-schema.ts'
import type { Change } from '../server/change.ts'
import type { Store } from '../server/store.ts'
import { channels, peopleIn, seesChannel, threads } from './places.ts'

/** Does what may take channels of a server out of people's sight, and makes their windows forget what was said there. */
export function hidingChannels<Result>({ store, revoke }: Change, serverId: string, work: () => Result): Result {
  const table = channels(store, serverId)
  const seers = (id: string) => {
    const channel = table.get(id)
    return channel ? peopleIn(store, { id: `channel:${id}`, channel }) : []
  }
  const before = Array.from(table.values(), ({ id }) => ({ id, people: seers(id) }))
  const result = work()
  for (const { id, people } of before) {
    const left = new Set(seers(id))
    const gone = people.filter(person => !left.has(person))
    if (gone.length === 0) continue
    const inThreads = [...threads(store, serverId).values()].filter(({ parentId }) => parentId === id)
    for (const place of [id, ...inThreads.map(thread => thread.id)]) {
      for (const what of ['messages', 'pins']) {
        for (const person of gone) revoke(person, `places:channel:${place}:${what}`)
      }
    }
  }
  return result
}

/**
 * News of all channels come over the server's stream. Who doesn't see a channel only learns that there are some: from
 * that their list is read again, also when the channel has just become private.
 */
export function shownItem(store: Store, userId: string, item: unknown): unknown {
  if (!isRecord(item) || !isRecord(item.payload) || !/^servers:.+:channels$/.test(String(item.topic))) return item
  const { serverId, id, parentId = id } = item.payload
  const channel = channels(store, String(serverId)).get(String(parentId))
  if (!channel || seesChannel(store, userId, channel)) return item
  const { topic: _topic, category: _category, mark: _mark, tags: _tags, ...payload } = item.payload
  return { ...item, payload: { ...payload, name: 'private' } }
}
