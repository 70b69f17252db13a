import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { Erased, id, Party } from '../fields.ts'
import { offeredAs, offeredFreely, offeredOnApproval } from '../offered.ts'
import { newestFirst } from '../paging.ts'
import { BackgroundMessage, words } from './data.ts'

const ById = z.object({ id })

const writing = { effect: 'write', capability: 'backgroundMessage.write' } as const
const reading = { effect: 'read', capability: 'backgroundMessage.read' } as const
const topic = [
  'backgroundMessages:{id}',
  'places:{fromPlace}:backgroundMessages',
  'places:{toPlace}:backgroundMessages',
]

export const backgroundMessage = defineContract({
  name: 'backgroundMessage',
  description:
    'Messages from one session to another: a project’s coordinator to its threads and back, and one coordinator to another.',
  data: { Party, BackgroundMessage },
  requestIds: { keepHours: 24 },
  commands: {
    send: {
      ...offeredAs('Sent a message', 'Sending a message'),
      ...writing,
      description: 'Send a message to another session. It never approves a step.',
      consequence: 'Sends this to another session',
      input: z.object({ to: Party, text: words, replyTo: id.optional() }),
      output: BackgroundMessage,
      errors: {
        ALREADY_SENT: {
          status: 409,
          message: 'This request already sent a message. Send again with a new request id',
        },
        NOT_A_SESSION: {
          status: 403,
          message: 'Only a coordinator or a thread sends a message to another session',
        },
        NO_SUCH_SESSION: { status: 404, message: 'No session of that kind has this id' },
        NOT_REACHABLE: {
          status: 403,
          message:
            'A message can’t go there from here: a thread reaches its own project’s sessions, and a coordinator reaches its threads and another project’s coordinator in the same server',
        },
        RATE_LIMITED: {
          status: 429,
          message:
            'Too many messages between these two sessions without a person stepping in. Check with a person before sending another',
        },
      },
      emits: ['sent'],
      example: { to: { kind: 'thread', id: 'thread-1' }, text: 'The API changed: take the new field.' },
    },
    release: {
      ...offeredFreely,
      ...writing,
      description: 'Deliver the messages held for a thread that is back, oldest first.',
      consequence: 'Delivers the messages that were held',
      input: z.object({ placeId: id, to: Party }),
      output: z.array(BackgroundMessage),
      errors: {},
      emits: ['released'],
      example: { placeId: 'project-1', to: { kind: 'thread', id: 'thread-1' } },
    },
    erase: {
      ...offeredOnApproval('Erased a message', 'Erasing a message'),
      description: 'Take a message out for good, as when its project is removed.',
      consequence: 'Deletes this message',
      effect: 'destructive',
      input: ById,
      output: Erased,
      errors: {},
      capability: 'backgroundMessage.write',
      emits: ['erased'],
      example: { id: 'message-1' },
    },
    get: {
      ...offeredAs('Read a message', 'Reading a message'),
      ...reading,
      description: 'Read one message.',
      input: ById,
      output: BackgroundMessage,
      errors: { NOT_FOUND: { status: 404, message: 'No message with this id' } },
      example: { id: 'message-1' },
    },
    listForPlace: {
      ...offeredAs('Read project messages', 'Reading project messages'),
      ...reading,
      description: 'List the messages sent from or to a place, newest first, a page at a time.',
      input: z.object({ placeId: id, ...newestFirst }),
      output: z.array(BackgroundMessage),
      errors: {},
      example: { placeId: 'project-1' },
    },
  },
  events: {
    sent: { description: 'A session sent a message.', topic, payload: BackgroundMessage },
    erased: {
      description: 'A message was taken out. It names only the message and its places.',
      topic,
      payload: z.object({ id: z.string(), fromPlace: z.string(), toPlace: z.string() }),
    },
    released: {
      description: 'A message held for a thread that was set aside reached it.',
      topic,
      payload: BackgroundMessage,
    },
  },
})
