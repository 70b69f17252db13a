import { operators } from '../people/accounts.ts'
import { mayReadTopic } from '../records/topic-readers.ts'
import type { Store } from '../server/store.ts'
import { botTemplates } from './bots.ts'
import { members } from './members.ts'
import { bots, seenPlace, serversOf } from './places.ts'
import { handlesReports } from './reports.ts'
import { mayIn } from './rights.ts'
import { seesScope } from './scopes.ts'
import { workThreads } from './work-threads.ts'

/** Whether a person may follow `/streams/<kind>/<id>`. */
export function mayFollow(store: Store, userId: string, kind: string, id: string): boolean {
  if (kind === 'user') return id === userId
  if (kind === 'server') return members(store, id).get(userId) !== undefined
  // People keep a model key of their own at their own id, which streams as a project does.
  if (kind === 'project') return id === userId || seesScope(store, userId, id)
  if (kind === 'session')
    return workThreads.rows(store).get(id) !== undefined && mayReadTopic(store, userId, `threads:${id}`)
  return kind === 'entity' && mayFollowTopic(store, userId, id)
}

/** What the logs of a server ask for. */
const RIGHTS: Readonly<Record<string, string>> = {
  audit: 'can_view_audit_log',
  bans: 'can_ban',
  invites: 'can_manage_invites',
}

function mayFollowTopic(store: Store, userId: string, topic: string): boolean {
  if (topic.startsWith('presence:')) return seesScope(store, userId, topic.slice('presence:'.length))
  const place = /^places:((?:channel|dm):[^:]+):(?:messages|pins)$/.exec(topic)?.[1]
  if (place) return seenPlace(store, userId, place) !== undefined
  const bot = /^bots:(.+):(?:templates|invites)$/.exec(topic)?.[1]
  if (bot) return (bots(store).get(bot)?.makerId ?? botTemplates(store).get(bot)?.by) === userId
  const chat = /^(?:direct-chats|voice:dm):(.+)$/.exec(topic)?.[1]
  if (chat) return seenPlace(store, userId, `dm:${chat}`) !== undefined
  const [, server = '', log = ''] = /^servers:(.+):(\w+)$/.exec(topic) ?? []
  if (server) return mayIn(store, server, userId, RIGHTS[log] ?? '')
  const member = /^billing:server:(.+)$/.exec(topic)?.[1]
  if (member) return members(store, member).get(userId) !== undefined
  // Each reads only the reports that are theirs to handle.
  if (topic === 'moderation:reports' && serversOf(store, userId).some(({ id }) => handlesReports(store, userId, id)))
    return true
  if (/^(?:moderation|ops):/.test(topic)) return operators(store).get(userId) === true
  return mayReadTopic(store, userId, topic)
}
