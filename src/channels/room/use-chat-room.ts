import { useEffect, useMemo, useRef, useState, useSyncExternalStore } from 'react'
import { presenceRecords } from '#modules/presence/records.ts'
import { readStateRecords } from '#modules/read-state/records.ts'
import { currentProfileId } from '#src/backend/backend.ts'
import { cutText } from '#src/lib/cut-text.ts'
import { useSteady } from '#src/lib/use-steady.ts'
import { shownName } from '#src/people/looks/chat-person.ts'
import { toPlaceId } from '#src/places/directory/place-id.ts'
import { resultOf } from '#src/backend/modules/settle-command.ts'
import { useMe } from '#src/places/directory/use-me.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import type { ChatNativeMessage } from '../messages/chat-message.ts'
import { isAtWork } from '../messages/message-author.ts'
import { useLastAnswer } from '#src/lib/use-last-answer.ts'
import { pendingMessageRow } from '../send-queue/pending-message-row.ts'
import type { PendingSends } from '../send-queue/use-chat-outbox.ts'
import type { ChatRoom } from './chat-room.ts'
import { rememberResults } from './remember-results.ts'
import { useCatchUp } from './use-catch-up.ts'
import { useJump, useJumpEnd } from './use-jump.ts'
import { atOnce, useMessageActions } from './use-message-actions.ts'
import { type MessagePage, useMessagePage } from './use-message-page.ts'
import { usePlaceRoster } from './use-place-roster.ts'
import { useReading } from './use-reading.ts'
import { useSending } from './use-sending.ts'

/** Others are told again that somebody types after so long. */
const TYPING_EVERY_MS = 2000
/** The service takes no longer name there. */
const MAX_TYPING_NAME = 60

/**
 * The state of an open conversation. `room` is the server, or `dm:<id>`; without a channel only who is around is known.
 * A conversation that something covers counts as not looked at.
 */
export function useChatRoom(
  room: string,
  channelId: string | undefined,
  hidden: boolean,
  pendingSends: PendingSends,
  readOnView = true,
): ChatRoom {
  const userId = currentProfileId()
  const me = useMe()
  const placeId = channelId === undefined ? undefined : toPlaceId(channelId, room)
  const { outbox, registerPlace, viewing, isCurrent } = pendingSends
  useEffect(() => {
    if (channelId !== undefined && placeId !== undefined) registerPlace(channelId, placeId)
  }, [registerPlace, channelId, placeId])

  const jump = useJump(channelId)
  const { target } = jump
  const { page: fetched, arrived, history } = useMessagePage(room, placeId, target?.window)
  useJumpEnd(jump, fetched, history)
  const page = useLastAnswer(fetched, channelId)
  const latest = page ? page.latest : !target?.window

  const { messages, newestAt } = useJoinedSends(channelId, page, latest, pendingSends, me)
  const roster = usePlaceRoster(room, placeId, userId)
  const { bots } = roster

  const isShown = latest && !hidden
  useEffect(() => {
    if (!isShown || channelId === undefined) return undefined
    const count = (delta: number) => viewing.set(channelId, (viewing.get(channelId) ?? 0) + delta)
    count(1)
    return () => void count(-1)
  }, [isShown, channelId, viewing])

  // A bot's answer can be read once it is there.
  const newest = page?.messages.findLast(
    message => message.kind !== 'record' && message.author_id !== userId && !isAtWork(message),
  )
  const reading = useReading({
    placeId,
    isShown: isShown && Boolean(page),
    readOnView,
    lastId: page?.messages.at(-1)?.id,
    newestAt: newest && history?.find(newest.id)?.at,
  })
  const marks = useRecords(readStateRecords).commands

  const catchUp = useCatchUp([room, channelId, userId, fetched === null].join(), isCurrent)
  const showLatest = () => {
    if (target?.window && !latest) jump.leave()
  }
  const { isSending, send, resend } = useSending(
    pendingSends,
    { room, channelId, placeId, bots, newestAt, showLatest },
    catchUp.run,
  )
  const notifyTyping = useTypingNotice(placeId, me ? shownName(me) : 'Someone')
  const operations = useSteady({
    ...useMessageActions(placeId, history),
    async markUnread(messageId: string) {
      if (placeId === undefined) return
      reading.keepUnread()
      try {
        await resultOf(marks.markUnread({ messageId, placeId }, atOnce).result)
      } catch (error) {
        reading.letRead()
        throw error
      }
    },
    loadOlder(afterGap?: string) {
      if (afterGap === undefined && target?.window && fetched && !fetched.done) jump.showOlder()
      else history?.load(afterGap)
    },
    jump: (to: string, id: string, at?: number, exact = false) =>
      jump.jump({ channelId: to, id, at, exact }, to === channelId && messages.some(shown => shown.id === id)),
    notifyTyping,
    send,
    resend,
    discard: outbox.discard,
    dismissCatchUp: catchUp.drop,
    openCatchupSource: catchUp.openSource,
  })

  return {
    name: room,
    messages,
    arrived,
    loaded: Boolean(page) && (roster.areBotsKnown || !page?.messages.some(({ kind }) => kind === 'bot')),
    done: page?.done ?? false,
    latest,
    focus: target && (!target.exact || page?.messages.some(({ id }) => id === target.id)) ? target : undefined,

    online: roster.online,
    typing: roster.typing,
    voice: roster.voice,
    unread: useMemo(
      () => (reading.isReading ? reading.unread.filter(id => id !== channelId) : reading.unread),
      [reading.isReading, reading.unread, channelId],
    ),
    botIdentities: roster.botIdentities,
    bots,

    sending: isSending,
    sendCurrent: isCurrent,
    catchUp: catchUp.shown,
    ...(target?.window && fetched && !fetched.latest && { loadNewer: jump.showNewer }),
    ...(target?.window && page && !page.latest && { jumpToPresent: jump.leave }),
    ...operations,
  }
}

