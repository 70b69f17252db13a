import type { BotReply } from '#modules/message/bot-reply.ts'
import type { OverPlan } from '#src/conversation/bot-steps/usage-notice.tsx'
import { withNameParam } from '#src/conversation/composer/with-name-param.ts'
import type { RowMessage } from '#src/conversation/message-row/row-message.ts'
import { splitReferences } from '#src/conversation/text/reference-links.ts'
import { mentionsName } from '#src/lib/mentions.ts'
import type { AvatarMember } from '#src/people/avatars/avatar-member.ts'
import type { WorkerAuthor, WorkerReply } from '#src/people/looks/worker-author.tsx'
import type { ChatNativeBot } from '#src/places/directory/chat-bot.ts'
import type { ChatNativeMessage } from '../messages/chat-message.ts'
import { botMood, type MessageAuthorLook } from '../messages/message-author.ts'

export type Person = { readonly id: string; readonly name: string; readonly display?: string }
type BotMoods = ReadonlyMap<string, AvatarMember['mood']>

/** How everybody in a conversation looks, and what kind of place it is. */
export type RowSurroundings = {
  readonly me: Person
  readonly authorLook: MessageAuthorLook
  readonly memberLook: (id: string, name: string) => AvatarMember
  readonly workerLook: (
    id: string,
    reply?: WorkerReply,
    extra?: { readonly model?: string },
  ) => AvatarMember | undefined
  readonly bots: readonly ChatNativeBot[]
  readonly moods: BotMoods
  readonly dm: boolean
  /** A bot is being set up here. */
  readonly setup: boolean
  readonly thread: boolean
}

/** A message as its row reads it. */
export function toRowMessage(message: ChatNativeMessage, around: RowSurroundings): RowMessage {
  const { id, author_id: authorId, author_name, text, created_at: at, kind, sentKey, outgoing, problem } = message
  const { me, authorLook, dm } = around
  const isMine = authorId === me.id
  const reply = kind === 'bot' ? message.data : undefined
  const isBots = kind === 'bot' || kind === 'spawned' || kind === 'dismissed'
  const worker = isBots ? workerLookOf(authorId, reply, around) : undefined
  const event = eventOf(message, worker, around)
  return {
    id,
    ...(sentKey !== undefined && { rowKey: sentKey }),
    ...(outgoing && { outgoing, problem }),
    author: worker ?? authorLook(message),
    authorId,
    at,
    text,
    edited: message.edited_at !== undefined,
    mine: isMine && (kind === 'text' || kind === 'joined'),
    live: message.live,
    isAfterGap: message.isAfterGap,
    ...(reply && { reply, overPlan: overPlanOf(reply, me, dm) }),
    files: message.attachments.map(file => ({ ...file, url: withNameParam(file.url, file.name) })),
    gif: message.gif,
    poll: message.poll,
    embeds: message.embeds,
    replyTo: answeredOf(message, around),
    reactions: message.reactions,
    pinned: message.pinned,
    thread: message.thread,
    mentionsMe: !isMine && mentionsPerson(message, me),
    ...(kind === 'joined' && { joined: true }),
    ...(kind === 'moderated' && { mod: { ...message.data, by: author_name } }),
    ...(kind === 'pinned' && {
      pin: { by: message.data.by, messageId: message.data.message_id, at: message.data.at },
    }),
    ...(kind === 'record' && { record: message.data }),
    ...(event && { event }),
  }
}

/** A bot was made or dismissed here. */
function eventOf(message: ChatNativeMessage, worker: AvatarMember | undefined, around: RowSurroundings) {
  const { kind, data, author_id } = message
  if (kind !== 'spawned' && kind !== 'dismissed') return undefined
  const asleep: AvatarMember = { name: data.bot, bot: true, seed: author_id, mood: 'asleep' }
  const member = kind === 'spawned' ? newBotLook(message, data.bot, around) : (worker ?? asleep)
  return { kind, ...data, ...(member?.spoken !== undefined && { bot: member.name }), member }
}

function newBotLook(
  { thread, channel_id }: ChatNativeMessage,
  name: string,
  { bots, moods, thread: isThread, workerLook }: RowSurroundings,
): AvatarMember | undefined {
  const here = bots.filter(bot => bot.channel_id === (thread?.id ?? channel_id))
  const made = here.find(bot => bot.name === name) ?? (isThread && here.length === 1 ? here[0] : undefined)
  if (!made) return undefined
  const { id, model } = made
  return workerLook(id, undefined, { model }) ?? { name: made.name, bot: true, seed: id, mood: moods.get(id) }
}

function workerLookOf(id: string, reply: BotReply | undefined, { workerLook, bots, setup }: RowSurroundings) {
  const helper: WorkerAuthor | undefined = reply?.helper ?? (setup && reply ? 'setup' : undefined)
  const model = bots.find(bot => bot.id === id)?.model
  return workerLook(id, reply && { ...reply, helper }, { model })
}

function answeredOf(
  { reply_to: answered, created_at }: ChatNativeMessage,
  around: RowSurroundings,
): RowMessage['replyTo'] {
  if (!answered) return undefined
  const { id } = answered
  if (answered.gone) return { id, author: '', text: '', files: 0, gone: true }
  // It stands before its answer; who wants to go there asks for its time.
  if (answered.gone === false) return { id, author: '', text: '', files: 0, at: created_at }
  const { author_id, author_name, text, files, at, bot } = answered
  const { bots, workerLook, memberLook } = around
  const botName = bot ? (bots.find(known => known.id === author_id)?.name ?? author_name) : undefined
  const author = workerLook(author_id)?.name ?? botName ?? memberLook(author_id, author_name).name
  return { id, author, text, files, at }
}

function overPlanOf({ crossed }: BotReply, me: Person, dm: boolean): OverPlan | undefined {
  if (crossed?.payer !== me.id) return undefined
  const { payer: _, ...overPlan } = crossed
  return { ...overPlan, server: !dm }
}

/** Whether somebody speaks to the person: by a chip, by their name, or by answering them. */
function mentionsPerson({ kind, text, reply_to }: ChatNativeMessage, { id, name, display }: Person): boolean {
  if (reply_to?.gone === undefined && reply_to?.author_id === id) return true
  if (kind !== 'text' || !text.includes('@')) return false
  const pieces = splitReferences(text)
  if (pieces.some(piece => typeof piece !== 'string' && piece.kind === 'person' && piece.id === id)) return true
  // A chip with another id is somebody else, whatever their name.
  const words = pieces.filter(piece => typeof piece === 'string').join(' ')
  return mentionsName(name, words) || (display !== undefined && mentionsName(display, words))
}

const moodsOf = new WeakMap<readonly ChatNativeMessage[], BotMoods>()

/** The mood that each bot's last message shows. */
export function botMoodsOf(messages: readonly ChatNativeMessage[]): BotMoods {
  const known = moodsOf.get(messages)
  if (known) return known
  const moods = new Map(
    messages.flatMap(message => (message.kind === 'bot' ? [[message.author_id, botMood(message)]] : [])),
  )
  moodsOf.set(messages, moods)
  return moods
}
