import { useSyncExternalStore } from 'react'
import { emojiData, type StandardEmoji } from './emoji-data.ts'
import type { EmojiHit } from './find-custom-emoji.ts'
import { readSkinTone } from './skin-tone.ts'

/** The best standard emoji for what somebody types after a colon, in their skin tone. */
export function searchEmoji(query: string, count = 8): readonly EmojiHit[] {
  if (!query || count <= 0) return []
  const wanted = nameOf(query)
  const tone = readSkinTone()
  const ranks: StandardEmoji[][] = [[], [], [], [], []]
  for (const record of emojiData.get()) ranks[rankOf(record, wanted)]?.push(record)
  return ranks
    .flat()
    .slice(0, count)
    .map(({ emoji, label, skins }) => ({ emoji: skins?.[tone] ?? emoji, label }))
}

/** As in `:thumbs_up:`. */
export const emojiShortcode = (label: string): string => `:${nameOf(label)}:`

const nameOf = (words: string) => words.toLowerCase().replace(/\s+/g, '_')

const wordsOf = (label: string) => label.toLowerCase().split(/[\s_:-]+/)

/** The lower, the better. Beyond the last rank it doesn't match. */
function rankOf({ label, tags }: StandardEmoji, wanted: string): number {
  const words = wordsOf(label)
  const shortcode = words.join('_')
  if (shortcode === wanted) return 0
  if (shortcode.startsWith(wanted)) return 1
  if (words.some(word => word.startsWith(wanted))) return 2
  const own = tags.map(nameOf)
  if (own.includes(wanted)) return 3
  return own.some(tag => tag.startsWith(wanted)) ? 4 : Infinity
}

const waitForNothing = () => () => {}

/** The same, drawn again when the data arrives. An empty query only has it loaded. */
export function useEmojiSearch(query: string | undefined, count = 8): readonly EmojiHit[] {
  useSyncExternalStore(query === undefined ? waitForNothing : emojiData.subscribe, emojiData.get)
  return query === undefined ? [] : searchEmoji(query, count)
}
