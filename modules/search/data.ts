import { z } from '#core/zod.ts'
import { CardState } from '../card/data.ts'
import { chatPlaceId, dateTime, id, textUpTo } from '../fields.ts'
import { Author } from '../message/data.ts'
import { ThreadState } from '../thread/data.ts'

const text = textUpTo(40_000)

export type MessageHit = z.output<typeof MessageHit>
export const MessageHit = z.object({
  kind: z.literal('message'),
  id: id.describe('The found thing’s id in its own module. Read it there'),
  placeId: chatPlaceId.describe(
    'The place it was found in. For a message in a chat sub-thread, the channel the sub-thread belongs to',
  ),
  title: z.string().describe('The name of that place, for a heading. Empty for a direct chat'),
  text: text.describe('The message’s own text, with what it forwarded, as the owner would show this caller'),
  author: Author.extend({
    id: z
      .string()
      .describe('The person’s or bot’s id. A screen turns it into a face and a display name, as it does for a message'),
  }),
  authorName: z.string(),
  attachments: z.array(z.string()).describe('The names of its files, and of the files it forwarded'),
  thread: z
    .object({ id, name: z.string() })
    .optional()
    .describe('The chat sub-thread the message is in, when it is in one'),
  at: dateTime,
})

export const PersonHit = z.object({
  kind: z.literal('person'),
  id: id.describe('The person’s id. Read them in the Member module'),
  placeId: id.describe('The place that holds them, as it was asked'),
  name: z.string(),
  display: z.string().optional().describe('The name they show, when it differs from `name`'),
  bot: z
    .literal(true)
    .optional()
    .describe('Set when it is a bot, so a screen can draw the bot mark it draws in the member list'),
})

export const PlaceHit = z.object({
  kind: z.literal('place'),
  id: id.describe('The channel’s id. Read it in the Channel module'),
  placeId: z.string().regex(/^channel:.+$/),
  name: z.string(),
  placeType: z
    .string()
    .describe('What kind of place it is, as its owner names it (for chat channels: text, voice or forum)'),
})

export type CardHit = z.output<typeof CardHit>
export const CardHit = z.object({
  kind: z.literal('card'),
  id,
  projectId: id,
  projectName: z.string(),
  key: z.string().describe('The card’s stable project issue key, such as PROJ-12'),
  title: z.string(),
  text: text.describe('The card’s aim and body text'),
  state: CardState,
  priority: z.string().describe('`none`, `low`, `medium`, `high` or `urgent`'),
  updatedAt: dateTime,
})

export type ThreadHit = z.output<typeof ThreadHit>
export const ThreadHit = z.object({
  kind: z.literal('thread'),
  id,
  projectId: id,
  projectName: z.string(),
  title: z.string(),
  state: ThreadState,
  updatedAt: dateTime,
})

export type Hit = z.output<typeof Hit>
export const Hit = z.discriminatedUnion('kind', [MessageHit, PersonHit, PlaceHit, CardHit, ThreadHit])

const number = z.number().min(0).optional()

export type Page = z.output<typeof Page>
export const Page = z.object({
  hits: z
    .array(Hit)
    .describe(
      'Best first: newest first for messages, exact key match then newest first for cards, newest first for threads',
    ),
  words: z
    .array(z.string())
    .describe('The words searched for, with the filters taken out, so a screen can mark them in each hit'),
  next: z.string().optional().describe('Pass it as `cursor` to read the next page. Absent on the last page'),
  previous: z.string().optional().describe('Pass it as `cursor` to read the page before. Absent on the first page'),
  total: number.describe(
    'How many hits the search has, counting only places the caller can read. An index that can’t count that way leaves it out',
  ),
  page: number.describe('Which page this is, from 0, when the index knows'),
  pages: number.describe('How many pages there are, when the index knows'),
})
