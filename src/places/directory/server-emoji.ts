import type { Emoji } from '#modules/server/data.ts'
import { serverPlaceId } from '#src/backend/backend.ts'
import { uploadAddress } from '#src/backend/uploads/upload-address.ts'

/** A server's own emoji, with the address of its picture. */
export type ServerEmoji = Pick<Emoji, 'id' | 'name' | 'former'> & { readonly url: string }

export const toServerEmoji = ({ id, serverId, name, key, former }: Emoji): ServerEmoji => ({
  id,
  name,
  url: uploadAddress(key, `placeId=${encodeURIComponent(serverPlaceId(serverId))}`),
  ...(former && { former }),
})
