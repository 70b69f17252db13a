import type { billing } from '#modules/billing/contract.ts'
import type { capability } from '#modules/capability/contract.ts'
import type { channel } from '#modules/channel/contract.ts'
import type { environment } from '#modules/environment/contract.ts'
import type { member } from '#modules/member/contract.ts'
import type { moderation } from '#modules/moderation/contract.ts'
import type { ops } from '#modules/ops/contract.ts'
import type { server } from '#modules/server/contract.ts'
import { accounts, nameOf, shownName } from '../people/accounts.ts'
import { noteDeed } from '../places/audit.ts'
import { liveInvites } from '../places/invites.ts'
import { channels, homes, servers } from '../places/places.ts'
import { reports } from '../places/reports.ts'
import { idOf } from '../places/rights.ts'
import { dollarsOf, walletOf } from '../places/wallets.ts'
import type { Change } from '../server/change.ts'
import { shortLine } from '../server/fields.ts'
import type { Caller, Deed, Deeds } from '../server/handlers.ts'
import type { Store } from '../server/store.ts'

const serverDeeds: Deeds<typeof server> = {
  create: null,
  rename({ id, name }, { store }) {
    const from = servers(store).get(id)?.name ?? ''
    return from === name ? undefined : ofServer(store, id, 'visibility', { action: 'renamed', from, to: name })
  },
  archive: ({ id, archived }, { store }) =>
    ofServer(store, id, 'visibility', { action: archived ? 'archived' : 'unarchived' }),
  setVisibility: ({ id, visibility }, { store }) => ofServer(store, id, 'visibility', { visibility }),
  setListing: ({ id, listed, reason }, { store }) =>
    ofServer(store, id, 'visibility', { visibility: listed ? 'listed' : 'unlisted', reason }),
  setEmailDomain: ({ id, domain, on }) => ({
    serverId: id,
    kind: 'email_domain',
    targetName: shortLine(domain.toLowerCase(), 200),
    detail: { on },
  }),
  offerOwnership: ({ id, to, reason }, { store }) =>
    about(store, id, to, 'ownership', { step: 'offered', ...(reason && { reason }) }),
  withdrawOwnership({ id }, { store }) {
    const to = servers(store).get(id)?.transfer?.to
    return to === undefined ? undefined : about(store, id, to, 'ownership', { step: 'withdrawn' })
  },
  answerOwnership({ id, accept }, { store, userId }) {
    if (!accept) return about(store, id, userId, 'ownership', { step: 'declined' })
    // The person who offered the server hands it over once it is taken.
    return { ...about(store, id, userId, 'ownership', { step: 'accepted' }), by: servers(store).get(id)?.ownerId }
  },
  close: ({ id, reason }, { store }) => ofServer(store, id, 'moderation', { action: 'server_closed', reason }),
  reopen: ({ id, reason }, { store }) => ofServer(store, id, 'moderation', { action: 'server_reopened', reason }),
  // An export answers with its entry.
  exportAuditLog: null,
  appendAudit: null,
  askListing: null,
  setMark: null,
  setImage: null,
  setDescription: null,
  setRules: null,
  createEmoji: null,
  renameEmoji: null,
  removeEmoji: null,
}

const memberDeeds: Deeds<typeof member> = {
  remove: ({ serverId, memberId }, { store }) => about(store, serverId, memberId, 'moderation', { action: 'kicked' }),
  setRole: ({ serverId, memberId, role, on }, { store }) => about(store, serverId, memberId, 'role', { role, on }),
  timeout: ({ serverId, memberId, minutes }, { store }) =>
    about(
      store,
      serverId,
      memberId,
      'moderation',
      minutes > 0 ? { action: 'timeout', minutes } : { action: 'untimeout' },
    ),
  ban: ({ serverId, memberId, reason }, { store }) =>
    about(store, serverId, memberId, 'moderation', { action: 'banned', ...(reason && { reason }) }),
  lift: ({ serverId, memberId }, { store }) => about(store, serverId, memberId, 'moderation', { action: 'unbanned' }),
  pauseJoins: ({ serverId, hours }) => ({
    serverId,
    kind: 'joins',
    detail: { paused: hours !== 0, ...(hours && { hours }) },
  }),
  revokeInvite: ({ serverId, code }, { store, now }) => ({
    serverId,
    kind: 'invite',
    detail: { revoked: code ?? 'all', ...(!code && { count: liveInvites(store, serverId, now).length }) },
  }),
  makeInvite: null,
  add: null,
  join: null,
  acceptInvite: null,
  leave: null,
}

