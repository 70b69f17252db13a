import type { Root } from 'mdast'
import type { CustomEmojiEntry } from '../emoji/custom-emoji-context.ts'
import { findCustomEmoji } from '../emoji/find-custom-emoji.ts'
import { replaceTexts } from './replace-texts.ts'

/** The element that stands for one of the server's own emoji. No text of a message can make one. */
export const EMOJI_TAG = 'mw-emoji'

/** Draws the server's own emoji where their names stand between colons; larger in a text of nothing else. */
export const remarkCustomEmoji = (entries: readonly CustomEmojiEntry[], isLarge: boolean) => (tree: Root) => {
  if (entries.length === 0) return
  replaceTexts(tree, /:[a-z0-9_]{2,32}:/g, ([shortcode]) => {
    const entry = findCustomEmoji(shortcode, entries)
    if (!entry) return undefined
    const hProperties = isLarge ? { 'data-big': '' } : {}
    return { type: 'image', url: entry.url, alt: shortcode, title: shortcode, data: { hName: EMOJI_TAG, hProperties } }
  })
}
