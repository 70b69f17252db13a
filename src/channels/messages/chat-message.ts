import type { ChannelThread } from '#modules/channel/data.ts'
import type { Message, Row } from '#modules/message/data.ts'
import { BotDeed, ModeratorDeed } from '#modules/message/place-lines.ts'
import { uploadAddress } from '#src/backend/uploads/upload-address.ts'
import { BotReply } from '#modules/message/bot-reply.ts'
import type { PollView } from '#src/conversation/message-parts/poll-view.ts'
import type {
  BotEvent,
  ForwardedCopy,
  MessageFile,
  MessageReaction,
  ModerationLine,
  StartedThread,
} from '#src/conversation/message-row/row-message.ts'
import type { TimelineRecord } from '#src/conversation/timeline/timeline-record.ts'
import { pictureTypeOf } from '#src/lib/file-kinds.ts'
import { shownName } from '#src/people/looks/chat-person.ts'
import type { AccountsById } from '#src/places/directory/direct-chat.ts'
import { placeLocalId } from '#src/places/directory/place-id.ts'

/** A message as the chat screens know it. Times are milliseconds. */
export type ChatNativeMessage = MessageKind & {
  /** While it is being sent, the key of its place in the queue. */
  readonly id: string
  readonly channel_id: string
  readonly author_id: string
  readonly author_name: string
  readonly author: Message['author']
  readonly text: string
  readonly created_at: number
  readonly edited_at?: number
  readonly attachments: readonly MessageFile[]
  readonly gif?: Message['gif']
  readonly reply_to?: AnsweredNative
  readonly reactions: readonly MessageReaction[]
  readonly pinned: boolean
  readonly embeds: NonNullable<Message['embeds']>
  readonly thread?: StartedThread
  readonly poll?: PollView
  readonly forwarded?: ForwardedCopy
  /** The sender's own key, by which a message in the queue finds the stored one. */
  readonly clientKey?: string
  /** It arrived while the place was open. */
  readonly live?: boolean
  readonly outgoing?: 'sending' | 'failed'
  readonly problem?: string
  /** Which place in the queue it had. */
  readonly sentKey?: string
  /** Messages from before it have yet to be read. */
  readonly isAfterGap?: boolean
}

type MessageKind =
  | { readonly kind: 'text' | 'joined'; readonly data?: undefined }
  | { readonly kind: 'bot'; readonly data: BotReply }
  | { readonly kind: 'spawned' | 'dismissed'; readonly data: Omit<BotEvent, 'kind' | 'member'> }
  | { readonly kind: 'moderated'; readonly data: Omit<ModerationLine, 'by'> }
  | { readonly kind: 'pinned'; readonly data: PinnedNative }
  | { readonly kind: 'record'; readonly data: TimelineRecord }

type PinnedNative = { readonly by: string; readonly message_id: string; readonly at: number }

type AnsweredNative =
  /** It was deleted. */
  | { readonly id: string; readonly gone: true }
  /** It hasn't been read yet. */
  | { readonly id: string; readonly gone: false }
  | {
      readonly id: string
      readonly gone?: undefined
      readonly author_id: string
      readonly author_name: string
      readonly text: string
      /** How many. */
      readonly files: number
      readonly bot: boolean
      readonly at: number
    }

/** What is known beside a message that shows in it. */
export type MessageSurroundings = {
  readonly viewerId?: string
  readonly pinnedIds?: ReadonlySet<string>
  /** Null for those that were deleted. */
  readonly messagesById?: ReadonlyMap<string, Message | null>
  /** By the message that each began with. */
  readonly threads?: ReadonlyMap<string, ChannelThread>
  /** Bare ids of the places with something unread. */
  readonly unreadIds?: ReadonlySet<string>
  readonly accounts?: AccountsById
}

