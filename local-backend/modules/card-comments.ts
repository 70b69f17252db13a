import type { commentCommands } from '#modules/card/comment-commands.ts'
import type { card } from '#modules/card/contract.ts'
import type { Comment } from '#modules/card/data.ts'
import { cardComments, recordLine } from '../places/cards.ts'
import { projectOf } from '../places/scopes.ts'
import type { Caller, Handlers } from '../server/handlers.ts'
import { cardFor } from './card-access.ts'

export const commentHandlers: Pick<Handlers<typeof card>, keyof typeof commentCommands> = {
  comment({ text, ...on }, context) {
    const { store, userId, now, newId, emit } = context
    const card = cardFor(context, on, 'write')
    const dates = { at: now, updatedAt: now }
    const comment = { id: newId(), cardId: card.id, projectId: card.projectId, text, by: userId, ...dates }
    cardComments(store, card.projectId).put(comment.id, comment)
    emit('commented', comment)
    recordLine(context, card, 'commented')
    return comment
  },

  editComment({ commentId, text, ...on }, context) {
    const { store, now, emit } = context
    const card = cardFor(context, on, 'read')
    const known = ownComment(context, on, commentId)
    if (known.text === text) return known
    const edited = { ...known, text, editedAt: now, updatedAt: now }
    cardComments(store, card.projectId).put(commentId, edited)
    emit('commentEdited', edited)
    recordLine(context, card, 'commentEdited')
    return edited
  },

  removeComment({ commentId, ...on }, context) {
    const { store, userId, now, emit } = context
    const card = cardFor(context, on, 'read')
    const { id, cardId, projectId } = ownComment(context, on, commentId)
    cardComments(store, projectId).remove(id)
    const removed = { id, cardId, projectId, removedBy: userId, removedAt: now }
    emit('commentRemoved', removed)
    recordLine(context, card, 'commentRemoved')
    return removed
  },

  comments(on, context) {
    const { id, projectId } = cardFor(context, on, 'read')
    return [...cardComments(context.store, projectId).values()].filter(({ cardId }) => cardId === id)
  },
}

/** A comment that the caller wrote, or may change as an editor of the project. */
function ownComment(
  { store, userId, refuse }: Caller<'COMMENT_NOT_FOUND' | 'NOT_ALLOWED'>,
  { projectId, id }: { readonly projectId: string; readonly id: string },
  commentId: string,
): Comment {
  const known = cardComments(store, projectId).get(commentId)
  if (known?.cardId !== id) throw refuse('COMMENT_NOT_FOUND')
  if (known.by !== userId && !projectOf(store, userId, projectId, 'write')) throw refuse('NOT_ALLOWED')
  return known
}
