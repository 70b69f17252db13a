import { member } from '#modules/member/contract.ts'
import type { Member } from '#modules/member/data.ts'
import { server } from '#modules/server/contract.ts'
import type { Server } from '#modules/server/data.ts'
import { serverOf } from '../places/bots.ts'
import { changingRights } from '../places/changing-rights.ts'
import { addMember, changeMember, members, shownMember } from '../places/members.ts'
import { bots, channels, isOpen, servers, serversOf } from '../places/places.ts'
import { statusOf } from '../places/presence.ts'
import { grantStandardRights, mayIn } from '../places/rights.ts'
import { seesUpload } from '../places/uploads.ts'
import { giveBack } from '../places/wallets.ts'
import { notAllowed } from '../server/endpoint.ts'
import { timeAfter } from '../server/fields.ts'
import { defineHandlers, type Caller } from '../server/handlers.ts'
import { pageOf } from '../server/paging.ts'
import type { Store } from '../server/store.ts'
import { addChannel } from './channel.ts'
import { checkOperator } from './operator-access.ts'
import { managedServer, seenServer } from './server-access.ts'
import { auditHandlers } from './server-audit.ts'
import { emojiHandlers } from './server-emoji.ts'

const OFFER_MS = 7 * 24 * 3_600_000

/** The server that each owner's own key stands for, by `<person> <key>`. */
const clientKeys = (store: Store) => store.table<string>('serverKeys')

export const serverModule = defineHandlers(server, {
  create({ clientKey, ...fields }, context) {
    const { store, userId, now, newId, emit } = context
    const key = `${userId} ${clientKey}`
    const known = servers(store).get(clientKeys(store).get(key) ?? '')
    if (known) return known

    const id = newId()
    const dates = { createdAt: now, updatedAt: now }
    const made: Server = { id, placeId: `server:${id}`, ...fields, ownerId: userId, archived: false, ...dates }
    servers(store).put(id, made)
    clientKeys(store).put(key, id)
    addMember(context, id, userId, { owner: true })
    grantStandardRights(context, id, userId)
    emit('created', made)
    // A place to say something at once.
    addChannel(context, { id: newId(), serverId: id, name: 'general', kind: 'text', archived: false })
    return made
  },

  get({ id }, context) {
    const known = servers(context.store).get(id)
    return known && isOpen(known) && known.visibility === 'public'
      ? withCounts(known, context)
      : seenServer(context, id)
  },

  rename({ id, name }, context) {
    managedServer(context, id, 'can_manage_server')
    return change(context, id, { name })
  },

  setMark({ id, mark }, context) {
    managedServer(context, id, 'can_manage_server')
    return change(context, id, { mark: mark ?? undefined })
  },

  setImage({ id, which, key }, context) {
    managedServer(context, id, 'can_manage_server')
    // It is shown to everybody, so it must be one that its sender may see.
    if (key && !seesUpload(context.store, context.userId, key)) throw notAllowed()
    return change(context, id, { [which]: key ?? undefined })
  },

  archive({ id, archived }, context) {
    const { store, userId, refuse } = context
    const known = servers(store).get(id)
    if (!known || known.closed || !members(store, id).get(userId)) throw refuse('NOT_FOUND')
    if (!mayIn(store, id, userId, archived ? 'can_delete_server' : 'can_manage_server')) throw notAllowed()
    if (known.archived === archived) return known
    return changingRights(context, id, () => {
      if (archived) for (const walletId of walletsIn(store, known)) giveBack(context, walletId)
      return change(context, id, { archived })
    })
  },

  setVisibility({ id, visibility }, context) {
    const known = managedServer(context, id, 'can_set_visibility')
    if (known.kind === 'business' && visibility === 'public') throw context.refuse('INVALID_STATE')
    // A private server leaves the directory.
    const listing = visibility === 'private' ? { listing: undefined, listingAt: undefined } : {}
    return change(context, id, { visibility, ...listing })
  },

  setDescription({ id, description }, context) {
    managedServer(context, id, 'can_manage_server')
    return change(context, id, { description: description || undefined })
  },

  setRules({ id, rules }, context) {
    managedServer(context, id, 'can_manage_server')
    return change(context, id, { rules: rules || undefined })
  },

  askListing({ id }, context) {
    const known = managedServer(context, id, 'can_set_visibility')
    if (known.visibility !== 'public' || !known.description || !known.rules) throw context.refuse('INVALID_STATE')
    if (known.listing) return known
    return change(context, id, { listing: 'asked', listingAt: context.now })
  },

  setListing({ id, listed }, context) {
    const known = operatedServer(context, id)
    if (listed && known.visibility !== 'public') throw context.refuse('INVALID_STATE')
    return change(context, id, { listing: listed ? 'listed' : undefined, listingAt: context.now })
  },

  setEmailDomain({ id, domain: typed, on }, context) {
    const known = managedServer(context, id, 'can_manage_server')
    if (known.kind !== 'business') throw context.refuse('INVALID_STATE')
    const domain = typed.toLowerCase()
    if (!/^(?=.{4,253}$)([a-z\d-]+\.)+[a-z]{2,}$/.test(domain)) throw context.refuse('INVALID_DOMAIN')
    const others = (known.emailDomains ?? []).filter(other => other !== domain)
    return change(context, id, { emailDomains: on ? [...others, domain] : others })
  },

  offerOwnership({ id, to }, context) {
    const { store, userId, now, refuse } = context
    const known = managedServer(context, id, 'can_delete_server')
    // Only a person can own a server, and only somebody in it sees the offer.
    if (to === known.ownerId || members(store, id).get(to)?.kind !== 'person') throw refuse('INVALID_STATE')
    const expiresAt = timeAfter(now, OFFER_MS)
    return change(context, id, { transfer: { to, by: userId, at: now, expiresAt } })
  },

  withdrawOwnership({ id }, context) {
    const known = managedServer(context, id, 'can_delete_server')
    return known.transfer ? change(context, id, { transfer: undefined }) : known
  },

  answerOwnership({ id, accept }, context) {
    const { userId, now, refuse } = context
    const { transfer, ownerId } = seenServer(context, id)
    if (transfer?.to !== userId || transfer.expiresAt < now) throw refuse('TRANSFER_EXPIRED')
    if (!accept) return change(context, id, { transfer: undefined })
    const ranks = { [ownerId]: { owner: false, roles: ['admin' as const] }, [userId]: { owner: true, roles: [] } }
    changingRights(context, id, () => changeRanks(context, id, ranks))
    return change(context, id, { transfer: undefined, ownerId: userId })
  },

  close({ id, reason }, context) {
    if (operatedServer(context, id).closed) throw context.refuse('INVALID_STATE')
    const closed = { at: context.now, by: context.userId, reason }
    return changingRights(context, id, () => change(context, id, { closed }))
  },

  reopen({ id }, context) {
    if (!operatedServer(context, id).closed) throw context.refuse('INVALID_STATE')
    return changingRights(context, id, () => change(context, id, { closed: undefined }))
  },

  ...emojiHandlers,
  ...auditHandlers,

  mine(paging, { store, userId, refuse }) {
    const page = pageOf({ list: `servers ${userId}`, rows: serversOf(store, userId), keyOf: age }, paging)
    if (!page) throw refuse('INVALID_CURSOR')
    return page
  },

  directory({ search = '', ...paging }, context) {
    const { store, refuse } = context
    const terms = search.toLowerCase().split(/\s+/).filter(Boolean)
    const rows = [...servers(store).values()].filter(known => {
      const text = `${known.name} ${known.description ?? ''}`.toLowerCase()
      return isOpen(known) && known.listing === 'listed' && terms.every(term => text.includes(term))
    })
    const page = pageOf({ list: `directory ${terms.join(' ')}`, rows, keyOf: age }, paging)
    if (!page) throw refuse('INVALID_CURSOR')
    return { ...page, items: page.items.map(known => withCounts(known, context)) }
  },
})