export function toChatNativeMessage(message: Message, around: MessageSurroundings = {}): ChatNativeMessage {
  const { id, placeId, author, text, at, editedAt, gif, reactions, clientKey } = message
  const { viewerId, pinnedIds, threads, unreadIds, accounts } = around
  const thread = threads?.get(id)
  const isMine = (users: readonly string[]) => viewerId !== undefined && users.includes(viewerId)
  return {
    ...kindOf(message, around),
    id,
    channel_id: placeLocalId(placeId),
    author_id: author.id,
    author_name: authorNameOf(message, accounts),
    author,
    text,
    created_at: Date.parse(at),
    ...(editedAt && { edited_at: Date.parse(editedAt) }),
    attachments: message.attachments.map(({ key, ...file }) => ({
      ...file,
      url: uploadAddress(key),
      type: pictureTypeOf(file.name),
    })),
    ...(gif && { gif }),
    ...(message.replyTo && { reply_to: answeredOf(message.replyTo, around) }),
    reactions: reactions.map(({ emoji, users }) => ({
      emoji,
      count: users.length,
      mine: isMine(users),
      names: users.map(user => personName(user, accounts) ?? user),
    })),
    pinned: pinnedIds?.has(id) ?? false,
    embeds: message.embedsOff ? [] : (message.embeds ?? []),
    ...(thread && { thread: startedThread(thread, unreadIds?.has(thread.id) ?? false) }),
    ...(message.poll && { poll: pollView(message.poll, isMine) }),
    ...(clientKey && { clientKey }),
  }
}

/** A row of a place's history. Of the records among the messages only some show in a chat. */
export function timelineEntryToMessage(
  row: Row,
  channelId: string,
  around?: MessageSurroundings,
): ChatNativeMessage | undefined {
  if (row.type === 'message') return toChatNativeMessage(row.message, around)
  const { kind, id, at } = row
  if (kind !== 'ask' && kind !== 'backgroundMessage') return undefined
  return {
    kind: 'record',
    data: { kind, id, project: channelId },
    id: `${kind}:${id}`,
    channel_id: channelId,
    author_id: '',
    author_name: '',
    author: { kind: 'person', id: '' },
    text: '',
    created_at: Date.parse(at),
    attachments: [],
    reactions: [],
    pinned: false,
    embeds: [],
  }
}

/** The name by which the author is known now; bots and workers keep the one that they had. */
export const authorNameOf = ({ author, authorName }: Message, accounts?: AccountsById): string =>
  (author.kind === 'person' && personName(author.id, accounts)) || authorName

export function personName(id: string, accounts?: AccountsById): string | undefined {
  const account = accounts?.get(id)
  return account && shownName({ name: account.name, display: account.displayName })
}

function kindOf(message: Message, { messagesById, accounts }: MessageSurroundings): MessageKind {
  const { kind, text, id, replyTo, at, data } = message
  const by = authorNameOf(message, accounts)
  switch (kind) {
    case 'bot': {
      const plain: BotReply = { status: 'done', parts: text ? [{ type: 'text', text }] : [], for: '', for_id: '' }
      return { kind, data: BotReply.safeParse(data).data ?? plain }
    }
    case 'spawned':
    case 'dismissed':
      return { kind, data: { by, bot: text, ...BotDeed.safeParse(data).data } }
    case 'moderated':
      return { kind, data: { action: 'deleted', target: text, ...ModeratorDeed.safeParse(data).data } }
    case 'pinned': {
      const pinnedAt = messagesById?.get(replyTo ?? '')?.at ?? at
      return { kind, data: { by, message_id: replyTo ?? id, at: Date.parse(pinnedAt) } }
    }
    default:
      return { kind }
  }
}

function answeredOf(id: string, { messagesById, accounts }: MessageSurroundings): AnsweredNative {
  const message = messagesById?.get(id)
  if (!message) return { id, gone: message === null }
  const { author, text, attachments, kind, at } = message
  return {
    id,
    author_id: author.id,
    author_name: authorNameOf(message, accounts),
    text,
    files: attachments.length,
    bot: kind === 'bot' || author.kind === 'bot',
    at: Date.parse(at),
  }
}

const startedThread = ({ id, name, count, lastAt, archived }: ChannelThread, unread: boolean): StartedThread => ({
  id,
  name,
  count,
  ...(lastAt && { last_at: Date.parse(lastAt) }),
  unread,
  archived,
})

const pollView = (
  { answers, multi, closed = false }: NonNullable<Message['poll']>,
  isMine: (users: readonly string[]) => boolean,
): PollView => ({
  answers: answers.map(({ text, users }) => ({ text, count: users.length, mine: isMine(users) })),
  multi,
  closed,
  voters: new Set(answers.flatMap(({ users }) => users)).size,
})
