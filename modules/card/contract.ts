import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { id, trimmedText } from '../fields.ts'
import { offeredAs, offeredOnApproval } from '../offered.ts'
import { changeCommands } from './change-commands.ts'
import { ByCard, ByProject, example, notFound, onCard } from './command-parts.ts'
import { commentCommands } from './comment-commands.ts'
import * as data from './data.ts'
import { moveCommands, states } from './move-commands.ts'
import { syncCommands } from './sync-commands.ts'
import { ExternalLink, LinearTeam, SyncConfig, SyncImportResult } from './sync-data.ts'
import { webhookCommands } from './webhook-commands.ts'

const { Card, CardOwner, CardPriority, CardState, Change, Comment, CommentRemoved, Removed } = data

const reading = { effect: 'read', input: ByCard, errors: notFound, capability: 'card.read', example } as const
const topic = 'projects:{projectId}:cards'
const { comments, ...commenting } = commentCommands
const { unlinkExternal, ...syncing } = syncCommands

export const card = defineContract({
  name: 'card',
  description: 'The board of a project: its cards with their comments, history and links to issues elsewhere.',
  data: {
    Card,
    ExternalLink,
    Comment,
    CommentRemoved,
    Change,
    Removed,
    SyncConfig,
    LinearTeam,
    SyncImportResult,
    ApplyExternalResult: data.ApplyExternalResult,
  },
  states,
  requestIds: { keepHours: 24 },
  commands: {
    create: {
      ...offeredAs('Made a card', 'Making a card'),
      description: 'Make a card with the project’s next key. It starts open, at the end of its column.',
      consequence: null,
      effect: 'write',
      input: z.object({
        projectId: id,
        title: data.title,
        body: data.body.optional(),
        intent: data.intent.optional(),
        priority: CardPriority.optional(),
        dueAt: data.dueAt.optional(),
        parentId: id.optional(),
        threadId: id.optional().describe('A thread to put on it'),
        owner: CardOwner.optional(),
        tags: data.tags.optional(),
        sourceMessageId: id.optional(),
        sourcePlaceId: id.optional(),
      }),
      output: Card,
      errors: { PARENT_NOT_FOUND: { status: 404, message: 'No parent card with this id in this project' } },
      capability: 'card.write',
      emits: ['created', 'recorded'],
      example: { projectId: 'project-1', title: 'Photos arrive twice' },
    },
    ...changeCommands,
    ...moveCommands,
    ...commenting,
    merged: {
      ...offeredAs('Noted a merge on a card', 'Noting a merge on a card'),
      description: 'Note in a card’s history that a pull request of one of its threads was merged.',
      consequence: null,
      effect: 'write',
      input: onCard({ number: z.int().positive(), title: trimmedText(300) }),
      output: Change,
      errors: notFound,
      capability: 'card.write',
      emits: ['recorded'],
      example: { ...example, number: 12, title: 'Sync photos once' },
    },
    remove: {
      ...offeredOnApproval('Deleted a card', 'Deleting a card'),
      description: 'Delete a card with its comments and history.',
      consequence: 'Deletes this card with its comments and history',
      effect: 'destructive',
      input: ByCard,
      output: Removed,
      errors: notFound,
      capability: 'card.write',
      // Cards that it blocked or held change too.
      emits: ['removed', 'updated'],
      example,
    },
    ...syncing,
    ...webhookCommands,
    unlinkExternal,
    get: {
      ...offeredAs('Looked at a card', 'Looking at a card'),
      ...reading,
      description: 'Show one card.',
      output: Card,
    },
    comments,
    history: {
      ...offeredAs('Read a card’s history', 'Reading a card’s history'),
      ...reading,
      description: 'Read what happened to a card, oldest first.',
      output: z.array(Change),
    },
    list: {
      ...offeredAs('Looked at the cards', 'Looking at the cards'),
      ...reading,
      description: 'List a project’s cards by column and order.',
      input: ByProject,
      output: z.array(Card),
      errors: {},
      example: { projectId: 'project-1' },
    },
  },
  events: {
    created: { description: 'A card was made.', topic, payload: Card },
    updated: { description: 'A card changed apart from its column.', topic, payload: Card },
    moved: {
      description: 'A card moved to another column. The payload is the card as it is now.',
      topic,
      payload: Card.extend({ from: CardState }),
    },
    commented: { description: 'A comment was added.', topic, payload: Comment },
    commentEdited: { description: 'A comment was edited.', topic, payload: Comment },
    commentRemoved: { description: 'A comment was deleted.', topic, payload: CommentRemoved },
    recorded: { description: 'A card’s history got one more line.', topic, payload: Change },
    removed: { description: 'A card was deleted.', topic, payload: Removed },
    syncConfigured: { description: 'The project’s issue sync settings changed.', topic, payload: SyncConfig },
  },
})
