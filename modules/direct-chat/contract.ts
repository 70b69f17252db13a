import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { dateTime, id } from '../fields.ts'
import { offeredFreely } from '../offered.ts'
import { invalidCursor, paging } from '../paging.ts'
import { chatName, DirectChat, mark, Member, Membership, Page } from './data.ts'

const notFound = { NOT_FOUND: { status: 404, message: 'No direct chat with this id' } }

const forMembers = { ...offeredFreely, capability: 'directChat.member' } as const

export const directChat = defineContract({
  name: 'directChat',
  description:
    'A direct chat between people and bots, with its members, name, mark, archived state and last activity. What is said there are messages of its place.',
  data: { Member, DirectChat, Membership, Page },
  requestIds: { keepHours: 24 },
  commands: {
    open: {
      ...offeredFreely,
      description: 'Open the direct chat of the caller and these members, or find the one that has exactly them.',
      consequence: null,
      effect: 'write',
      input: z.object({ members: z.array(Member) }),
      output: DirectChat,
      errors: {
        NOT_ALLOWED: { status: 403, message: 'The caller can’t open a chat with one of these people or bots' },
      },
      capability: { reason: 'The caller opens their own chat; the reach rules decide whom they may reach.' },
      // One for the caller, one for the others.
      emits: ['opened', 'joined', 'joined'],
      example: { members: [{ id: 'a-2', kind: 'person' }] },
    },
    get: {
      ...forMembers,
      description: 'Show one direct chat that the caller is in.',
      effect: 'read',
      input: z.object({ id }),
      output: DirectChat,
      errors: notFound,
      example: { id: 'chat-1' },
    },
    addMember: {
      ...forMembers,
      description: 'Add a person. Someone who is in the chat already is left as they are.',
      consequence: 'Lets somebody into this chat, who then reads all of it',
      effect: 'write',
      input: z.object({ id, personId: id }),
      output: DirectChat,
      errors: { ...notFound, NOT_ALLOWED: { status: 403, message: 'The caller can’t reach this person' } },
      emits: ['changed', 'joined'],
      example: { id: 'chat-1', personId: 'a-3' },
    },
    addBot: {
      ...forMembers,
      description: 'Add a bot. One that is in the chat already is left as it is.',
      consequence: 'Lets a bot into this chat, which then reads all of it',
      effect: 'write',
      input: z.object({ id, botId: id }),
      output: DirectChat,
      errors: { ...notFound, NOT_ALLOWED: { status: 403, message: 'The caller can’t add this bot' } },
      emits: ['changed', 'joined'],
      example: { id: 'chat-1', botId: 'bot-1' },
    },
    removeMember: {
      ...forMembers,
      description:
        'Take a person or a bot out of the chat, or leave it yourself. The last person can’t be taken out; a member who isn’t in it is left as they are.',
      consequence: 'Takes a member out of this chat',
      effect: 'destructive',
      input: z.object({ id, memberId: id }),
      output: DirectChat,
      errors: { ...notFound, LAST_PERSON: { status: 409, message: 'A direct chat keeps at least one person' } },
      tool: {
        needsApproval: true,
        did: 'Took someone out of a direct chat',
        doing: 'Taking someone out of a direct chat',
      },
      emits: ['changed', 'left'],
      example: { id: 'chat-1', memberId: 'bot-1' },
    },
    rename: {
      ...forMembers,
      description: 'Give the chat a name, or take it off with null.',
      consequence: null,
      effect: 'write',
      input: z.object({ id, name: chatName.nullable() }),
      output: DirectChat,
      errors: notFound,
      emits: ['changed'],
      example: { id: 'chat-1', name: 'Weekend plans' },
    },
    setMark: {
      ...forMembers,
      description: 'Give the chat an icon or short mark, or take it off with null.',
      consequence: null,
      effect: 'write',
      input: z.object({ id, mark: mark.nullable() }),
      output: DirectChat,
      errors: notFound,
      emits: ['changed'],
      example: { id: 'chat-1', mark: 'star' },
    },
    archive: {
      ...forMembers,
      description: 'Archive the chat, or bring it back.',
      consequence: null,
      effect: 'write',
      input: z.object({ id, archived: z.boolean() }),
      output: DirectChat,
      errors: notFound,
      emits: ['changed'],
      example: { id: 'chat-1', archived: true },
    },
    recordActivity: {
      ...forMembers,
      description: 'Record the time of the latest message, so that the list stays sorted by recent activity.',
      consequence: null,
      effect: 'write',
      input: z.object({ id, at: dateTime }),
      output: DirectChat,
      errors: notFound,
      emits: ['changed'],
      example: { id: 'chat-1', at: '2026-11-27T12:05:00.000Z' },
    },
    mine: {
      ...offeredFreely,
      description: 'List the caller’s direct chats, most recent activity first, a page at a time.',
      effect: 'read',
      input: z.object(paging({ limit: 20, max: 100 })),
      output: Page,
      errors: invalidCursor,
      capability: { reason: 'A person lists their own chats, read by the caller’s id.' },
      example: { limit: 20 },
    },
  },
  events: {
    opened: { description: 'A direct chat was made.', topic: 'direct-chats:{id}', payload: DirectChat },
    changed: {
      description:
        'A direct chat’s members, name, mark, archived state or last activity changed. The payload is the chat as it is now.',
      topic: 'direct-chats:{id}',
      payload: DirectChat,
    },
    joined: {
      description: 'A person or a bot joined a direct chat.',
      topic: 'members:{memberId}:directChats',
      payload: Membership,
    },
    left: {
      description: 'A person or a bot left a direct chat.',
      topic: 'members:{memberId}:directChats',
      payload: Membership,
    },
  },
})
