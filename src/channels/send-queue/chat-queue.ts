import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import type { ChatPlaceId } from '#modules/fields.ts'
import { failureMessage, isNetworkFailure } from '#src/backend/backend.ts'
import { showLostDrafts } from '#src/host/drafts/lost-drafts.ts'
import { endText, settleTexts } from '#src/host/drafts/sent-texts.ts'
import type { OutboxItem } from '#src/outbox/outbox-item.ts'
import { toPlaceId } from '#src/places/directory/place-id.ts'
import { isShapeError } from '#src/records/check-shape.ts'
import { errorCode, errorStatus } from '#src/records/record-errors.ts'
import type { LiveRecordsStore } from '#src/store/live-records-store.ts'
import { createChatOutbox, type SendWhere, textIn } from './chat-outbox.ts'

type Message = {
  readonly placeId: ChatPlaceId
  readonly text: string
  readonly clientKey: string
  readonly replyTo?: string
}
type Post = (message: Message, signal: AbortSignal) => Promise<{ readonly id: string }>

type ChatQueueOptions = {
  /** Told in every window when a message of the place was stored. Ends when the list had the time to show it. */
  readonly onSettled: (placeId: ChatPlaceId, messageId: unknown) => Promise<unknown>
  readonly persistence?: LiveRecordsStore
}

export type ChatQueue = ReturnType<typeof createChatQueue>

/** Sends what people write, and tells of what failed where nobody looks. */
export function createChatQueue({ onSettled, persistence }: ChatQueueOptions) {
  const places = new Map<string, ChatPlaceId>()
  /** How many rooms watch a conversation now, by its bare id. */
  const viewing = new Map<string, number>()
  /** Those that this person can't reach any more. */
  const gone = new Set<string>()
  let isActive = true
  let post: Post | undefined
  let userId: string | undefined

  const placeOf = (channelId: string, payload: OutboxItem['payload'] = {}) =>
    toPlaceId(textIn(payload.placeId) ?? places.get(channelId) ?? channelId)

  const outbox = createChatOutbox({
    persistence,
    userId: () => userId,
    placeOf: channelId => places.get(channelId),
    async send({ scope, sendKey, payload, signal }) {
      if (!post) throw new Error('Nobody is signed in')
      const placeId = placeOf(scope, payload)
      const replyTo = textIn(payload.replyTo)
      const text = textIn(payload.text) ?? ''
      const message = { placeId, text, clientKey: sendKey, ...(replyTo !== undefined && { replyTo }) }
      try {
        const { id } = await post(message, signal)
        return id
      } catch (error) {
        if (errorCode(error) === 'NOT_FOUND') gone.add(scope)
        throw error
      }
    },
    explain: error =>
      isUnanswered(error)
        ? { problem: 'Check your connection.', lost: true }
        : { problem: failureMessage(error, ''), lost: false },
    onFailed(item, where) {
      if (!isActive || viewing.get(item.scope)) return
      const isLost = gone.has(item.scope) && showLostDrafts(notSent(where), [item.scope, `dm:${item.scope}`])
      if (!isLost) showNotSent(item, where)
    },
    onSettled({ scope, key, posted }) {
      // The window that wrote it may have ended before it knew that the message was stored.
      endText(key)
      const item = outbox.items().find(listed => listed.key === key)
      void onSettled(placeOf(scope, item?.payload), posted).then(() => {
        // The page has drawn the message by now. Without this one that newer messages have pushed out would wait for ever.
        setTimeout(() => outbox.forget(key))
      })
    },
  })

  const isQueued = (id: string) => outbox.items().some(({ key }) => key === id)
  void outbox.ready().then(() => isActive && settleTexts(isQueued))

  return {
    outbox,
    viewing,
    isCurrent: () => isActive,
    registerPlace: (channelId: string, placeId: ChatPlaceId) => void places.set(channelId, placeId),
    setActive: (active: boolean) => void (isActive = active),
    setPost: (next: Post) => void (post = next),
    setUser: (id: string | undefined) => void (userId = id),
  }
}

/** What stands before the backend says so while that starts again. */
const NOBODY_THERE = [502, 503, 504]

/** No answer, or that of somebody on the way, such as a gateway or a hotel's sign-in page. */
function isUnanswered(error: unknown): boolean {
  const status = errorStatus(error)
  if (isNetworkFailure(error) || (status !== undefined && NOBODY_THERE.includes(status))) return true
  return errorCode(error) === 'INTERNAL' && status !== 500 && !isShapeError(error)
}

const notSent = (where: SendWhere | undefined) => `Your message ${where?.label ?? 'in another chat'} wasn't sent.`

function showNotSent({ scope, problem }: OutboxItem, where: SendWhere | undefined) {
  defaultToaster.error({
    id: `not-sent:${scope}`,
    title: notSent(where),
    ...(problem && { description: problem }),
    ...(where && { action: { label: 'Show', onAction: where.show } }),
  })
}
