import type { CustomEmojiEntry } from '../emoji/custom-emoji-context.ts'
import { findCustomEmoji } from '../emoji/find-custom-emoji.ts'

const MAX_LARGE = 27

/** Whether a message has nothing but emoji, and few enough of them to be drawn large. */
export function isEmojiOnly(text: string, entries: readonly CustomEmojiEntry[]): boolean {
  const shortcodes = text.match(/:[a-z0-9_]{2,32}:/g) ?? []
  const rest = text.replace(/:[a-z0-9_]{2,32}:/g, '')
  if (/[^\s\p{Emoji}\p{Emoji_Component}]/u.test(rest)) return false // most messages, at little cost
  const standard = rest.match(/\p{RGI_Emoji}/gv) ?? []
  return (
    rest.replace(/\p{RGI_Emoji}/gv, '').trim() === '' &&
    shortcodes.length + standard.length <= MAX_LARGE &&
    shortcodes.every(shortcode => findCustomEmoji(shortcode, entries))
  )
}
