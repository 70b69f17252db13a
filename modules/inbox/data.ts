import { z } from '#core/zod.ts'
import { dateTime, filledText, id, parentOfThread, trimmedText } from '../fields.ts'
import { pageOf } from '../paging.ts'

export const ItemState = z.enum(['open', 'cleared'])

/** Every item is one person's and about one thing. */
const address = {
  userId: id.describe('The person it needs. The item is kept under them'),
  key: filledText(200).describe(
    'The thing it is about, such as "ask:ask-1" or "thread:th-1". One item for each key, however often its events repeat',
  ),
}

export const Opening = z.object({
  ...address,
  kind: z.enum(['ask', 'threadReady', 'threadStuck', 'card', 'mention']),
  title: trimmedText(300).describe('The line shown for the item'),
  placeId: id.describe('The place the item links to'),
  thingId: id.describe('The ask, thread, card or message in that place'),
  parentId: parentOfThread,
  at: dateTime.describe(
    'When the thing happened, by the clock of whoever reports it. A later event for the same key wins',
  ),
})

export const Settling = z.object({
  ...address,
  at: dateTime.describe('When it was done, by the clock of whoever reports it'),
})

export type Item = z.output<typeof Item>
export const Item = z.object({ ...Opening.shape, state: ItemState, clearedAt: dateTime.optional() })

export const Page = pageOf(Item).extend({
  skipped: z
    .int()
    .positive()
    .optional()
    .describe('How many stored records on this page could not be read and were left out. Absent when none were'),
})
