import { randomInt } from 'node:crypto'
import type { Ban, Invite } from '#modules/member/data.ts'
import type { Store } from '../server/store.ts'

/** An invite that was stopped is kept, so that whoever follows its link learns that it has ended. */
type StoredInvite = Invite & { readonly stopped?: true }

export const invites = (store: Store) => store.table<StoredInvite>('invites')
/** Who is kept out of a server, by account. */
export const bans = (store: Store, serverId: string) => store.table<Ban>(`bans ${serverId}`)
/** Until when nobody new may join, by server. */
export const joinPauses = (store: Store) => store.table<string>('joinPauses')

export const isLive = ({ stopped, expiresAt, maxUses, uses }: StoredInvite, now: string): boolean =>
  !stopped && !(expiresAt && expiresAt <= now) && !(maxUses && uses >= maxUses)

/** The links that still let people into a server, newest first. */
export const liveInvites = (store: Store, serverId: string, now: string) =>
  [...invites(store).values()].filter(invite => invite.serverId === serverId && isLive(invite, now)).reverse()

/** Without characters that are easily taken for others. */
const LETTERS = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789'

export function newInviteCode(store: Store): string {
  const code = Array.from({ length: 6 }, () => LETTERS[randomInt(LETTERS.length)]).join('')
  return invites(store).get(code) ? newInviteCode(store) : code
}
