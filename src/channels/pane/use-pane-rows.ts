import { useEffect, useMemo, useRef, useState } from 'react'
import { askRecords } from '#modules/ask/records.ts'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import type { RowMessage } from '#src/conversation/message-row/row-message.ts'
import { askEntries } from '#src/conversation/timeline/timeline-entries.ts'
import { useAskNews } from '#src/conversation/news/use-ask-news.ts'
import { newsOfRow } from '#src/conversation/news/row-news.ts'
import { useTellNews } from '#src/conversation/news/tell-news.ts'
import type { TimelineEntry } from '#src/conversation/timeline/timeline-record.ts'
import { useMemberLook } from '#src/people/looks/member-look.ts'
import { useWorkerAuthor } from '#src/people/looks/worker-author.tsx'
import { toPlaceId } from '#src/places/directory/place-id.ts'
import { useTopicNews } from '#src/places/directory/use-topic-news.ts'
import type { ChatNativeMessage } from '../messages/chat-message.ts'
import { useMessageAuthor } from '../messages/message-author.ts'
import type { ChatRoom } from '../room/chat-room.ts'
import { rememberResults } from '../room/remember-results.ts'
import { withRecordRows } from './record-rows.ts'
import { botMoodsOf, type Person, toRowMessage } from './to-row-message.ts'

/** A bot that writes changes its message many times; its question is there when it pauses. */
const QUIET_MS = 300

type Place = {
  readonly id: string
  readonly name: string
  readonly dm: boolean
  readonly thread: boolean
  readonly setup: boolean
}

/** The rows of a conversation: its messages, and what bots have asked there. What arrives is told as well. */
export function usePaneRows(
  { messages, arrived, botIdentities: bots, done, latest }: ChatRoom,
  { id: myId, name: myName, display }: Person,
  { id, name, dm, thread, setup }: Place,
): readonly RowMessage[] {
  const authorLook = useMessageAuthor()
  const memberLook = useMemberLook()
  const workerLook = useWorkerAuthor(thread || setup ? name : undefined)
  const me = useMemo(() => ({ id: myId, name: myName, display }), [myId, myName, display])
  const asks = usePlaceAsks(id, dm)

  const [remember] = useState(() => rememberResults<ChatNativeMessage, RowMessage>())
  const toRows = useMemo(() => {
    const places = [me, authorLook, memberLook, workerLook, bots, dm, setup, thread]
    return (shown: readonly ChatNativeMessage[]) => {
      const moods = botMoodsOf(shown)
      const around = { me, authorLook, memberLook, workerLook, bots, moods, dm, setup, thread }
      return shown.map(message => {
        const facts = message.kind === 'spawned' ? [...places, moods] : places
        return remember(message, facts, () => toRowMessage(message, around))
      })
    }
  }, [remember, me, authorLook, memberLook, workerLook, bots, dm, setup, thread])
  const asked = useAskNews(askPlace(id, dm), asker => bots.find(bot => bot.id === asker.id)?.name ?? 'Someone')
  const said = useMemo(() => toRows(arrived).flatMap(row => newsOfRow(row, myId) ?? []), [toRows, arrived, myId])
  useTellNews(useMemo(() => [...asked, ...said], [asked, said]))
  return useMemo(
    () => withRecordRows(toRows(messages), asks, id, memberLook, { done, latest }),
    [toRows, messages, asks, id, memberLook, done, latest],
  )
}

/** Questions know a channel by its id alone. */
const askPlace = (id: string, dm: boolean) => (dm ? `dm:${id}` : id)

/** What bots have asked in a place: the latest questions, and those that still wait, however old they are. */
function usePlaceAsks(id: string, dm: boolean): readonly TimelineEntry[] {
  const placeId = toPlaceId(askPlace(id, dm))
  const asked = { placeId: askPlace(id, dm) }
  const { data: latest = NONE, refresh } = useNativeView(askRecords, 'listForPlace', { ...asked, closed: true })
  const { data: waiting = NONE, refresh: refreshWaiting } = useNativeView(askRecords, 'listForPlace', asked)
  // Not every place has a topic for its asks, but each has one for what is said there.
  const later = useRef<ReturnType<typeof setTimeout>>(undefined)
  useTopicNews([`places:${placeId}:messages`], ['sent', 'edited'], () => {
    clearTimeout(later.current)
    later.current = setTimeout(() => void Promise.all([refresh(), refreshWaiting()]), QUIET_MS)
  })
  useEffect(() => () => clearTimeout(later.current), [placeId])
  // Whoever answers an older one sees there what they chose. A newer one that isn't among the latest was erased.
  const earlier = waiting.filter(({ createdAt }) => createdAt < (latest.at(-1)?.createdAt ?? ''))
  const [waited, setWaited] = useState({ placeId, asks: earlier })
  const known = waited.placeId === placeId ? waited.asks : NONE
  const added = earlier.filter(({ id: askId }) => !known.some(ask => ask.id === askId))
  if (added.length > 0) setWaited({ placeId, asks: [...known, ...added] })
  return useMemo(() => {
    const older = known.filter(({ id: askId }) => !latest.some(ask => ask.id === askId))
    return askEntries([...latest, ...older])
  }, [latest, known])
}

const NONE: readonly never[] = []
