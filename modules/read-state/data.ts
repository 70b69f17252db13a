import { z } from '#core/zod.ts'
import { chatPlaceId, count, dateTime, id, parentOfThread } from '../fields.ts'
import { pageOf } from '../paging.ts'

export const placeId = chatPlaceId.describe('The place: `channel:<id>` or `dm:<id>`, the same as in the Message module')

/** A place notifies for everything, only mentions, or nothing. */
export const levels = ['all', 'mentions', 'none'] as const
export const Level = z.enum(levels)

/** 100 means a hundred or more. */
export const unread = z.int().check(z.gte(0), z.lte(100))

/** How far a person has read a place. */
export type Mark = z.output<typeof Mark>
export const Mark = z.object({
  userId: id,
  placeId,
  readThrough: dateTime.describe(
    'The time of the newest thing this person has read there. Anything later from someone else is unread',
  ),
})

export const Latest = z.object({
  messageId: id,
  at: dateTime,
  authorName: z.string(),
  text: z.string().describe('A short line of it, for a notification'),
})

/** A place with something unread. */
export type Entry = z.output<typeof Entry>
export const Entry = z.object({
  placeId,
  unread: unread.describe('How many others said since the mark, stopping at 100'),
  mentions: count.describe('How many of those name the person, apart from the plain count'),
  latestAt: dateTime,
  level: Level,
  parentId: parentOfThread,
})

export const Page = pageOf(Entry)

export type Notice = z.output<typeof Notice>
export const Notice = z.object({
  ...Latest.shape,
  placeId,
  kind: z.enum(['message', 'mention']),
  parentId: parentOfThread,
})
