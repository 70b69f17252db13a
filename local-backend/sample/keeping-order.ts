import { member } from '#modules/member/contract.ts'
import type { AuditEntry } from '#modules/server/data.ts'
import { reports } from '../places/reports.ts'
import { recordDeed } from '../places/audit.ts'
import { bans } from '../places/invites.ts'
import type { Sample } from './parts.ts'
import { people, type Name } from './people.ts'

type Deed = Pick<AuditEntry, 'kind' | 'detail' | 'targetName'> & { readonly by: Name; readonly about?: Name }

/** What the log of the last month goes through, again and again. */
const DEEDS: readonly Deed[] = [
  { by: 'jonas', kind: 'publish', targetName: 'Tide map', detail: { step: 'published' } },
  { by: 'mara', kind: 'permission', targetName: 'moderators', detail: { on: true, permission: 'can_stop_bots' } },
  { by: 'lucia', kind: 'moderation', targetName: 'free_phones', detail: { action: 'timeout', minutes: 60 } },
  { by: 'jonas', kind: 'secret', targetName: 'added MAP_KEY' },
  { by: 'mara', kind: 'role', about: 'tom', detail: { on: true, role: 'moderator' } },
  { by: 'lucia', kind: 'invite', detail: { revoked: 'all', count: 3 } },
  { by: 'mara', kind: 'permission', targetName: 'moderators', detail: { on: false, permission: 'can_stop_bots' } },
  { by: 'lucia', kind: 'joins', detail: { paused: true, hours: 6 } },
  { by: 'jonas', kind: 'joins', detail: { paused: false } },
  { by: 'mara', kind: 'role', about: 'tom', detail: { on: false, role: 'moderator' } },
  { by: 'jonas', kind: 'limit', targetName: 'Scout' },
  { by: 'lucia', kind: 'report', targetName: 'free_phones', detail: { action: 'dismissed' } },
]
const ROUNDS = 10
const HOURS_APART = 5.5

/** What the moderators of the server have done, and what waits for them. */
export function fillKeepingOrder({ call, change, serverId, idOf, hoursAgo }: Sample) {
  const deeds = Array.from({ length: ROUNDS }, () => DEEDS).flat()
  for (const [index, { by, about, ...deed }] of deeds.entries()) {
    const target = about && { targetId: idOf(about), targetName: people[about].displayName }
    change(
      context => recordDeed(context, { ...deed, ...target, serverId, by: idOf(by) }),
      hoursAgo((deeds.length - index) * HOURS_APART),
    )
  }

  call(idOf('lucia'), member, 'makeInvite', { serverId, hours: 720, maxUses: 25 }, hoursAgo(50))
  call(idOf('priya'), member, 'makeInvite', { serverId, hours: 168 }, hoursAgo(20))

  change(context => {
    const { store, newId, now } = context
    const spammer = { serverId, memberId: newId(), name: 'free_phones' }
    const ban = { ...spammer, by: idOf('lucia'), reason: 'Adverts in three channels', createdAt: now }
    bans(store, serverId).put(spammer.memberId, ban)

    const other = newId()
    const asked = { serverId, to: 'server', state: 'open', createdAt: now } as const
    const text = 'Metal detectors, half price, only today! Write to me.'
    const snapshot = { text, authorId: other, authorName: 'bargain_bay', at: now, files: ['offer.png'] }
    for (const report of [
      { by: idOf('priya'), targetUser: other, reason: 'spam', note: 'The third one this morning.', snapshot },
      { by: idOf('lucia'), targetUser: idOf('tom'), reason: 'other', note: 'He ate the last biscuit. Again.' },
    ] as const) {
      const id = newId()
      reports(store).put(id, { ...asked, ...report, id })
    }
  }, hoursAgo(3))
}
