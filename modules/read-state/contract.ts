import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { count, dateTime, id, textUpTo } from '../fields.ts'
import { offeredFreely } from '../offered.ts'
import { invalidCursor, paging } from '../paging.ts'
import { Entry, Latest, Level, Mark, Notice, Page, placeId, unread } from './data.ts'

const ByPlace = z.object({ placeId })
const PlaceLevel = z.object({ placeId, level: Level })

const notFound = {
  NOT_FOUND: { status: 404, message: 'No such place, message or setting, or you can’t see it' },
}
const ownMarks = {
  ...offeredFreely,
  capability: { reason: 'A person works on their own marks in their own owner, and PlaceAccess checks visibility' },
} as const

export const readState = defineContract({
  name: 'readState',
  description:
    'What a person has read: a mark for each place, an unread count and a mention count worked out from it, and how a place may notify them.',
  data: { Mark, Latest, Entry, Page, Notice },
  requestIds: { keepHours: 24 },
  commands: {
    markRead: {
      ...ownMarks,
      description:
        'Mark a place read up to a time, or up to its newest message when none is given. A mark only moves forward here, so repeating it, or giving an earlier time, changes nothing.',
      consequence: null,
      effect: 'write',
      input: z.object({ placeId, through: dateTime.optional() }),
      output: Mark,
      errors: notFound,
      emits: ['read'],
      example: { placeId: 'channel:c-1', through: '2026-11-27T12:05:00.000Z' },
    },
    markUnread: {
      ...ownMarks,
      description:
        'Mark a place unread from a message: that message and everything after it counts as unread. This is the one way a mark goes back.',
      consequence: null,
      effect: 'write',
      input: z.object({ messageId: id, placeId: placeId.optional(), at: dateTime.optional() }),
      output: Mark,
      errors: notFound,
      emits: ['unread'],
      example: { messageId: 'm-1', placeId: 'channel:c-1', at: '2026-11-27T12:05:00.000Z' },
    },
    recordMessage: {
      ...ownMarks,
      description: 'Record an incoming message for this person’s unread and mention counters in a place.',
      consequence: null,
      effect: 'write',
      input: z.object({
        placeId,
        messageId: id,
        at: dateTime,
        authorId: id,
        authorName: z.string(),
        text: textUpTo(400),
        mentioned: z.boolean().default(false),
      }),
      output: z.object({ placeId, unread, mentions: count }),
      errors: {},
      example: {
        placeId: 'channel:c-1',
        messageId: 'm-1',
        at: '2026-11-27T12:05:00.000Z',
        authorId: 'a-1',
        authorName: 'Ann',
        text: 'Hello',
      },
    },
    setPreferences: {
      ...ownMarks,
      description: 'Set do-not-disturb for the person or mute state for a place.',
      consequence: null,
      effect: 'write',
      input: z.object({ dnd: z.boolean().optional(), placeId: placeId.optional(), muted: z.boolean().optional() }),
      output: z.object({ dnd: z.boolean(), placeId: placeId.optional(), muted: z.boolean().optional() }),
      errors: notFound,
      example: { placeId: 'channel:c-1', muted: true },
    },
    mine: {
      ...ownMarks,
      description:
        'List the places where the caller has something unread, newest first, with the unread count and the mention count for each. A muted place shows only when someone named the caller.',
      effect: 'read',
      input: z.object(paging({ limit: 50, max: 100 })),
      output: Page,
      errors: invalidCursor,
      example: { limit: 50 },
    },
    setLevel: {
      ...ownMarks,
      description: 'Choose what a place may notify the caller about: everything, only mentions, or nothing.',
      consequence: null,
      effect: 'write',
      input: PlaceLevel,
      output: PlaceLevel,
      errors: notFound,
      example: { placeId: 'channel:c-1', level: 'mentions' },
    },
    level: {
      ...ownMarks,
      description: 'Read what a place may notify the caller about.',
      effect: 'read',
      input: ByPlace,
      output: PlaceLevel,
      errors: notFound,
      example: { placeId: 'channel:c-1' },
    },
    notices: {
      ...ownMarks,
      description:
        'What should tell the caller now, after a time: the newest unread message in a place that notifies for everything, or the newest mention where it notifies for mentions. Nothing is kept, so the caller remembers what it showed. Empty when the caller asked not to be disturbed.',
      effect: 'read',
      input: z.object({ since: dateTime.optional() }),
      output: z.object({ items: z.array(Notice) }),
      errors: {},
      example: { since: '2026-11-27T12:05:00.000Z' },
    },
  },
  events: {
    read: {
      description: 'A place was marked read. The payload is its mark now, so a second window clears its count.',
      topic: 'members:{userId}:reads',
      payload: Mark,
    },
    unread: {
      description: 'A place was marked unread from a message. The payload is its mark now.',
      topic: 'members:{userId}:reads',
      payload: Mark,
    },
  },
})