const capabilityDeeds: Deeds<typeof capability> = {
  grant: (tuple, { store }) => ofRight(store, tuple, true),
  revoke: (tuple, { store }) => ofRight(store, tuple, false),
  revokeBatch: ({ scopeId, subject }, { store }) => ofRight(store, { scopeId, subject }, false),
  applyPreset({ scopeId, preset }, { store }) {
    const serverId = serverOf(store, scopeId)
    const detail = { on: true, permission: `usual of a ${preset} server` }
    return serverId === undefined ? undefined : { serverId, kind: 'permission', targetName: 'all members', detail }
  },
}

const billingDeeds: Deeds<typeof billing> = {
  setAutoTopUp: ({ payer = '', enabled, monthlyLimitMicros }, { store }) =>
    ofWallet(
      store,
      payer,
      enabled ? `auto top-up on, up to ${dollarsOf(monthlyLimitMicros)} a month` : 'auto top-up off',
    ),
  moveCredits: ({ to, amountMicros }, { store }) =>
    ofWallet(store, to, `moved ${dollarsOf(amountMicros)} of credits to the wallet`),
  setSeats({ payer, quantity }, { store }) {
    const before = walletOf(store, payer).seats
    return before === quantity ? undefined : ofWallet(store, payer, `${quantity} seats instead of ${before}`)
  },
  // Their pages change something once somebody pays there.
  checkout: null,
  portal: null,
  buyCredits: null,
  seatCheckout: null,
  reportUse: null,
  takeEvent: null,
  starterHold: null,
  trackTurn: null,
  recordProjectSpend: null,
  recordHouseUse: null,
  recordChargeCheck: null,
}

const channelDeeds: Partial<Deeds<typeof channel>> = {
  configure({ id, private: isPrivate }, { store }) {
    const serverId = homes(store).get(id) ?? ''
    const known = channels(store, serverId).get(id)
    if (!known || isPrivate === undefined || !!known.private === !!isPrivate) return undefined
    const target = { targetId: id, targetName: known.name }
    return { serverId, kind: 'channel_access', ...target, detail: { private: !!isPrivate } }
  },
}

const moderationDeeds: Partial<Deeds<typeof moderation>> = {
  resolveReport({ serverId, reportId, action }, { store }) {
    const report = reports(store).get(reportId)
    return report && about(store, serverId, report.targetUser, 'report', { action }, report.snapshot?.authorName)
  },
}

const environmentDeeds: Partial<Deeds<typeof environment>> = {
  addSecret: ({ placeId, name }, { store }) => ofPlace(store, placeId, 'secret', `added ${name}`),
}

const opsDeeds: Partial<Deeds<typeof ops>> = {
  setServerOverride: ({ serverId }, { store }) => ofServer(store, serverId, 'limit', { action: 'server_override' }),
  supportAction({ action, targetId: id, nextOwnerId, reason }, { store, userId }) {
    const detail = { action: action === 'closeServer' ? 'server_closed' : 'server_reopened', reason }
    if (action === 'closeServer' || action === 'reopenServer') return ofServer(store, id, 'moderation', detail)
    if (action !== 'transferServerOwner' || !nextOwnerId) return undefined
    return { ...about(store, id, nextOwnerId, 'ownership', { step: 'accepted', reason }), by: userId }
  },
}

