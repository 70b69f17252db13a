import type { Account } from '../account/data.ts'
import type { Bot } from '../bot/data.ts'
import type { Channel } from '../channel/data.ts'
import type { Connector } from '../connector/data.ts'
import type { DirectChat } from '../direct-chat/data.ts'
import type { Member } from '../member/data.ts'
import type { Project } from '../project/data.ts'
import type { Server } from '../server/data.ts'
import type { Thread } from '../thread/data.ts'

// Rows as small as their contracts allow, for tests to change.

const at = '2026-11-27T12:05:00.000Z'
const times = { createdAt: at, updatedAt: at }

export const sampleAccount = (id: string, own: Partial<Account> = {}): Account => ({
  id,
  authId: `auth-${id}`,
  kind: 'person',
  email: `${id}@example.com`,
  name: id,
  status: 'online',
  autoIdle: false,
  dmPublic: false,
  isGuest: false,
  ...times,
  ...own,
})

export const sampleServer = (id: string, own: Partial<Server> = {}): Server => ({
  id,
  placeId: `server:${id}`,
  name: id,
  ownerId: 'owner',
  archived: false,
  ...times,
  ...own,
})

export const sampleChannel = (id: string, own: Partial<Channel> = {}): Channel => ({
  id,
  serverId: 's1',
  name: id,
  kind: 'text',
  archived: false,
  ...own,
})

export const sampleMember = (memberId: string, own: Partial<Member> = {}): Member => ({
  serverId: 's1',
  memberId,
  kind: 'person',
  owner: false,
  joinedAt: at,
  ...own,
})

/** Ids that begin with "bot" are bots. */
export const sampleChat = (id: string, memberIds: readonly string[], own: Partial<DirectChat> = {}): DirectChat => ({
  id,
  placeId: `dm:${id}`,
  members: memberIds.map(memberId => ({ id: memberId, kind: memberId.startsWith('bot') ? 'bot' : 'person' })),
  archived: false,
  ...times,
  ...own,
})

export const sampleBot = (id: string, own: Partial<Bot> = {}): Bot => ({
  id,
  name: 'Scout',
  job: 'Looks around',
  placeId: 'dm:d1',
  alsoIn: [],
  makerId: 'me',
  ...times,
  ...own,
})

export const sampleProject = (id: string, own: Partial<Project> = {}): Project => ({
  id,
  name: id,
  slug: id,
  state: 'active',
  source: 'module',
  members: [],
  version: 1,
  createdBy: 'me',
  ...times,
  ...own,
})

export const sampleThread = (id: string, own: Partial<Thread> = {}): Thread => ({
  id,
  projectId: 'p1',
  title: id,
  state: 'working',
  requestedBy: 'me',
  ...times,
  ...own,
})

export const sampleConnector = (id: string, own: Partial<Connector> = {}): Connector => ({
  id,
  placeId: 'server:s',
  name: 'docs',
  url: 'https://docs.example.com/mcp',
  auth: { kind: 'none' },
  approval: [],
  status: 'connected',
  tools: [],
  createdBy: 'me',
  createdAt: at,
  updatedAt: at,
  ...own,
})
