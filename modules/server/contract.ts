import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { filledText, id, textUpTo, trimmedText } from '../fields.ts'
import { offeredFreely } from '../offered.ts'
import { invalidCursor, paging } from '../paging.ts'
import { auditCommands } from './audit-commands.ts'
import * as data from './data.ts'
import { emojiCommands } from './emoji-commands.ts'
import { notFound, notFoundOrBadState } from './refusals.ts'

const { AuditEntry, AuditExport, AuditPage, Closed, Emoji, EmojiRemoved, Mark, Page, Server, Transfer } = data

const ById = z.object({ id })
const reason = trimmedText(1000)
const Reasoned = z.object({ id, reason })
const ownPages = paging({ limit: 20, max: 100 })

const managed = { ...offeredFreely, effect: 'write', output: Server, capability: 'server.manage' } as const
const owned = { ...managed, capability: 'server.owner' } as const
const operated = { ...managed, capability: 'server.operator' } as const

export const server = defineContract({
  name: 'server',
  description: 'A place where people and bots gather, with its settings, custom emoji and audit log.',
  data: { Mark, Closed, Transfer, Server, Emoji, EmojiRemoved, AuditEntry, Page, AuditPage, AuditExport },
  requestIds: { keepHours: 24 },
  commands: {
    create: {
      ...managed,
      description: 'Make a server that the caller owns. The same `clientKey` sent again is the same server.',
      consequence: null,
      input: z.object({
        name: data.serverName,
        mark: Mark.optional(),
        kind: data.ServerKind.optional(),
        clientKey: filledText(100),
      }),
      errors: { ALREADY_CREATED: { status: 409, message: 'This owner already holds a server' } },
      capability: { reason: 'Anyone with an account makes their own server.' },
      emits: ['created'],
      example: { name: 'Garden club', clientKey: 'k-1' },
    },
    get: {
      ...offeredFreely,
      description: 'Show one open server that the caller is in.',
      effect: 'read',
      input: ById,
      output: Server,
      errors: notFound,
      capability: 'server.read',
      example: { id: 's-1' },
    },
    rename: {
      ...managed,
      description: 'Change a server’s name.',
      consequence: null,
      input: z.object({ id, name: data.serverName }),
      errors: notFound,
      emits: ['changed', 'auditAppended'],
      example: { id: 's-1', name: 'Garden club' },
    },
    setMark: {
      ...managed,
      description: 'Set a server’s icon and colour, or take them off with null.',
      consequence: null,
      input: z.object({ id, mark: Mark.nullable() }),
      errors: notFound,
      emits: ['changed'],
      example: { id: 's-1', mark: { icon: 'leaf', color: 'green' } },
    },
    setImage: {
      ...managed,
      description: 'Set a server’s icon or banner image, or take it off with null.',
      consequence: null,
      input: z.object({ id, which: z.enum(['icon', 'banner']), key: data.imageKey.nullable() }),
      errors: notFound,
      emits: ['changed'],
      example: { id: 's-1', which: 'icon', key: 'uploads/garden.png' },
    },
    archive: {
      ...managed,
      description: 'Archive a server, or bring it back.',
      consequence: null,
      input: z.object({ id, archived: z.boolean() }),
      errors: notFound,
      emits: ['changed', 'auditAppended'],
      example: { id: 's-1', archived: true },
    },
    setVisibility: {
      ...owned,
      description: 'Make a server public or private. A business server stays private.',
      consequence: 'Changes who can find this server and join it',
      input: z.object({ id, visibility: data.Visibility }),
      errors: notFoundOrBadState,
      emits: ['changed', 'auditAppended'],
      example: { id: 's-1', visibility: 'public' },
    },
    setDescription: {
      ...managed,
      description: 'Set the short description for the public page and the directory. An empty one takes it off.',
      consequence: null,
      input: z.object({ id, description: data.description }),
      errors: notFound,
      emits: ['changed'],
      example: { id: 's-1', description: 'We grow things.' },
    },
    setRules: {
      ...managed,
      description: 'Set a server’s rules. An empty text takes them off.',
      consequence: null,
      input: z.object({ id, rules: data.rules }),
      errors: notFound,
      emits: ['changed'],
      example: { id: 's-1', rules: 'Be kind.' },
    },
    askListing: {
      ...owned,
      description: 'Ask for a public server with a description and rules to be listed in the directory.',
      consequence: 'Asks for everybody to see this server in the directory',
      input: ById,
      errors: notFoundOrBadState,
      emits: ['changed'],
      example: { id: 's-1' },
    },
    setListing: {
      ...operated,
      description: 'List a server in the directory, or take it off the list.',
      consequence: 'Shows this server to everybody in the directory, or takes it off',
      input: z.object({ id, listed: z.boolean(), reason }),
      errors: notFoundOrBadState,
      emits: ['changed', 'auditAppended'],
      example: { id: 's-1', listed: true, reason: 'Fits the directory' },
    },
    setEmailDomain: {
      ...managed,
      description: 'Add a company e-mail domain to a business server, or take it away.',
      consequence: 'Changes who can join by their e-mail address',
      input: z.object({ id, domain: trimmedText(253), on: z.boolean() }),
      errors: {
        ...notFoundOrBadState,
        INVALID_DOMAIN: { status: 400, message: 'That is not a valid email domain' },
      },
      emits: ['changed', 'auditAppended'],
      example: { id: 's-1', domain: 'example.com', on: true },
    },
    offerOwnership: {
      ...managed,
      description: 'Offer a server’s ownership to another person for 7 days.',
      consequence: 'Offers this server to somebody else',
      input: z.object({ id, to: id, reason: reason.optional() }),
      errors: notFoundOrBadState,
      capability: 'server.transfer',
      emits: ['changed', 'auditAppended'],
      example: { id: 's-1', to: 'a-2' },
    },
    withdrawOwnership: {
      ...owned,
      description: 'Take a pending offer of ownership back.',
      consequence: null,
      input: ById,
      errors: notFound,
      emits: ['changed'],
      example: { id: 's-1' },
    },
    answerOwnership: {
      ...managed,
      description: 'Accept or decline an offer of ownership made to the caller.',
      consequence: 'Answers the offer of this server as you',
      input: z.object({ id, accept: z.boolean() }),
      errors: {
        ...notFound,
        TRANSFER_EXPIRED: { status: 410, message: 'No active ownership offer for the caller' },
      },
      capability: 'server.read',
      emits: ['changed', 'auditAppended'],
      example: { id: 's-1', accept: true },
    },
    close: {
      ...operated,
      description: 'Close a server for everybody, with a reason.',
      consequence: 'Closes this server for everybody',
      input: Reasoned,
      errors: notFoundOrBadState,
      emits: ['changed', 'auditAppended'],
      example: { id: 's-1', reason: 'Spam' },
    },
    reopen: {
      ...operated,
      description: 'Open a closed server again, with a reason.',
      consequence: 'Opens this server for everybody again',
      input: Reasoned,
      errors: notFoundOrBadState,
      emits: ['changed', 'auditAppended'],
      example: { id: 's-1', reason: 'Cleaned up' },
    },
    ...emojiCommands,
    ...auditCommands,
    mine: {
      ...offeredFreely,
      description: 'List the open servers that the caller is in, oldest first, a page at a time.',
      effect: 'read',
      input: z.object(ownPages),
      output: Page,
      errors: invalidCursor,
      capability: { reason: 'A person lists their own servers, read by the caller’s id.' },
      example: { limit: 20 },
    },
    directory: {
      ...offeredFreely,
      description: 'List the public servers in the directory, oldest first, a page at a time.',
      effect: 'read',
      input: z.object({ ...ownPages, search: textUpTo(100).optional() }),
      output: Page,
      errors: invalidCursor,
      capability: { reason: 'Any signed-in person may browse the directory.' },
      example: { limit: 20 },
    },
  },
  events: {
    created: { description: 'A server was made.', topic: 'servers:{id}', payload: Server },
    changed: {
      description: 'A server’s settings, owner or closed state changed. The payload is the server as it is now.',
      topic: 'servers:{id}',
      payload: Server,
    },
    emojiChanged: { description: 'An emoji was added or renamed.', topic: 'servers:{serverId}', payload: Emoji },
    emojiRemoved: { description: 'An emoji was taken away.', topic: 'servers:{serverId}', payload: EmojiRemoved },
    auditAppended: {
      description: 'An entry was added to the audit log.',
      topic: 'servers:{serverId}:audit',
      payload: AuditEntry,
    },
  },
})
