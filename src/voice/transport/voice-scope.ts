type Place = { readonly channelId: string; readonly serverId?: string; readonly dm?: boolean }

/** What a call belongs to on the backend: a server, or the direct chat itself. */
export const voiceScopeId = ({ channelId, serverId, dm }: Place): string =>
  dm ? `dm:${channelId}` : `server:${serverId ?? channelId}`

export const voiceRoomId = ({ channelId, dm }: Place): string => (dm ? `dm:${channelId}` : channelId)
