import { member as contract } from '#modules/member/contract.ts'
import { server as serverContract } from '#modules/server/contract.ts'
import { accounts } from '../people/accounts.ts'
import type { Change } from '../server/change.ts'
import { changingRights } from './changing-rights.ts'
import { forgetMarks } from './marks.ts'
import { members, timeouts } from './members.ts'
import { servers } from './places.ts'
import { grantKey, grants } from './rights.ts'

/**
 * Takes somebody out of a server with the bots they made there, and ends all that they had in it, so that they come
 * back as anybody else would. A ban and a timeout go on. `by` says who did it, if not they themselves.
 */
export function leaveServer(change: Change, serverId: string, memberId: string, by?: string) {
  const { store, now, publish, revoke } = change
  const table = members(store, serverId)
  const theirs = [...table.values()].filter(member => accounts(store).get(member.memberId)?.madeBy === memberId)
  const topics = [
    `servers:${serverId}`,
    `presence:server:${serverId}`,
    ...['audit', 'bans', 'invites'].map(log => `servers:${serverId}:${log}`),
  ]
  for (const id of [memberId, ...theirs.map(bot => bot.memberId)]) {
    const known = table.get(id)
    if (!known) continue
    changingRights(change, serverId, () => {
      table.remove(id)
      dropRights(change, serverId, id)
    })
    // One that was lifted since they last came back is over.
    if (known.timeoutUntil && known.timeoutUntil > now) timeouts(store, serverId).put(id, known.timeoutUntil)
    else timeouts(store, serverId).remove(id)
    forgetMarks(change, serverId, id)
    if (by) publish(contract, 'removed', { serverId, memberId: id, by })
    else publish(contract, 'left', { serverId, memberId: id })
    for (const topic of topics) revoke(id, topic)
  }
}

/** What was granted to somebody, private channels included, and the offer to own the server. */
function dropRights({ store, now, publish }: Change, serverId: string, id: string) {
  const table = grants(store, `server:${serverId}`)
  const theirs = [...table.values()].filter(({ subject }) => subject === `user:${id}`)
  for (const grant of theirs) table.remove(grantKey(grant))
  const server = servers(store).get(serverId)
  if (server?.transfer?.to !== id) return
  const changed = { ...server, transfer: undefined, updatedAt: now }
  servers(store).put(serverId, changed)
  publish(serverContract, 'changed', changed)
}
