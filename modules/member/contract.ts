import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { filledText, id } from '../fields.ts'
import { offeredFreely } from '../offered.ts'
import { invalidCursor, paging } from '../paging.ts'
import { banCommands } from './ban-commands.ts'
import * as data from './data.ts'
import { inviteCommands } from './invite-commands.ts'
import { noServer, notAllowed, ownerStays, unclaimed } from './refusals.ts'

const { Ban, BanPage, Invite, JoinsPaused, Kind, Member, MemberPage, Membership, Removed, Revoked, Role } = data

const name = filledText(100)
/** What a person who joins may say about it. */
const joining = { acceptRules: z.boolean().optional(), name: name.optional() }
const whenJoining = {
  BANNED: { status: 403, message: 'This person is banned from the server' },
  ...unclaimed,
  NOT_ALLOWED: {
    status: 403,
    message: 'The server’s own join rules say no: a claimed account, a confirmed email, its rules, or joins paused',
  },
}

/** Twenty-eight days. */
const MAX_TIMEOUT_MINUTES = 40_320

const inServer = 'servers:{serverId}:members'
const invites = 'servers:{serverId}:invites'
const bans = 'servers:{serverId}:bans'
/** The server's and the member's own. */
const both = [inServer, 'members:{memberId}:servers'] as const

export const member = defineContract({
  name: 'member',
  description: 'Who is in a server, people and bots, with their roles, timeouts, invites and bans.',
  data: { Member, Membership, Removed, Invite, Ban, MemberPage, BanPage, Revoked, JoinsPaused },
  requestIds: { keepHours: 24 },
  commands: {
    add: {
      ...offeredFreely,
      description: 'Put a person or a bot straight into a server.',
      consequence: 'Lets somebody into this server',
      effect: 'write',
      input: z.object({ ...Membership.shape, kind: Kind, name: name.optional(), owner: z.boolean().optional() }),
      output: Member,
      errors: noServer,
      capability: 'member.manage',
      emits: ['joined'],
      example: { serverId: 's-1', memberId: 'bot-1', kind: 'bot', name: 'Scout' },
    },
    get: {
      ...offeredFreely,
      description: 'Read one member of a server.',
      effect: 'read',
      input: Membership,
      output: Member,
      errors: noServer,
      capability: 'member.read',
      example: { serverId: 's-1', memberId: 'a-1' },
    },
    join: {
      ...offeredFreely,
      description: 'Join a public server. Someone who is in it already is left as they are.',
      consequence: 'Joins this server as you',
      effect: 'write',
      input: z.object({ serverId: id, ...joining }),
      output: Member,
      errors: { ...noServer, ...whenJoining },
      capability: { reason: 'A person joins for themselves, and the backend checks the server’s policy.' },
      emits: ['joined'],
      example: { serverId: 's-1', acceptRules: true },
    },
    acceptInvite: {
      ...offeredFreely,
      description: 'Join the server an invite is for. Someone who is in it already is left as they are.',
      consequence: 'Joins this server as you',
      effect: 'write',
      input: z.object({ code: id, ...joining }),
      output: Member,
      errors: {
        NOT_FOUND: { status: 404, message: 'No invite with this code' },
        INVITE_ENDED: { status: 410, message: 'This invite has ended. Ask for a new link' },
        ...whenJoining,
      },
      capability: { reason: 'A person joins for themselves, and the invite is the right.' },
      emits: ['joined'],
      example: { code: 'K7P2QX' },
    },
    leave: {
      ...offeredFreely,
      description: 'Leave a server. Someone who isn’t in it is left as they are.',
      consequence: 'Leaves this server',
      effect: 'write',
      input: z.object({ serverId: id }),
      output: Membership,
      errors: { ...noServer, ...ownerStays, ...notAllowed },
      capability: 'member.read',
      emits: ['left'],
      example: { serverId: 's-1' },
    },
    remove: {
      description:
        'Take a person or a bot out of a server. They may join again; someone who isn’t in it is left as they are.',
      consequence: 'Removes this member from the server',
      effect: 'destructive',
      input: Membership,
      output: Membership,
      errors: { ...noServer, ...ownerStays, ...notAllowed },
      capability: 'member.kick',
      tool: { needsApproval: true, did: 'Took someone out of a server', doing: 'Taking someone out of a server' },
      cli: true,
      emits: ['removed'],
      example: { serverId: 's-1', memberId: 'a-2' },
    },
    list: {
      ...offeredFreely,
      description: 'List who is in a server, people and bots, longest members first, a page at a time.',
      effect: 'read',
      input: z.object({ serverId: id, ...paging({ limit: 20, max: 100 }) }),
      output: MemberPage,
      errors: { ...noServer, ...invalidCursor },
      capability: 'member.read',
      example: { serverId: 's-1', limit: 20 },
    },
    setRole: {
      ...offeredFreely,
      description: 'Give a member a role, or take it back.',
      consequence: 'Changes what this member may do',
      effect: 'write',
      input: z.object({ ...Membership.shape, role: Role, on: z.boolean() }),
      output: Member,
      errors: { ...noServer, ...ownerStays, ...notAllowed },
      capability: 'member.manageRoles',
      emits: ['roleChanged'],
      example: { serverId: 's-1', memberId: 'a-2', role: 'moderator', on: true },
    },
    timeout: {
      ...offeredFreely,
      description: 'Time a member out for some minutes; 0 lifts an active timeout.',
      consequence: 'Times this member out, or lifts that',
      effect: 'write',
      input: z.object({ ...Membership.shape, minutes: z.int().check(z.gte(0), z.lte(MAX_TIMEOUT_MINUTES)) }),
      output: Member,
      errors: { ...noServer, ...ownerStays, ...notAllowed },
      capability: 'member.timeout',
      emits: ['timedOut'],
      example: { serverId: 's-1', memberId: 'a-2', minutes: 10 },
    },
    ...inviteCommands,
    ...banCommands,
  },
  events: {
    joined: { description: 'A person or a bot joined a server.', topic: both, payload: Member },
    left: { description: 'A person or a bot left a server by themselves.', topic: both, payload: Membership },
    removed: {
      description: 'A person or a bot was taken out of a server by a removal or a ban.',
      topic: both,
      payload: Removed,
    },
    roleChanged: { description: 'A member’s roles changed.', topic: inServer, payload: Member },
    timedOut: { description: 'A member’s timeout was set or lifted.', topic: inServer, payload: Member },
    joinsPaused: { description: 'Joins were paused or resumed.', topic: invites, payload: JoinsPaused },
    banned: { description: 'A person was banned from a server.', topic: bans, payload: Ban },
    lifted: { description: 'A ban was lifted.', topic: bans, payload: Membership },
    inviteMade: { description: 'An invite was made.', topic: invites, payload: Invite },
    inviteRevoked: {
      description: 'One invite, or every invite of the server, was stopped.',
      topic: invites,
      payload: Revoked,
    },
  },
})
