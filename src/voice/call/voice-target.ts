/** Where a call is: in a voice channel of a server, or in a direct chat. */
export type VoiceTarget = {
  readonly channelId: string
  readonly channelName: string
  readonly serverId?: string
  readonly serverName?: string
  readonly dm?: boolean
  /** A direct chat between two. */
  readonly pair?: boolean
}

/** The other person of a direct call. */
export type CallPerson = { readonly id: string; readonly name: string }

export const dmCallTarget = (chatId: string, name: string, pair: boolean): VoiceTarget => ({
  dm: true,
  ...(pair && { pair }),
  channelId: chatId,
  channelName: `@${name}`,
  serverName: 'Direct messages',
})
