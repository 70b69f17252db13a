import { useMemo, useSyncExternalStore } from 'react'
import { billingRecords } from '#modules/billing/records.ts'
import { capabilityRecords } from '#modules/capability/records.ts'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import { createListeners } from '#src/lib/listeners.ts'
import { readStored, store } from '#src/lib/stored-text.ts'
import { shownName } from '#src/people/looks/chat-person.ts'
import type { ServerView } from '#src/places/directory/use-server-view.ts'
import { serverWalletId } from '../billing/wallet-id.ts'
import { countSeats, SEAT, seatHolders } from './seat-counts.ts'

export type SeatServer = Pick<ServerView, '_id' | 'owner_id' | 'kind' | 'kind_ends_at' | 'members'>

/** The seats of a business server, and who has or wants one. Servers without seats have no `counts`. */
export function useServerSeats({ _id: id, kind, members }: SeatServer) {
  const hasSeats = kind === 'business'
  const walletId = serverWalletId(id)
  const right = { scopeId: walletId, object: walletId, relation: SEAT }
  const grants = useNativeView(capabilityRecords, 'list', hasSeats ? right : undefined)
  const wallet = useNativeView(billingRecords, 'walletStatus', hasSeats ? { walletId } : undefined)
  const hidden = useSyncExternalStore(subscribe, readHidden)
  const paid = wallet.data?.standing?.seats?.count
  const isLoading = hasSeats && [grants, wallet].some(({ status }) => status === 'loading')
  return useMemo(() => {
    const holders = seatHolders(grants.data ?? [])
    const without = members.filter(member => !holders.has(member.id))
    return {
      isLoading,
      holders,
      counts:
        grants.data && paid !== undefined
          ? countSeats(
              members.map(member => member.id),
              holders,
              paid,
            )
          : undefined,
      without: without.map(member => ({ id: member.id, name: shownName(member) })),
      requests: without.flatMap(member =>
        member.seatAsked === undefined || hidden.includes(requestKey(id, member.id, member.seatAsked))
          ? []
          : [{ id: member.id, name: shownName(member), at: member.seatAsked }],
      ),
    }
  }, [isLoading, grants.data, paid, members, hidden, id])
}

/** Who may give seats: nobody while they are ending. */
export const isSeatManager = (server: SeatServer, viewerId: string): boolean =>
  server.kind === 'business' && server.kind_ends_at === undefined && paysForServer(server, viewerId)

export const paysForServer = ({ owner_id: owner, kind, members }: SeatServer, viewerId: string): boolean =>
  owner === viewerId ||
  (kind === 'business' && members.some(({ id, roles }) => id === viewerId && roles.includes('billing_admin')))

/** The requests that were turned down on this computer: the backend has no answer for them. */
const STORED = 'quorvex.seat-requests-turned-down'

const { add: subscribe, tell } = createListeners()
const readHidden = () => readStored(STORED) ?? ''
const requestKey = (serverId: string, memberId: string, at: number) => `;${serverId}/${memberId}/${at};`

export function hideSeatRequest(serverId: string, memberId: string, at: number): void {
  store(STORED, readHidden() + requestKey(serverId, memberId, at))
  tell()
}
