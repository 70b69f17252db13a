import { createListeners, type Stop } from '#src/lib/listeners.ts'
import { shippedFile } from '#src/lib/shipped-file.ts'
import type { SkinTone } from './skin-tone.ts'

/** Where the emoji data lies, for the picker too. */
export const emojiDataPath = shippedFile('emojibase')

export type StandardEmoji = {
  readonly emoji: string
  readonly label: string
  readonly tags: readonly string[]
  readonly skins?: Readonly<Partial<Record<SkinTone, string>>>
}

const loaded = createListeners()
let list: readonly StandardEmoji[] = []
let isLoading = false

/** All standard emoji; none until somebody follows them and they have arrived. */
export const emojiData = {
  get: (): readonly StandardEmoji[] => list,
  subscribe: (listener: () => void): Stop => {
    if (list.length === 0 && !isLoading) void load()
    return loaded.add(listener)
  },
}

async function load() {
  isLoading = true
  try {
    const { defaultEmojiDataResolver } = await import('frimousse')
    const { emojis } = await defaultEmojiDataResolver('en', { emojibaseUrl: emojiDataPath })
    list = emojis.map(({ emoji, label, tags, skins }) => ({ emoji: withoutSelector(emoji), label, tags, skins }))
    loaded.tell()
  } catch {
    // The next search tries again.
  } finally {
    isLoading = false
  }
}

/** The data writes 👍 with a selector that it doesn't need, and that people's messages don't have. */
export const withoutSelector = (emoji: string): string =>
  /^\p{Emoji_Presentation}\uFE0F$/u.test(emoji) ? emoji.slice(0, -1) : emoji
