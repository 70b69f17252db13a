import { safeRecord, z } from '#core/zod.ts'
import { chatPlaceId, dateTime, filledText, id, textUpTo } from '../fields.ts'

export const placeId = chatPlaceId.describe(
  'Where it was said: `channel:<id>` or `dm:<id>`. The kind says what the id names, so a place never has to be looked up to tell them apart',
)
export const messageText = textUpTo(20_000)
export const clientKey = filledText(64)
const size = z.int().positive()

export const Author = z.object({
  kind: z.enum(['person', 'bot', 'coordinator', 'thread']),
  id: z
    .string()
    .describe('The person’s or bot’s id. Empty for a coordinator or thread reply, which has no user row of its own'),
})

export const Attachment = z.object({
  key: id.describe('The stored file’s key; the message holds the file by reference'),
  name: z.string(),
  width: size.optional(),
  height: size.optional(),
})

export const Gif = z.object({
  provider: z.enum(['giphy', 'klipy']),
  id: id.describe('The provider’s id for the GIF. The app plays it from the provider; no file or address is kept'),
  width: size,
  height: size,
  title: textUpTo(300).describe('The provider’s title, for a screen reader. May be empty'),
})

export const Reaction = z.object({ emoji: z.string().min(1), users: z.array(id) })

/** A link's preview card. */
export const Embed = z.object({
  url: z.string().min(1),
  site: z.string().optional(),
  title: z.string().optional(),
  description: z.string().optional(),
  color: z.string().optional(),
  image: z.string().optional(),
  large: z.boolean().optional(),
})
export const embeds = z.array(Embed).max(5)

export const PollAnswer = z.object({ text: filledText(200), users: z.array(id) })

export const Poll = z.object({
  answers: z.array(PollAnswer).min(2).max(10),
  /** More than one answer may be chosen. */
  multi: z.boolean(),
  closed: z.boolean().optional(),
})

export type Message = z.output<typeof Message>
export const Message = z.object({
  id,
  placeId,
  author: Author,
  authorName: z.string(),
  kind: z
    .enum(['text', 'bot', 'spawned', 'dismissed', 'pinned', 'joined', 'moderated'])
    .describe('`text` is a person’s message and `bot` a bot’s reply. The rest are lines the place writes about itself'),
  text: messageText,
  at: dateTime.describe('When it was sent. Ordered with id so it orders a place’s messages and is the paging key'),
  editedAt: dateTime.optional(),
  replyTo: id.optional().describe('The message this one answers, in the same place'),
  attachments: z.array(Attachment).max(10),
  gif: Gif.optional().describe('The one GIF this message carries, if any. A message with a GIF may have no words'),
  reactions: z.array(Reaction),
  clientKey: clientKey
    .optional()
    .describe(
      'The sender’s own key for this message. A send repeated with the same key by the same author is the same message',
    ),
  embeds: embeds.optional().describe('Link preview cards fetched for URLs in this message'),
  embedsOff: z.boolean().optional().describe('When true, link previews were dismissed and are not refetched'),
  poll: Poll.optional().describe('An optional poll attached to this message'),
  data: safeRecord(z.string(), z.unknown())
    .optional()
    .describe('What the kind tells beside the text, such as the steps of a bot’s reply'),
})

/** One row of a place's history: a message, or where another module's record stands among them. */
export type Row = z.output<typeof Row>
export const Row = z.discriminatedUnion('type', [
  z.object({ type: z.literal('message'), message: Message }),
  z.object({
    type: z.literal('record'),
    kind: z.string().min(1).describe('The module that owns the record, such as `backgroundMessage` or `ask`'),
    id: id.describe('The record’s id in its own module. Read it there; a row is only where it sits among the messages'),
    at: dateTime,
  }),
])

export const Page = z.object({
  items: z.array(Row).describe('Oldest first, so a page reads top to bottom'),
  next: z
    .string()
    .optional()
    .describe(
      'Opaque cursor for the oldest message in this page. Pass it as `before` to read older rows. Absent when this page reaches the first message',
    ),
})