/** The stored messages with those that are on their way. A message keeps its row when it is stored. */
function useJoinedSends(
  channelId: string | undefined,
  page: MessagePage | null | undefined,
  latest: boolean,
  { outbox }: PendingSends,
  me: ReturnType<typeof useMe>,
) {
  const version = useSyncExternalStore(outbox.subscribe, () => outbox.version())
  const userId = currentProfileId()
  const stored = page?.messages ?? NONE
  useEffect(() => {
    if (page && channelId !== undefined) outbox.commit(channelId, page.messages, userId)
  }, [outbox, version, channelId, page, userId])

  /** By channel, the time from which on messages arrive while the person is there. */
  const [boundaries] = useState(() => new Map<string, number>())
  const newestAt = stored.at(-1)?.created_at ?? 0
  if (page && channelId !== undefined && !boundaries.has(channelId)) boundaries.set(channelId, newestAt)
  const boundary = boundaries.get(channelId ?? '') ?? Infinity

  const [remember] = useState(() => rememberResults<ChatNativeMessage, ChatNativeMessage>())
  const messages = useMemo(() => {
    if (channelId === undefined) return NONE
    const { going, keyOf } = outbox.settle(channelId, stored, userId)
    const shown = stored.map(message => {
      const live = message.created_at > boundary
      const sentKey = keyOf.get(message.id)
      if (!live && sentKey === undefined) return message
      return remember(message, [live, sentKey], () => ({ ...message, ...(live && { live }), sentKey }))
    })
    return latest ? [...shown, ...going.map(pending => pendingMessageRow(pending, stored, me))] : shown
    // oxlint-disable-next-line react/exhaustive-deps -- the version stands for what the queue holds
  }, [outbox, version, channelId, stored, userId, boundary, latest, me, remember])
  return { messages, newestAt }
}

function useTypingNotice(placeId: string | undefined, name: string) {
  const { type } = useRecords(presenceRecords).commands
  const last = useRef(-Infinity)
  return () => {
    const now = performance.now()
    if (placeId === undefined || now - last.current < TYPING_EVERY_MS) return
    last.current = now
    type({ scopeId: placeId, name: cutText(name, MAX_TYPING_NAME) }, atOnce)
  }
}

const NONE: readonly ChatNativeMessage[] = []
