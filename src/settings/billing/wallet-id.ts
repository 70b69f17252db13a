import { serverPlaceId } from '#src/backend/backend-address.ts'

/** Whose wallet it is: a place's id is its wallet's, and so is a person's. */
type WalletKind = 'server' | 'project' | 'bot' | 'person'

const SHARED = ['server', 'project', 'bot'] as const

export const serverWalletId = serverPlaceId

export const walletKindOf = (walletId: string): WalletKind =>
  SHARED.find(kind => walletId.startsWith(`${kind}:`)) ?? 'person'

/** Such as "this server's". */
export const walletOwnerWords = (kind: WalletKind): string => (kind === 'person' ? 'your' : `this ${kind}'s`)