type DeedOf = (input: never, caller: Caller) => Deed | undefined

const deeds: Readonly<Record<string, DeedOf | null>> = Object.fromEntries(
  Object.entries({
    server: serverDeeds,
    member: memberDeeds,
    capability: capabilityDeeds,
    billing: billingDeeds,
    channel: channelDeeds,
    moderation: moderationDeeds,
    environment: environmentDeeds,
    ops: opsDeeds,
  }).flatMap(([module, commands]) => Object.entries(commands).map(([name, deed]) => [`${module}.${name}`, deed])),
)

/** Keeps what changes who may do what in a server, or what it pays, in the server's log. */
export function logDeed(name: string, input: unknown, caller: Caller) {
  const deed = deeds[name]?.(input as never, caller)
  return deed && (() => noteDeed(caller, caller.userId, deed))
}

/** Keeps what somebody paid on a page outside, where no command tells of it. */
export function notePayment(change: Change, userId: string, walletId: string, what: string) {
  const deed = ofWallet(change.store, walletId, what)
  if (deed) noteDeed(change, userId, deed)
}

type Kind = Deed['kind']
type Detail = Deed['detail']

const ofServer = (store: Store, id: string, kind: Kind, detail: Detail): Deed => ({
  serverId: id,
  kind,
  targetId: id,
  targetName: servers(store).get(id)?.name,
  detail,
})

/** What was done to a person, who may have gone since. */
function about(
  store: Store,
  serverId: string,
  userId: string,
  kind: Kind,
  detail: Detail,
  lastName = 'Deleted user',
): Deed {
  const account = accounts(store).get(userId)
  return { serverId, kind, targetId: userId, targetName: account ? shownName(account) : lastName, detail }
}

/** The server in which a place lies, such as `server:s1`, `project:p1` or a project's own id. */
function serverOf(store: Store, placeId: string): string | undefined {
  const id = placeId.includes(':') ? idOf(placeId) : placeId
  return placeId.startsWith('server:') ? id : homes(store).get(id)
}

function ofPlace(store: Store, placeId: string, kind: Kind, targetName: string): Deed | undefined {
  const serverId = serverOf(store, placeId)
  return serverId === undefined ? undefined : { serverId, kind, targetName }
}

/** The log says no more of money and secrets than the name of the target, so that tells what was done. */
const ofWallet = (store: Store, walletId: string, what: string) => ofPlace(store, walletId, 'billing', what)

type Tuple = {
  readonly scopeId: string
  readonly object?: string
  readonly relation?: string
  readonly subject?: string
}

function ofRight(store: Store, { scopeId, object = '', relation, subject }: Tuple, on: boolean): Deed | undefined {
  const serverId = serverOf(store, scopeId)
  if (serverId === undefined) return undefined
  const targetName = subjectName(store, subject)
  if (relation === 'seat')
    return ofWallet(store, scopeId, on ? `a seat for ${targetName}` : `no seat for ${targetName}`)
  if (relation === 'can_spend_server_credits') return { serverId, kind: 'limit', targetName }
  const permission = permissionName(store, serverId, object, relation)
  return { serverId, kind: 'permission', targetName, detail: { on, permission } }
}

function subjectName(store: Store, subject = ''): string {
  if (subject.startsWith('user:')) return nameOf(store, idOf(subject))
  const [, role = 'member'] = subject.split('#')
  return role === 'member' ? 'all members' : `${role.replace('_', ' ')}s`
}

/** What is held on a channel or a bot names it. */
function permissionName(store: Store, serverId: string, object: string, relation = 'every'): string {
  if (relation === 'can_view_channel') return `can view #${channels(store, serverId).get(idOf(object))?.name}`
  return relation === 'can_ask' ? `can ask ${nameOf(store, idOf(object))}` : relation
}
