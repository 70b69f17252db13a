import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { dateTime } from '../fields.ts'
import { offeredFreely } from '../offered.ts'
import {
  Anchor,
  Cursor,
  displayName,
  OnlineStatus,
  presenceId,
  session,
  Snapshot,
  Status,
  target,
  Typing,
} from './data.ts'

/** Any text that names where the presence holds: a place such as `channel:<id>`, or a surface such as a board. */
const scopeId = presenceId
const ByScope = z.object({ scopeId })
const ByAnchor = z.object({ scopeId, id: presenceId })
const ByConnection = z.object({ scopeId, connectionId: presenceId })

const change = {
  ...offeredFreely,
  effect: 'write',
  consequence: null,
  errors: {},
  capability: 'presence.write',
} as const
const topic = 'presence:{scopeId}'

export const presence = defineContract({
  name: 'presence',
  description: 'Ephemeral online, idle, typing, cursor and bot-anchor presence for a scope.',
  data: { OnlineStatus, Typing, Cursor, Anchor, Snapshot },
  requestIds: { keepHours: 1 },
  commands: {
    heartbeat: {
      ...change,
      description: 'Renew the caller’s online lease in a scope, optionally marking the session idle.',
      input: z.object({ scopeId, session, idle: z.boolean().default(false) }),
      output: z.object({ ...Status.shape, expiresAt: dateTime.describe('When this lease lapses') }),
      emits: ['statusChanged'],
      example: { scopeId: 'channel:c-1', session: 'tab-1' },
    },
    goOffline: {
      ...change,
      description: 'End one session lease for the caller in a scope immediately.',
      input: z.object({ scopeId, session }),
      output: Status,
      emits: ['statusChanged'],
      example: { scopeId: 'channel:c-1', session: 'tab-1' },
    },
    type: {
      ...change,
      description: 'Mark the caller as typing in a scope for a short TTL.',
      input: z.object({ scopeId, name: displayName }),
      output: Typing,
      emits: ['typingChanged'],
      example: { scopeId: 'channel:c-1', name: 'Ann' },
    },
    stopTyping: {
      ...change,
      description: 'Clear the caller’s typing indicator in a scope.',
      input: ByScope,
      output: z.object({ scopeId, userId: presenceId, typing: z.literal(false) }),
      emits: ['typingChanged'],
      example: { scopeId: 'channel:c-1' },
    },
    moveCursor: {
      ...change,
      description: 'Update a live cursor position on a surface scope.',
      input: Cursor.pick({ scopeId: true, connectionId: true, name: true, x: true, y: true }).extend({
        bot: z.boolean().default(false),
      }),
      output: Cursor,
      emits: ['cursorMoved'],
      example: { scopeId: 'board:b-1', connectionId: 'connection-1', name: 'Ann', x: 0.4, y: 0.6 },
    },
    leaveCursor: {
      ...change,
      description: 'Remove a cursor when a connection leaves a surface scope.',
      input: ByConnection,
      output: ByConnection.extend({ cleared: z.boolean().describe('A cursor was there') }),
      emits: ['cursorLeft'],
      example: { scopeId: 'board:b-1', connectionId: 'connection-1' },
    },
    setAnchor: {
      ...change,
      description: 'Place or renew a bot target anchor on a surface scope.',
      input: z.object({
        scopeId,
        botKey: presenceId,
        name: displayName,
        target,
        ttlMs: z.int().positive().optional(),
      }),
      output: Anchor,
      emits: ['anchorChanged'],
      example: { scopeId: 'board:b-1', botKey: 'scout', name: 'Scout', target: 'card:card-1', ttlMs: 30_000 },
    },
    clearAnchor: {
      ...change,
      description: 'Clear a bot target anchor from a surface scope.',
      input: z.object({ scopeId, botKey: presenceId }),
      output: ByAnchor.extend({ cleared: z.boolean().describe('An anchor was there') }),
      emits: ['anchorCleared'],
      example: { scopeId: 'board:b-1', botKey: 'scout' },
    },
    snapshot: {
      ...offeredFreely,
      description:
        'Read all live presence state (online users, typing indicators, cursors and bot anchors) for a scope.',
      effect: 'read',
      input: ByScope,
      output: Snapshot,
      errors: {},
      capability: 'presence.read',
      example: { scopeId: 'channel:c-1' },
    },
  },
  events: {
    statusChanged: { description: 'A person went online, idle or offline in the scope.', topic, payload: Status },
    typingChanged: {
      description: 'A person started or stopped typing in the scope.',
      topic,
      payload: z.object({
        scopeId,
        userId: presenceId,
        typing: z.boolean(),
        name: displayName.optional(),
        expiresAt: dateTime.optional(),
      }),
    },
    cursorMoved: { description: 'A live cursor moved on the surface.', topic, payload: Cursor },
    cursorLeft: { description: 'A live cursor left the surface.', topic, payload: ByConnection },
    anchorChanged: { description: 'A bot anchor was placed or renewed.', topic, payload: Anchor },
    anchorCleared: { description: 'A bot anchor was cleared.', topic, payload: ByAnchor },
  },
})
