/** For this long the list of channels may lack one that was just made. */
export const JUST_CREATED_MS = 10_000

const createdAt = new Map<string, number>()

export const markChannelCreated = (channelId: string): void => void createdAt.set(channelId, Date.now())

export const isChannelJustCreated = (channelId: string | undefined): boolean =>
  channelId !== undefined && Date.now() - (createdAt.get(channelId) ?? -Infinity) < JUST_CREATED_MS
