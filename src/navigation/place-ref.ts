/** Where in the workspace somebody is. */
export type PlaceRef =
  | { readonly kind: 'dm'; readonly dmId: string }
  | { readonly kind: 'server'; readonly serverId: string }
  | { readonly kind: 'channel'; readonly serverId: string; readonly channelId: string }

/** In an address they stand where a channel's id would. */
export const serverPages = ['cards', 'changes', 'health'] as const
export type ServerPage = (typeof serverPages)[number]

export const isServerPage = (id: string | undefined): id is ServerPage => serverPages.some(page => page === id)

/** From the ids in the address, where "dms" stands for the server of direct chats. */
export function placeRefOf(sid: string, cid: string): PlaceRef {
  if (sid === 'dms') return { kind: 'dm', dmId: cid }
  if (isServerPage(cid)) return { kind: 'server', serverId: sid }
  return { kind: 'channel', serverId: sid, channelId: cid }
}