/** What people pay from together: the server, its projects, and the bots at home in it. */
function walletsIn(store: Store, { id, placeId }: Server): string[] {
  const own = [...bots(store).values()].filter(bot => serverOf(store, bot.placeId) === id)
  const projects = Array.from(channels(store, id).values(), channel => `project:${channel.id}`)
  return [placeId, ...projects, ...own.map(bot => `bot:${bot.id}`)]
}

/** Others see how many people are in a public server, and never who. */
function withCounts(known: Server, context: Pick<Caller, 'store' | 'now'>): Server {
  const people = [...members(context.store, known.id).values()].filter(({ kind }) => kind === 'person')
  const online = people.filter(({ memberId }) => statusOf(context, known.placeId, memberId).online)
  return { ...known, members: people.length, online: online.length }
}

const age = ({ createdAt, id }: Server) => `${createdAt} ${id}`

function operatedServer(caller: Caller, id: string): Server {
  checkOperator(caller)
  const known = servers(caller.store).get(id)
  if (!known) throw caller.refuse('NOT_FOUND')
  return known
}

function change(context: Caller, id: string, fields: Partial<Server>): Server {
  const { store, now, publish, refuse } = context
  const known = servers(store).get(id)
  if (!known) throw refuse('NOT_FOUND')
  const changed = { ...known, ...fields, updatedAt: now }
  servers(store).put(id, changed)
  publish(server, 'changed', changed)
  if (!isOpen(known) && isOpen(changed)) tellMembers(context, id)
  return changed
}

/** Tells each member as if they had just joined: a server that was away is in nobody's list. */
function tellMembers({ store, now, publish }: Caller, id: string) {
  for (const known of members(store, id).values()) publish(member, 'joined', shownMember(store, known, now))
}

function changeRanks(context: Caller, serverId: string, ranks: Record<string, Pick<Member, 'owner' | 'roles'>>) {
  for (const [id, rank] of Object.entries(ranks)) {
    const known = members(context.store, serverId).get(id)
    if (known) context.publish(member, 'roleChanged', changeMember(context, known, rank))
  }
}
