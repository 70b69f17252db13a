import type { Server } from '#modules/server/data.ts'
import { uploadAddress } from '#src/backend/uploads/upload-address.ts'
import type { PlaceMark } from '../marks/place-mark.ts'
import { parseMark } from '../marks/stored-mark.ts'

/** A server as the chat screens know it. Times are milliseconds. */
export type ChatNativeServer = {
  readonly _id: string
  readonly name: string
  readonly owner_id: string
  /** Addresses of pictures. */
  readonly icon?: string
  readonly banner?: string
  readonly mark?: PlaceMark
  /** An offer of ownership that nobody has answered yet. */
  readonly transfer?: { readonly to: string; readonly by: string; readonly at: number; readonly expiresAt: number }
  readonly closed?: { readonly at: number }
  readonly visibility?: Server['visibility']
  readonly rules?: string
  readonly description?: string
  readonly listing?: Server['listing']
  readonly kind?: 'business'
  /** When a business server whose seats have ended turns back. */
  readonly kind_ends_at?: number
}

export function toChatNativeServer(server: Server): ChatNativeServer {
  const {
    id,
    name,
    ownerId,
    icon,
    banner,
    transfer,
    closed,
    visibility,
    rules,
    description,
    listing,
    kind,
    kindEndsAt,
  } = server
  const mark = parseMark(server.mark)
  return {
    _id: id,
    name,
    owner_id: ownerId,
    ...(icon && { icon: uploadAddress(icon) }),
    ...(banner && { banner: uploadAddress(banner) }),
    ...(mark && { mark }),
    ...(transfer && {
      transfer: {
        to: transfer.to,
        by: transfer.by,
        at: Date.parse(transfer.at),
        expiresAt: Date.parse(transfer.expiresAt),
      },
    }),
    ...(closed && { closed: { at: Date.parse(closed.at) } }),
    ...(visibility && { visibility }),
    ...(rules && { rules }),
    ...(description && { description }),
    ...(listing && { listing }),
    ...(kind === 'business' && { kind }),
    ...(kindEndsAt && { kind_ends_at: Date.parse(kindEndsAt) }),
  }
}
