import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { id } from '../fields.ts'
import { offeredFreely, onlyBackend } from '../offered.ts'
import { invalidCursor, pageOf, paging } from '../paging.ts'
import { Amounts, Step, Usage } from './data.ts'

const Page = pageOf(Usage).extend({
  skipped: z
    .int()
    .positive()
    .optional()
    .describe('How many stored records on this page could not be read and were left out. Absent when none were'),
})
const pages = paging({ limit: 20, max: 100 })

export const wallet = defineContract({
  name: 'wallet',
  description: 'Who used what: a usage record kept under the person or bot a run acts for, with the project it ran in.',
  data: { Amounts, Step, Usage, Page },
  requestIds: { keepHours: 24 },
  commands: {
    record: {
      description:
        'Keep one model step’s usage under the person it ran for. A step recorded again, or out of order, leaves one record.',
      consequence: onlyBackend,
      effect: 'write',
      input: Step,
      output: Usage,
      errors: {},
      capability: 'wallet.record',
      tool: { reason: 'Only the code that runs a step reports its usage, never a bot or a person' },
      cli: { reason: 'Only the code that runs a step reports its usage' },
      emits: ['recorded'],
      example: {
        stepId: 'thread-1:step:message-1:0',
        userId: 'a-1',
        projectId: 'project-1',
        placeId: 'project-1/thread/thread-1',
        model: 'anthropic/claude-haiku-5.5',
        amounts: { inputTokens: 120, outputTokens: 30, totalTokens: 150 },
        at: '2026-11-27T12:05:00.000Z',
      },
    },
    mine: {
      ...offeredFreely,
      description: 'List the caller’s own usage, newest first, a page at a time.',
      effect: 'read',
      input: z.object(pages),
      output: Page,
      errors: invalidCursor,
      capability: {
        reason:
          'A person reads their own usage with no project right. Their owner holds only their records and the handler reads by the caller’s id',
      },
      example: { limit: 20 },
    },
    project: {
      ...offeredFreely,
      description: 'List the usage in a project, from everyone in it, newest first, a page at a time.',
      effect: 'read',
      input: z.object({ projectId: id, ...pages }),
      output: Page,
      errors: invalidCursor,
      capability: 'wallet.read',
      example: { projectId: 'project-1', limit: 20 },
    },
  },
  events: {
    recorded: {
      description: 'A step’s usage was kept for the first time. The payload is the record.',
      topic: ['members:{userId}:usage', 'projects:{projectId}:usage'],
      payload: Usage,
    },
  },
})
