import { useCallback, useMemo } from 'react'
import { isRecord } from '#core/json-schema.ts'
import { fillTopic } from '#core/topics.ts'
import type { ModuleClient } from '#frontend/live/module-client.ts'
import type { ChatPlaceId } from '#modules/fields.ts'
import { message } from '#modules/message/contract.ts'
import { Message } from '#modules/message/data.ts'
import { callContract } from '#src/backend/backend.ts'
import { type ModulesConnection, useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import { leaveOut } from '#src/places/directory/server-load-state.ts'
import { type Book, openBook } from '#src/records/book.ts'
import { itemIsEvent, payloadOf } from '#src/records/event-topics.ts'
import { useViews } from '#src/records/follow-views.ts'
import { errorCode, errorStatus, isTransient } from '#src/records/record-errors.ts'
import { topicMultiplexer } from '#src/records/topic-multiplexer.ts'

type Wanted = { readonly placeId: ChatPlaceId; readonly ids: readonly string[] }

/** Single messages of some places, as they are now. Nothing before the first are known; those that are gone are left out. */
export function useMessages(wanted: readonly Wanted[]) {
  const connection = useModulesConnection()
  const viewOf = useCallback(({ placeId, ids }: Wanted) => messageBook(connection, placeId).lookUp(ids), [connection])
  const { states, refresh } = useViews(viewOf, wanted)
  return useMemo(() => {
    const messages = new Map(states.flatMap(({ data = [] }) => [...data]))
    const isLoading = states.some(({ status }) => status === 'loading')
    const error = states.find(({ error }) => error)?.error
    const isKnown = messages.size > 0 || !(isLoading || error)
    return { messages: isKnown ? messages : undefined, isLoading, error, refresh }
  }, [states, refresh])
}

/** By place: its messages are told on one topic. */
const books = new WeakMap<ModuleClient, Map<string, Book<Message>>>()

function messageBook(connection: ModulesConnection, placeId: ChatPlaceId): Book<Message> {
  const ofClient = books.get(connection.client) ?? new Map<string, Book<Message>>()
  books.set(connection.client, ofClient)
  const known = ofClient.get(placeId) ?? openMessages(connection, placeId)
  ofClient.set(placeId, known)
  return known
}

const CHANGES = ['edited', 'restored', 'reacted'] as const

const openMessages = ({ client, transport }: ModulesConnection, placeId: ChatPlaceId): Book<Message> =>
  openBook({
    read: async ids => new Map((await readMessages(client, placeId, ids)).map(found => [found.id, found])),
    follow({ isNow, readAgain }) {
      const handle = (item: unknown) => {
        const news = payloadOf(item)
        if (itemIsEvent(item, 'removed')) {
          if (isRecord(news) && typeof news.id === 'string') isNow(news.id, undefined)
        } else if (CHANGES.some(event => itemIsEvent(item, event))) {
          const changed = Message.safeParse(news).data
          if (changed) isNow(changed.id, changed)
        }
      }
      const refused = () => {} // whoever may not hear has left the place
      return topicMultiplexer(transport)([{ topic: fillTopic(TOPIC, { placeId }), handle, refused }], readAgain)
    },
  })

const TOPIC = 'places:{placeId}:messages'

/** The most that one call answers. */
const BATCH = 200

async function readMessages(client: ModuleClient, placeId: ChatPlaceId, ids: readonly string[]): Promise<Message[]> {
  const found: Message[] = []
  for (let start = 0; start < ids.length; start += BATCH) {
    found.push(...(await readBatch(client, placeId, ids.slice(start, start + BATCH))))
  }
  return found
}

async function readBatch(
  client: ModuleClient,
  placeId: ChatPlaceId,
  ids: readonly string[],
): Promise<readonly Message[]> {
  const input = { placeId, ids: [...ids], limit: ids.length }
  const { items } = await callContract(client, message, 'list', input).catch((reason: unknown) => {
    if (isTransient(reason) || errorStatus(reason) === 429) throw reason
    // Where the whole place is closed to the person, no single message is open.
    return { items: ['FORBIDDEN', 'NOT_FOUND'].includes(errorCode(reason)) ? [] : undefined }
  })
  const listed = items?.flatMap(row => (row.type === 'message' ? row.message : [])) ?? []
  const found = listed.filter(({ id }) => ids.includes(id))
  if (found.length === items?.length) return found

  // It refused, or answered its newest ones: it can't pick any out.
  const others = ids.filter(id => !found.some(known => known.id === id))
  const read = others.map(id => callContract(client, message, 'get', { id, placeId }).catch(leaveOut))
  return [...found, ...(await Promise.all(read)).filter(one => one !== undefined)]
}
