import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { dateTime, filledText, id, parentOfThread, textUpTo, trimmedText } from '../fields.ts'
import { offeredFreely } from '../offered.ts'
import { invalidCursor } from '../paging.ts'
import {
  Attachment,
  Author,
  clientKey,
  Embed,
  embeds,
  Gif,
  Message,
  messageText,
  Page,
  placeId,
  Poll,
  PollAnswer,
  Reaction,
  Row,
} from './data.ts'

/** The place spares the backend a look-up. */
const byId = { id, placeId: placeId.optional() }
const ById = z.object(byId)

const notFound = { status: 404, message: 'No message with this id, or you can’t see its place' }
const empty = { status: 400, message: 'A message needs text, a file, a GIF or a poll' }
const noPoll = { status: 400, message: 'That message has no poll' }

const whereRightsAllow = {
  ...offeredFreely,
  capability: { reason: 'A message command resolves its place from the owner and checks PlaceRights for the caller' },
}

export const message = defineContract({
  name: 'message',
  description:
    'One thing said in a place: who said it, the text, when, its replies, reactions, polls, embeds and files.',
  data: { Author, Attachment, Gif, Reaction, Embed, PollAnswer, Poll, Message, Row, Page },
  requestIds: { keepHours: 24 },
  commands: {
    send: {
      ...offeredFreely,
      description:
        'Say something in a place. Sent again with the same `clientKey` by the same author, it is the same message and nothing is added.',
      consequence: 'Sends this message as you',
      effect: 'write',
      input: z.object({
        placeId,
        text: messageText,
        attachments: Message.shape.attachments.optional(),
        gif: Gif.optional(),
        replyTo: id.optional(),
        clientKey: clientKey.optional(),
        poll: z
          .object({ answers: z.array(trimmedText(200)).min(2).max(10), multi: z.boolean().default(false) })
          .optional(),
        authorName: textUpTo(100).optional(),
        authorKind: Author.shape.kind.optional(),
        kind: Message.shape.kind.optional(),
      }),
      output: Message,
      errors: { NOT_FOUND: { status: 404, message: 'No such place, or you can’t post there' }, EMPTY: empty },
      capability: 'message.write',
      emits: ['sent'],
      example: { placeId: 'channel:c-1', text: 'Hello', clientKey: 'k-1' },
    },
    edit: {
      ...whereRightsAllow,
      description: 'Change the text of one of your messages. A GIF or poll stays as it is.',
      consequence: 'Changes your message',
      effect: 'write',
      input: z.object({ ...byId, text: messageText }),
      output: Message,
      errors: {
        NOT_FOUND: notFound,
        NOT_YOURS: { status: 403, message: 'Only the author edits a message' },
        EMPTY: empty,
      },
      emits: ['edited'],
      example: { id: 'm-1', text: 'Hello all' },
    },
    remove: {
      ...whereRightsAllow,
      description:
        'Take a message away into the short grace window. The author may; so may whoever moderates the place. Removing one that is gone changes nothing.',
      consequence: 'Deletes this message',
      effect: 'destructive',
      input: ById,
      output: z.object({
        removed: z.boolean(),
        /** The end of the grace window. */
        restoreUntil: dateTime.optional(),
      }),
      errors: { NOT_ALLOWED: { status: 403, message: 'You can’t remove that message' } },
      tool: { needsApproval: true, did: 'Removed a message', doing: 'Removing a message' },
      emits: ['removed'],
      example: { id: 'm-1' },
    },
    restore: {
      ...whereRightsAllow,
      description: 'Bring back a message removed within the grace window.',
      consequence: 'Shows this message to the others again',
      effect: 'write',
      input: ById,
      output: Message,
      errors: { NOT_FOUND: notFound, NOT_ALLOWED: { status: 403, message: 'You can’t restore that message' } },
      emits: ['restored'],
      example: { id: 'm-1' },
    },
    react: {
      ...whereRightsAllow,
      description: 'Add your reaction to a message, or take it back when you already gave it.',
      consequence: 'Reacts to this message as you',
      effect: 'write',
      input: z.object({ ...byId, emoji: filledText(64) }),
      output: Message,
      errors: {
        NOT_FOUND: notFound,
        NOT_AN_EMOJI: { status: 400, message: 'That isn’t an emoji this place can use' },
      },
      emits: ['reacted'],
      example: { id: 'm-1', emoji: '🎉' },
    },
    vote: {
      ...whereRightsAllow,
      description: 'Toggle your vote on one answer of a message’s poll.',
      consequence: 'Votes in this poll as you',
      effect: 'write',
      input: z.object({ ...byId, answerIndex: z.int().min(0) }),
      output: Message,
      errors: {
        NOT_FOUND: notFound,
        NO_POLL: noPoll,
        POLL_CLOSED: { status: 409, message: 'That poll is closed' },
        INVALID_ANSWER: { status: 400, message: 'No poll answer at that index' },
      },
      emits: ['edited'],
      example: { id: 'm-1', answerIndex: 0 },
    },
    closePoll: {
      ...whereRightsAllow,
      description: 'Close a poll so no more votes are recorded.',
      consequence: 'Ends this poll',
      effect: 'write',
      input: ById,
      output: Message,
      errors: {
        NOT_FOUND: notFound,
        NO_POLL: noPoll,
        NOT_YOURS: { status: 403, message: 'Only the author or a moderator closes a poll' },
      },
      emits: ['edited'],
      example: { id: 'm-1' },
    },
    setEmbeds: {
      ...whereRightsAllow,
      description: 'Save link preview cards on a message, or clear and suppress previews.',
      consequence: null,
      effect: 'write',
      input: z.object({ ...byId, embeds, suppress: z.boolean().optional() }),
      output: Message,
      errors: {
        NOT_FOUND: notFound,
        NOT_YOURS: { status: 403, message: 'Only the author changes a message’s link previews' },
      },
      emits: ['edited'],
      example: { id: 'm-1', embeds: [], suppress: true },
    },
    unfurl: {
      ...whereRightsAllow,
      description: 'Fetch link preview cards for URLs in a message through the LinkUnfurl port and attach them.',
      consequence: null,
      effect: 'write',
      input: z.object({ ...byId, urls: z.array(filledText(2000)).min(1).max(3) }),
      output: Message,
      errors: { NOT_FOUND: notFound },
      emits: ['edited'],
      example: { id: 'm-1', urls: ['https://example.com'] },
    },
    list: {
      ...offeredFreely,
      description:
        'Read a place’s messages, newest page first, oldest to newest within a page. A row of another kind sits among them as a reference to its own record.',
      effect: 'read',
      input: z.object({
        placeId,
        /** The `next` of the page before. */
        before: id.optional(),
        ids: z.array(id).min(1).max(200).optional().describe('Only these messages, as far as they are there'),
        limit: z.int().min(1).max(200).default(30),
      }),
      output: Page,
      errors: {
        NOT_FOUND: { status: 404, message: 'No such place, or you can’t see it' },
        ...invalidCursor,
      },
      capability: 'message.read',
      example: { placeId: 'channel:c-1' },
    },
    get: {
      ...whereRightsAllow,
      description: 'Read one message.',
      effect: 'read',
      input: ById,
      output: Message.extend({ parentId: parentOfThread }),
      errors: { NOT_FOUND: notFound },
      example: { id: 'm-1' },
    },
  },
  events: {
    sent: {
      description: 'Someone said something in a place. A repeated send publishes it once.',
      topic: 'places:{placeId}:messages',
      payload: Message,
    },
    edited: {
      description: 'A message changed (text, embeds or poll). The payload is the message as it is now.',
      topic: 'places:{placeId}:messages',
      payload: Message,
    },
    removed: {
      description: 'A message was taken away.',
      topic: 'places:{placeId}:messages',
      payload: z.object({ id, placeId }),
    },
    restored: {
      description: 'A removed message was restored during its grace window.',
      topic: 'places:{placeId}:messages',
      payload: Message,
    },
    reacted: {
      description: 'A reaction was added or taken back. The payload is the message as it is now.',
      topic: 'places:{placeId}:messages',
      payload: Message,
    },
  },
})
