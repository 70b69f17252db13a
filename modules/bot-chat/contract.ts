import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { Erased, filledText, id } from '../fields.ts'
import { offeredAs, offeredFreely, offeredOnApproval } from '../offered.ts'
import { newestFirst } from '../paging.ts'
import { Answer, BotChat, botChatStates, ChatMessage, clientKey, Origin } from './data.ts'

const ById = z.object({ id })
const notFound = { NOT_FOUND: { status: 404, message: 'No bot chat with this id' } }

const topic = ['botChats:{id}', 'places:{readFrom}:botChats']
const Moved = BotChat.extend({ from: z.enum(botChatStates).describe('Its state before') })

export const botChat = defineContract({
  name: 'botChat',
  description: 'Chats in which bots work out a question between them, and which people can read, join and stop.',
  data: { BotChat, ChatMessage },
  states: {
    record: 'BotChat',
    field: 'state',
    list: botChatStates,
    initial: 'talking',
    moves: { end: { from: ['talking'], to: 'ended' }, stop: { from: ['talking'], to: 'stopped' } },
  },
  requestIds: { keepHours: 24 },
  commands: {
    start: {
      ...offeredAs('Started a chat with other bots', 'Starting a chat with other bots'),
      description: 'Start a chat with one or more other bots. The same request makes one chat.',
      consequence: null,
      effect: 'write',
      input: z.object({ others: z.array(id).max(20), why: filledText(2000), origin: Origin }),
      output: BotChat,
      errors: {
        ALREADY_CREATED: { status: 409, message: 'This owner already holds one' },
        CANT_REACH: { status: 403, message: 'The starter can’t start a chat with one of these ids' },
        ORIGIN_NOT_FOUND: {
          status: 404,
          message: 'The message or routine this chat says it started from isn’t there',
        },
        TOO_FEW: { status: 400, message: 'A chat between bots needs another bot besides the one that starts it' },
      },
      capability: 'botChat.bot',
      emits: ['started'],
      example: {
        others: ['bot-2'],
        why: 'Which release broke the upload?',
        origin: { kind: 'message', place: 'channel:c-1', messageId: 'm-1', by: 'a-1' },
      },
    },
    end: {
      ...offeredAs('Ended a chat between bots', 'Ending a chat between bots'),
      description: 'End a chat, as the bot that started it, with the answer it wrote. A routine’s chat has none.',
      consequence: 'Ends this conversation',
      effect: 'write',
      input: z.object({ id, answer: Answer.optional() }),
      output: BotChat,
      errors: { ...notFound, NOT_STARTER: { status: 403, message: 'Only the bot that started the chat ends it' } },
      capability: 'botChat.bot',
      move: 'end',
      emits: ['ended'],
      example: { id: 'chat-1', answer: { place: 'channel:c-1', messageId: 'm-2' } },
    },
    stop: {
      description: 'Stop a chat that is talking.',
      consequence: 'Stops this conversation',
      effect: 'write',
      input: ById,
      output: BotChat,
      errors: notFound,
      capability: 'botChat.person',
      tool: { reason: 'Only a person stops a chat between bots, never a bot' },
      cli: true,
      move: 'stop',
      emits: ['stopped'],
      example: { id: 'chat-1' },
    },
    say: {
      description: 'Write in a chat. A bot’s reply counts as a turn. A person’s message makes the bots talk again.',
      consequence: 'Sends this message as you',
      effect: 'write',
      input: z.object({ id, text: filledText(20_000), clientKey: clientKey.optional() }),
      output: z.object({ chat: BotChat, message: ChatMessage }),
      errors: {
        ...notFound,
        NOT_TALKING: { status: 409, message: 'The chat isn’t talking, so a bot can’t write in it' },
      },
      capability: 'botChat.write',
      tool: { reason: 'A bot’s reply is written by the wiring, which counts its turn' },
      cli: { reason: 'The wiring writes the replies' },
      emits: ['said'],
      example: { id: 'chat-1', text: 'It came with the new queue.' },
    },
    messages: {
      ...offeredFreely,
      description: 'Read what was said, newest page first, oldest first within a page.',
      effect: 'read',
      input: z.object({
        id,
        before: z.int().min(1).optional().describe('The number of the oldest message that the caller already has'),
        limit: z.int().min(1).max(200).default(30),
      }),
      output: z.object({
        items: z.array(ChatMessage),
        next: z.int().optional().describe('Pass it as `before` to read the page before'),
      }),
      errors: notFound,
      capability: 'botChat.read',
      example: { id: 'chat-1' },
    },
    get: {
      ...offeredFreely,
      description: 'Show one chat between bots.',
      effect: 'read',
      input: ById,
      output: BotChat,
      errors: notFound,
      capability: 'botChat.read',
      example: { id: 'chat-1' },
    },
    erase: {
      ...offeredOnApproval('Erased a chat', 'Erasing a chat'),
      description: 'Take a chat and all its messages out for good, as when its project is removed.',
      consequence: 'Deletes this conversation',
      effect: 'destructive',
      input: ById,
      output: Erased,
      errors: {},
      capability: 'botChat.person',
      emits: ['erased'],
      example: { id: 'chat-1' },
    },
    listForPlace: {
      ...offeredFreely,
      description: 'List the chats that started from a place or that its readers can read, newest first.',
      effect: 'read',
      input: z.object({ placeId: id, ...newestFirst }),
      output: z.array(BotChat),
      errors: {},
      capability: 'botChat.read',
      example: { placeId: 'channel:c-1' },
    },
  },
  events: {
    erased: {
      description: 'A chat and its messages were taken out.',
      topic: 'botChats:{id}',
      payload: z.object({ id, readFrom: z.string().optional() }),
    },
    started: { description: 'A bot started a chat.', topic, payload: BotChat },
    ended: { description: 'A chat ended, by its starter or at its last turn.', topic, payload: Moved },
    stopped: { description: 'A person stopped a chat.', topic, payload: Moved },
    snapshot: {
      description: 'A chat as it is now, said again so that a list can be rebuilt. Nothing happened.',
      topic,
      payload: BotChat,
    },
    said: {
      description: 'A bot or a person wrote in a chat. That can also have ended it, or made it talk again.',
      topic,
      payload: Moved.extend({ message: ChatMessage }),
    },
  },
})
