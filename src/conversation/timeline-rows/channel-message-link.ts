/** The path to a message, or to the channel as a whole. A project is reached as the channel of its id. */
export const channelMessageLink = (serverId: string, channelId: string, messageId?: string): string =>
  `/channels/${serverId}/${channelId}${messageId === undefined ? '' : `?message=${encodeURIComponent(messageId)}`}`
