import { useEffect, useMemo, useState, useSyncExternalStore } from 'react'
import { isRecord } from '#core/json-schema.ts'
import { channelRecords } from '#modules/channel/records.ts'
import type { ChatPlaceId } from '#modules/fields.ts'
import { Message, type Row } from '#modules/message/data.ts'
import { messageRecords } from '#modules/message/records.ts'
import { callContract, currentProfileId, message } from '#src/backend/backend.ts'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import { placeLocalId } from '#src/places/directory/place-id.ts'
import { useAccounts } from '#src/places/directory/use-accounts.ts'
import { useTopicNews } from '#src/places/directory/use-topic-news.ts'
import { useStore } from '#src/lib/use-store.ts'
import { valueStore } from '#src/lib/value-store.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import type { ChatNativeMessage, MessageSurroundings } from '../messages/chat-message.ts'
import { useUnreadIds } from '../messages/use-unread-ids.ts'
import { newestPage } from '../send-queue/use-chat-outbox.ts'
import type { AnsweredMessages } from './answered-messages.ts'
import { createMessageMapper, peopleIn } from './message-mapper.ts'
import { countBefore, keyOf, type LoadedRows, missingBefore } from './loaded-rows.ts'
import { createPlaceHistory, JUMP_ROWS, type PlaceHistory } from './place-history.ts'

/** A part of the history around a time. */
export type HistoryWindow = {
  readonly at: number
  /** How many rows are shown from before the time, and from then on. */
  readonly older: number
  readonly newer: number
}

export type MessagePage = {
  readonly messages: readonly ChatNativeMessage[]
  /** The first message of the place is here. */
  readonly done: boolean
  /** The newest message is here. */
  readonly latest: boolean
}

/** What shows of a place's messages. Nothing while it is read; null when there is no such place for this person. */
export function useMessagePage(room: string, placeId: ChatPlaceId | undefined, window: HistoryWindow | undefined) {
  const history = usePlaceHistory(placeId)
  const loaded = useSyncExternalStore(history?.subscribe ?? followNothing, history?.getSnapshot ?? nothing)
  const missing = loaded && window ? missingBefore(loaded, window.at, window.older) : undefined
  useEffect(() => {
    if (missing !== undefined) history?.load(missing, JUMP_ROWS)
  }, [history, loaded, missing])

  const around = useSurroundings(room, placeId, loaded?.rows ?? NONE, history)
  const [map] = useState(createMessageMapper)
  const page = useMemo((): MessagePage | null | undefined => {
    if (!loaded || placeId === undefined) return loaded === null ? null : undefined
    const part = partOf(loaded, window)
    return part && { ...part, messages: map(part.rows, placeLocalId(placeId), around, loaded.missing) }
  }, [loaded, placeId, window, around, map])
  const ids = useStore(history?.arrived ?? nobodySpoke)
  const arrived = useMemo(() => {
    const rows = ids.size > 0 && loaded ? loaded.rows.filter(row => ids.has(keyOf(row))) : NONE
    return placeId === undefined ? [] : map(rows, placeLocalId(placeId), around, new Map())
  }, [ids, loaded, placeId, around, map])
  return { page, arrived, history }
}

function usePlaceHistory(placeId: ChatPlaceId | undefined): PlaceHistory | undefined {
  const { client } = useModulesConnection()
  const { views } = useRecords(messageRecords)
  const history = useMemo(() => {
    if (placeId === undefined) return undefined
    return createPlaceHistory({
      newest: views.list(newestPage(placeId)),
      readBefore: (before, limit) => callContract(client, message, 'list', { placeId, before, limit }),
      readMessage: id => callContract(client, message, 'get', { id, placeId }),
    })
  }, [placeId, views, client])

  const topics = placeId === undefined ? [] : [`places:${placeId}:messages`]
  useTopicNews(topics, ['sent'], (payload, live) => {
    const sent = Message.safeParse(payload).data
    if (sent) history?.hear(sent, live)
  })
  // The newest page is read again by itself; this is for the rows before it.
  useTopicNews(topics, ['edited', 'reacted', 'restored'], payload => {
    const changed = Message.safeParse(payload).data
    if (changed) history?.take(changed)
  })
  useTopicNews(topics, ['removed'], payload => {
    if (isRecord(payload)) history?.drop(String(payload.id))
  })
  return history
}

/** The part of the history around a time, or all of it. Nothing until enough is loaded. */
function partOf(loaded: LoadedRows, window: HistoryWindow | undefined) {
  const { rows, missing } = loaded
  const [first] = rows
  const isWhole = !first || !missing.has(keyOf(first))
  if (!window) return { rows, done: isWhole, latest: true }
  const { at, older, newer } = window
  if (missingBefore(loaded, at, older) !== undefined) return undefined
  const target = countBefore(rows, at)
  const start = Math.max(0, target - older)
  const end = target + newer
  return { rows: rows.slice(start, end), done: start === 0 && isWhole, latest: end >= rows.length }
}

/** What shows in the messages besides themselves. */
function useSurroundings(
  room: string,
  placeId: ChatPlaceId | undefined,
  rows: readonly Row[],
  history: PlaceHistory | undefined,
): MessageSurroundings {
  const viewerId = currentProfileId()
  const parentId = placeId === undefined || room.startsWith('dm:') ? undefined : placeLocalId(placeId)
  const pins = useNativeView(channelRecords, 'pins', placeId === undefined ? undefined : { placeId }).data?.items
  const threadList = useNativeView(
    channelRecords,
    'listThreads',
    parentId === undefined ? undefined : { serverId: room, parentId, includeArchived: true },
  ).data?.items
  const unreadIds = useUnreadIds()

  const pinnedIds = useMemo(() => new Set(pins?.map(({ messageId }) => messageId)), [pins])
  const threads = useMemo(() => new Map(threadList?.map(thread => [thread.messageId, thread])), [threadList])
  const messagesById = useMessagesById(rows, history)
  const accounts = useAccounts(useMemo(() => peopleIn(messagesById.values()), [messagesById]))
  return useMemo(
    () => ({ viewerId, pinnedIds, messagesById, threads, unreadIds, accounts }),
    [viewerId, pinnedIds, messagesById, threads, unreadIds, accounts],
  )
}

/** The messages of the rows, and those that they answer. */
function useMessagesById(rows: readonly Row[], history: PlaceHistory | undefined): AnsweredMessages {
  const answered = useSyncExternalStore(
    history?.answered.subscribe ?? followNothing,
    history?.answered.getSnapshot ?? noAnswered,
  )
  const loaded = useMemo(
    () => new Map(rows.flatMap(row => (row.type === 'message' ? [[row.message.id, row.message] as const] : []))),
    [rows],
  )
  useEffect(() => {
    const wanted = Array.from(loaded.values(), ({ replyTo }) => replyTo)
    history?.answered.need(wanted.filter(id => id !== undefined && !loaded.has(id)).map(String))
  }, [history, loaded])
  return useMemo(() => (answered.size > 0 ? new Map([...answered, ...loaded]) : loaded), [answered, loaded])
}

const nobodySpoke = valueStore<ReadonlySet<string>>(new Set())
const NO_ANSWERED: AnsweredMessages = new Map()
const noAnswered = () => NO_ANSWERED
const NONE: readonly Row[] = []
const followNothing = () => () => {}
const nothing = () => undefined
