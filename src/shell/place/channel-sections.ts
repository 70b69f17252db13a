import type { ChatNativeChannel } from '#src/places/directory/chat-channel.ts'

type Listed = Pick<ChatNativeChannel, '_id' | 'type' | 'category' | 'bot_project' | 'bot_archived'> & {
  readonly bot_cards?: boolean
}
type BuiltIn = 'project' | 'text' | 'voice'

/** A group of a server's list of channels: one for each kind, then one for each category. */
export type ChannelSection<Channel> = {
  readonly key: BuiltIn | `category:${string}`
  readonly label: string
  readonly items: readonly Channel[]
  readonly category?: string
}

export const builtInLabels = { project: 'Projects', text: 'Text channels', voice: 'Voice channels' } as const

/** The kind by which a channel stands in a built-in section. */
export const sectionOf = ({ type, bot_project }: Listed): BuiltIn =>
  bot_project ? 'project' : type === 'voice' ? 'voice' : 'text'

export const isListed = ({ bot_cards, bot_archived }: Listed): boolean => !bot_cards && !bot_archived

export function channelSections<Channel extends Listed>(channels: readonly Channel[]): ChannelSection<Channel>[] {
  const listed = channels.filter(isListed)
  const loose = Map.groupBy(
    listed.filter(({ category }) => !category),
    sectionOf,
  )
  const categories = Map.groupBy(
    listed.filter(({ category }) => category),
    ({ category = '' }) => category,
  )
  return [
    ...(['project', 'text', 'voice'] as const).map(key => ({
      key,
      label: builtInLabels[key],
      items: loose.get(key) ?? [],
    })),
    ...Array.from(categories, ([category, items]) => ({
      key: `category:${category}` as const,
      label: category,
      items,
      category,
    })),
  ]
}

/** The channels' ids from the top of the list to its end. */
export const channelOrder = (channels: readonly Listed[]): string[] =>
  channelSections(channels).flatMap(({ items }) => items.map(({ _id }) => _id))

/** Under which a folded section is remembered. */
export const foldKeyOf = ({ key, category }: Pick<ChannelSection<unknown>, 'key' | 'category'>): string =>
  category ?? `#${key}`
