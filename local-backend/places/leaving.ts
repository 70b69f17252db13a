import { member as contract } from '#modules/member/contract.ts'
import { accounts } from '../people/accounts.ts'
import type { Change } from '../server/change.ts'
import { members } from './members.ts'
import { channels, threads } from './places.ts'

/** Takes somebody out of a server with the bots they made there. `by` says who did it, if not they themselves. */
export function leaveServer({ store, publish, revoke }: Change, serverId: string, memberId: string, by?: string) {
  const table = members(store, serverId)
  const theirs = [...table.values()].filter(member => accounts(store).get(member.memberId)?.madeBy === memberId)
  const places = [...channels(store, serverId).values(), ...threads(store, serverId).values()]
  const topics = [
    `servers:${serverId}`,
    `presence:server:${serverId}`,
    ...['audit', 'bans', 'invites'].map(log => `servers:${serverId}:${log}`),
    ...places.flatMap(({ id }) => ['messages', 'pins'].map(what => `places:channel:${id}:${what}`)),
  ]
  for (const id of [memberId, ...theirs.map(bot => bot.memberId)]) {
    if (!table.get(id)) continue
    table.remove(id)
    if (by) publish(contract, 'removed', { serverId, memberId: id, by })
    else publish(contract, 'left', { serverId, memberId: id })
    for (const topic of topics) revoke(id, topic)
  }
}
