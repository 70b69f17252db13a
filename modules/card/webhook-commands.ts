import type { CommandSpec } from '#core/contract.ts'
import { dateTime, trimmedText } from '../fields.ts'
import { onlyBackend } from '../offered.ts'
import * as data from './data.ts'
import { ByExternalComment, ByExternalIssue, shown } from './sync-data.ts'

const reason = 'Only the webhook handlers of GitHub and Linear call it'
const hook = {
  effect: 'write',
  output: data.ApplyExternalResult,
  errors: {},
  capability: 'card.sync',
  tool: { reason },
  cli: { reason },
} as const

const issue = { projectId: 'project-1', provider: 'github', externalId: '42' }
const comment = { projectId: 'project-1', provider: 'github', issueExternalId: '42', commentExternalId: '7' }

/** What changed elsewhere. It isn't sent back. */
export const webhookCommands = {
  applyExternalIssue: {
    ...hook,
    description: 'Make or change the card of an issue that changed elsewhere.',
    consequence: onlyBackend,
    input: ByExternalIssue.extend({
      ...shown,
      title: data.title,
      body: data.body.optional(),
      state: data.CardState,
      priority: data.CardPriority.optional(),
      tags: data.tags.optional(),
      externalUpdatedAt: dateTime.optional(),
    }),
    emits: ['updated', 'recorded'],
    example: {
      ...issue,
      key: 'GH #42',
      url: 'https://code.example/tidepool/app/issues/42',
      title: 'Photos arrive twice',
      state: 'open',
    },
  },
  removeExternalIssue: {
    ...hook,
    description: 'Remove the card of an issue that was deleted elsewhere.',
    consequence: onlyBackend,
    input: ByExternalIssue,
    emits: ['removed'],
    example: issue,
  },
  applyExternalComment: {
    ...hook,
    description: 'Take in a comment from elsewhere, once however often it comes.',
    consequence: onlyBackend,
    input: ByExternalComment.extend({ text: data.commentText, authorName: trimmedText(120).optional() }),
    emits: ['commented', 'recorded'],
    example: { ...comment, text: 'It happens only offline.' },
  },
  removeExternalComment: {
    ...hook,
    description: 'Delete a comment that was deleted elsewhere.',
    consequence: onlyBackend,
    input: ByExternalComment,
    emits: ['commentRemoved', 'recorded'],
    example: comment,
  },
} as const satisfies Record<string, CommandSpec>
