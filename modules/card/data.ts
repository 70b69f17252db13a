import { z } from '#core/zod.ts'
import { dateTime, filledText, id, textUpTo, trimmedText } from '../fields.ts'
import { ExternalLink } from './sync-data.ts'

/** The board's columns, in their order. */
export const cardStates = ['open', 'inProgress', 'blocked', 'done'] as const
export const cardPriorities = ['none', 'low', 'medium', 'high', 'urgent'] as const
export const CardState = z.enum(cardStates)
export const CardPriority = z.enum(cardPriorities)

export const title = trimmedText(200)
export const body = textUpTo(20_000)
export const intent = textUpTo(2000)
export const note = textUpTo(2000)
export const tags = z.array(trimmedText(60))
export const dueAt = z.union([z.iso.date(), dateTime]).describe('A day or a moment')

/** A bot's maker is looked up from the bot. */
export const CardOwner = z.object({ kind: z.enum(['person', 'bot']), id })

export const AttachmentKind = z.enum(['file', 'output'])
export const CardAttachment = z.object({
  kind: AttachmentKind,
  id: id.describe('The file’s or output’s id'),
  name: trimmedText(200),
  contentType: trimmedText(200).optional(),
  url: filledText(2000).optional(),
})

const CardProposal = z.object({
  body: body.optional(),
  intent: intent.optional(),
  note: note.optional().describe('Why'),
  by: z.string(),
  at: dateTime,
})

export type Card = z.output<typeof Card>
export const Card = z.object({
  id: z.string(),
  projectId: z.string(),
  number: z.int().positive().describe('It only rises in its project, and is never given again'),
  key: filledText(32).describe('The project’s prefix and the number, such as PROJ-12'),
  title: z.string(),
  body: z.string(),
  intent: z.string().describe('The aim of the work'),
  state: CardState,
  priority: CardPriority.default('none'),
  dueAt: dueAt.optional(),
  order: z.number().describe('The lower, the higher it sits in its column'),
  threadIds: z.array(z.string()).default([]).describe('The threads working on it, in the order they were put on'),
  owner: CardOwner.optional(),
  tags: tags.default([]),
  parentId: id.optional(),
  blockedByIds: z.array(id).default([]),
  attachments: z.array(CardAttachment).default([]),
  sourceMessageId: id.optional().describe('The chat message it was made from'),
  sourcePlaceId: id.optional(),
  external: ExternalLink.optional().describe('The issue elsewhere that is kept in step with it'),
  externals: z.array(ExternalLink).optional(),
  proposal: CardProposal.optional().describe('A change that a thread proposed, waiting for a person'),
  createdBy: z.string(),
  createdAt: dateTime,
  updatedAt: dateTime,
})

export const commentText = trimmedText(5000)

const onCard = { id: z.string(), cardId: z.string(), projectId: z.string() }

export type Comment = z.output<typeof Comment>
export const Comment = z.object({
  ...onCard,
  text: z.string(),
  by: z.string(),
  via: z.string().optional().describe('The session that wrote it, such as `thread:th-1`. Absent for a person’s own'),
  externalId: filledText(200).optional(),
  at: dateTime,
  editedAt: dateTime.optional(),
  updatedAt: dateTime,
})

export const CommentRemoved = z.object({ ...onCard, removedBy: z.string(), removedAt: dateTime })

/** One line of a card's history. */
export type Change = z.output<typeof Change>
export const Change = z.object({
  ...onCard,
  kind: z.enum([
    'made',
    'moved',
    'changed',
    'claimed',
    'threadAdded',
    'threadRemoved',
    'ownerSet',
    'tagged',
    'prioritySet',
    'dueDateSet',
    'parentSet',
    'blockerAdded',
    'blockerRemoved',
    'attachmentAdded',
    'attachmentRemoved',
    'commented',
    'commentEdited',
    'commentRemoved',
    'merged',
    'synced',
    'unlinked',
  ]),
  by: z.string().describe('The person on whose behalf it was done'),
  via: z.string().optional().describe('The session that did it, such as `thread:th-1`'),
  at: dateTime,
  detail: textUpTo(2000)
    .optional()
    .describe('What changed in a few words, such as the column it moved to or the thread’s id'),
})

export const Removed = z.object({
  id: z.string(),
  projectId: z.string(),
  removedBy: z.string(),
  removedAt: dateTime,
})

/** What became of a change from elsewhere. */
export const ApplyExternalResult = z.object({
  action: z.enum(['created', 'updated', 'unchanged', 'deleted', 'ignored']),
  card: Card.optional(),
  comment: Comment.optional(),
})
