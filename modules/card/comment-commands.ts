import type { CommandSpec } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { id } from '../fields.ts'
import { offeredAs, offeredOnApproval } from '../offered.ts'
import { ByCard, example, notFound, onCard } from './command-parts.ts'
import { Comment, commentText as text, CommentRemoved } from './data.ts'

const notTheirs = {
  ...notFound,
  COMMENT_NOT_FOUND: { status: 404, message: 'No comment with this id on this card' },
  NOT_ALLOWED: { status: 403, message: 'Only the comment author or a project editor can change this comment' },
}

export const commentCommands = {
  comment: {
    ...offeredAs('Commented on a card', 'Commenting on a card'),
    description: 'Add a comment to a card.',
    consequence: 'Comments as you',
    effect: 'write',
    input: onCard({ text }),
    output: Comment,
    errors: notFound,
    capability: 'card.write',
    emits: ['commented', 'recorded'],
    example: { ...example, text: 'It happens only without signal.' },
  },
  editComment: {
    ...offeredAs('Edited a card comment', 'Editing a card comment'),
    description: 'Change the text of a comment.',
    consequence: 'Changes your comment',
    effect: 'write',
    input: onCard({ commentId: id, text }),
    output: Comment,
    errors: notTheirs,
    // The comment's author may do so, too.
    capability: 'card.read',
    emits: ['commentEdited', 'recorded'],
    example: { ...example, commentId: 'comment-1', text: 'It happens only offline.' },
  },
  removeComment: {
    ...offeredOnApproval('Deleted a card comment', 'Deleting a card comment'),
    description: 'Delete a comment.',
    consequence: 'Deletes this comment',
    effect: 'destructive',
    input: onCard({ commentId: id }),
    output: CommentRemoved,
    errors: notTheirs,
    capability: 'card.read',
    emits: ['commentRemoved', 'recorded'],
    example: { ...example, commentId: 'comment-1' },
  },
  comments: {
    ...offeredAs('Read a card’s comments', 'Reading a card’s comments'),
    description: 'Read a card’s comments, oldest first.',
    effect: 'read',
    input: ByCard,
    output: z.array(Comment),
    errors: notFound,
    capability: 'card.read',
    example,
  },
} as const satisfies Record<string, CommandSpec>
