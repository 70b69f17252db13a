import type { CommandSpec } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { count, id, textUpTo } from '../fields.ts'
import { offeredAs, offeredFreely } from '../offered.ts'
import { ByBranch, changing, example, notFound } from './command-parts.ts'
import { commitId, threadId } from './data.ts'

const bothChanged = {
  ...notFound,
  NOT_PAUSED: { status: 409, message: 'This branch isn’t paused because both sides changed it' },
}

const onBranch = { ...example, branch: 'main' }

/** What settles a branch that copying alone can't bring in step. */
export const branchCommands = {
  lost: {
    ...offeredFreely,
    description: 'Count the commits that only the other side holds, which an overwrite would take away.',
    effect: 'read',
    input: ByBranch,
    output: z.object({
      tip: commitId.describe('The other side’s tip that the count runs to'),
      count,
      titles: z.array(textUpTo(300)).max(5).describe('The first titles, newest first'),
    }),
    errors: { ...bothChanged, HOST_REFUSED: { status: 502, message: 'The commits couldn’t be read' } },
    capability: 'mirror.read',
    example: onBranch,
  },
  bringIn: {
    ...offeredAs('Copied the other side’s branch in to merge', 'Copying the other side’s branch in to merge'),
    ...changing,
    description:
      'Copy the other side’s branch into the project as `from-github/<branch>`, for a thread to merge. It is never copied back.',
    consequence: null,
    input: ByBranch,
    output: z.object({ staged: id.describe('The branch that carries the other side’s commits'), tip: commitId }),
    errors: { ...bothChanged, HOST_REFUSED: { status: 409, message: 'The host refused the copy' } },
    emits: [],
    example: onBranch,
  },
  overwrite: {
    ...changing,
    description: 'Replace the other side’s branch with the project’s. It is refused when that side has moved since.',
    consequence: 'Replaces the other side’s branch with the project’s',
    effect: 'destructive',
    input: ByBranch.extend({ over: commitId.describe('The other side’s tip that the person was shown') }),
    errors: {
      ...bothChanged,
      MOVED: { status: 409, message: 'The other side moved this branch since it was looked at' },
      HOST_REFUSED: { status: 409, message: 'The host refused the overwrite' },
    },
    tool: {
      reason:
        'A person’s yes each time, since it removes other people’s commits and can’t be undone. No session has it',
    },
    cli: { reason: 'A person’s yes each time' },
    emits: ['synced'],
    example: { ...onBranch, over: '9f2c1e7' },
  },
  answer: {
    ...changing,
    description: 'Settle a branch that one side removed: remove it on the other side too, or put it back.',
    consequence: 'Removes this branch on the other side too, or puts it back',
    effect: 'destructive',
    input: ByBranch.extend({ choice: z.enum(['remove', 'putBack']) }),
    errors: {
      ...notFound,
      NO_QUESTION: { status: 409, message: 'This branch has no question open' },
      HOST_REFUSED: { status: 409, message: 'The host refused it' },
    },
    tool: { reason: 'A person’s answer, since removing a branch can lose work. No session has it' },
    cli: { reason: 'A person’s answer' },
    emits: ['synced'],
    example: { ...onBranch, choice: 'putBack' },
  },
  working: {
    ...offeredAs('Noted a thread on a paused branch', 'Noting a thread on a paused branch'),
    ...changing,
    description: 'Note the thread that brings the other side’s changes into a paused branch.',
    consequence: null,
    input: ByBranch.extend({ threadId }),
    errors: { ...notFound, NOT_PAUSED: { status: 409, message: 'This branch isn’t paused' } },
    emits: ['synced'],
    example: { ...onBranch, threadId: 'th-1' },
  },
} as const satisfies Record<string, CommandSpec>
