import { type ChannelSection, channelSections } from './channel-sections.ts'

type Listed = Parameters<typeof channelSections>[0][number]

/** Puts some of the ids into another order. All others keep their place. */
export function reorderWithin(all: readonly string[], some: readonly string[]): string[] {
  const moved = new Set(some)
  const next = some.values()
  return all.map(id => (moved.has(id) ? (next.next().value ?? id) : id))
}

/** All ids with the categories in this order, behind the channels that have none. */
export function reorderCategories(
  sections: readonly ChannelSection<Listed>[],
  categories: readonly string[],
): string[] {
  const idsOf = ({ items }: ChannelSection<Listed>) => items.map(({ _id }) => _id)
  const loose = sections.filter(({ category }) => category === undefined)
  const named = categories.flatMap(name => sections.filter(({ category }) => category === name))
  return [...loose, ...named].flatMap(idsOf)
}

/** Moves an id by one place; nothing when it is at the end already. */
export function moveByOne(ids: readonly string[], id: string, step: 1 | -1): string[] | undefined {
  const index = ids.indexOf(id)
  if (index < 0 || ids[index + step] === undefined) return undefined
  return ids.toSpliced(index, 1).toSpliced(index + step, 0, id)
}

/** The channels in a chosen order. Those that it doesn't name come last. */
export function inOrder<Channel extends Listed>(channels: readonly Channel[], ids: readonly string[]): Channel[] {
  const places = new Map(ids.map((id, index) => [id, index]))
  const placeOf = ({ _id }: Channel) => places.get(_id) ?? ids.length
  return channels.toSorted((a, b) => placeOf(a) - placeOf(b))
}
