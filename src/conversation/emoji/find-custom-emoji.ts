import type { CustomEmojiEntry } from './custom-emoji-context.ts'

const SHORTCODE = /^:([a-z0-9_]{2,32}):$/

export const isShortcode = (text: string): boolean => SHORTCODE.test(text)

export const shortcodeOf = ({ name }: CustomEmojiEntry): string => `:${name}:`

/** The emoji that a shortcode such as `:wave:` stands for. Its present name counts before another's former one. */
export function findCustomEmoji(text: string, entries: readonly CustomEmojiEntry[]): CustomEmojiEntry | undefined {
  const name = SHORTCODE.exec(text)?.[1]
  if (name === undefined) return undefined
  return entries.find(entry => entry.name === name) ?? entries.find(entry => entry.former?.includes(name))
}

/** An emoji that a search offers. */
export type EmojiHit = { readonly emoji: string; readonly label: string }

/** The server's emoji whose names hold the query, those first that begin with it. */
export function suggestCustomEmoji(entries: readonly CustomEmojiEntry[], query: string): readonly EmojiHit[] {
  const wanted = query.toLowerCase().replace(/^:|:$/g, '').replace(/\s+/g, '_')
  const found = entries.filter(({ name }) => name.includes(wanted))
  const isFirst = ({ name }: CustomEmojiEntry) => name.startsWith(wanted)
  return [...found.filter(isFirst), ...found.filter(entry => !isFirst(entry))].map(entry => ({
    emoji: shortcodeOf(entry),
    label: entry.name,
  }))
}
