import { capability } from '#modules/capability/contract.ts'
import { inbox } from '#modules/inbox/contract.ts'
import { accounts } from '../people/accounts.ts'
import type { Change } from '../server/change.ts'
import type { Store } from '../server/store.ts'
import { tellNews } from './marks.ts'
import { members } from './members.ts'
import { channels, isLetIn, isOpen, servers, threads } from './places.ts'
import { changeProject, joinProject, leaveProject, projects } from './projects.ts'
import { hasSeat, paysFor } from './rights.ts'
import { maySpeak } from './scopes.ts'
import { endSession, inVoice, placeOfRoom, sfuSessions } from './voice.ts'
import { letCardGo, walletOf } from './wallets.ts'

/**
 * Does what may change who sees or may do what in a server: roles, a channel's viewers, time-outs, the end of a channel
 * or of the whole server. Whoever loses a channel leaves its project and its calls, and forgets what was said there;
 * whoever gains one works in its project. Who no longer pays for the server takes their card along.
 */
export function changingRights<Result>(change: Change, serverId: string, work: () => Result): Result {
  const { store } = change
  const before = rightsIn(store, serverId)
  const wereOpen = countOpen(store, serverId)
  const result = work()
  const after = rightsIn(store, serverId)
  const isOtherCount = countOpen(store, serverId) !== wereOpen

  for (const userId of new Set([...before.keys(), ...after.keys()])) {
    const was = before.get(userId) ?? NONE
    const is = after.get(userId) ?? NONE
    const lost = was.channels.filter(id => !is.channels.includes(id))
    const gained = is.channels.filter(id => !was.channels.includes(id))
    for (const id of lost) forgetChannel(change, serverId, id, userId)
    // What is unread or waits in a channel counts only while it is there for them, so their windows count again.
    const countsAnew = after.has(userId) && (isOtherCount || gained.length > 0)
    if (countsAnew) change.publish(inbox, 'removed', { userId, projectId: serverId })
    const { kind = 'person' } = accounts(store).get(userId) ?? {}
    for (const id of gained) {
      joinProject(change, id, { id: userId, kind })
      const channel = channels(store, serverId).get(id)
      // What was said there since they joined the server is new to them.
      const isNews = kind === 'person' && before.has(userId)
      if (channel && isNews) tellNews(change, userId, { id: `channel:${id}`, channel })
    }
  }
  // Projects tell who may work in them.
  if ([...after].some(([id, { seat }]) => before.has(id) && before.get(id)?.seat !== seat)) {
    for (const { id } of channels(store, serverId).values()) {
      const project = projects(store).get(id)
      if (project) changeProject(change, project, {})
    }
  }
  endVoices(change, `server:${serverId}`)
  const { id: walletId, cardOf } = walletOf(store, `server:${serverId}`)
  if (cardOf && !paysFor(store, serverId, cardOf)) letCardGo(change, walletId)
  return result
}

type Rights = { readonly channels: readonly string[]; readonly seat: boolean }

const NONE: Rights = { channels: [], seat: false }

/** Who is in a server, with what they see. */
function rightsIn(store: Store, serverId: string): Map<string, Rights> {
  const all = [...channels(store, serverId).values()]
  return new Map(
    Array.from(members(store, serverId).values(), ({ memberId }) => {
      const seen = all.filter(channel => isLetIn(store, memberId, channel)).map(({ id }) => id)
      return [memberId, { channels: seen, seat: hasSeat(store, serverId, memberId) }]
    }),
  )
}

/** How many channels there are that nobody has put away, alone or with the whole server. */
const countOpen = (store: Store, serverId: string) =>
  isOpen(servers(store).get(serverId))
    ? [...channels(store, serverId).values()].filter(({ archived }) => !archived).length
    : 0

/** Their pages forget what they know of it, and hear that it's closed to them. */
function forgetChannel(change: Change, serverId: string, id: string, userId: string) {
  const scopeId = `server:${serverId}`
  const right = { scopeId, object: `channel:${id}`, relation: 'can_view_channel', subject: `user:${userId}` }
  change.publish(capability, 'revoked', { ...right, removed: 0, revokedBy: scopeId, revokedAt: change.now })
  change.publish(inbox, 'removed', { userId, projectId: id })
  const inside = [...threads(change.store, serverId).values()].filter(({ parentId }) => parentId === id)
  for (const place of [id, ...inside.map(thread => thread.id)]) {
    for (const what of ['messages', 'pins']) change.revoke(userId, `places:channel:${place}:${what}`)
  }
  leaveProject(change, id, userId)
}

/** Ends the voices of people who may no longer speak in a room of a server, or in a direct chat. */
export function endVoices(change: Change, scopeId: string) {
  // Whoever is connected hears the others, also without standing in the list.
  const connected = [...sfuSessions(change.store).values()].filter(session => session.scopeId === scopeId)
  for (const { userId, roomId, sessionId } of [...inVoice(change, scopeId), ...connected]) {
    if (!maySpeak(change.store, userId, placeOfRoom(scopeId, roomId))) endSession(change, scopeId, sessionId)
  }
}
