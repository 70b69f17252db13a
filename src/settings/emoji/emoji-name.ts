export const MAX_EMOJI_NAME_CHARS = 32
export const BAD_EMOJI_NAME = 'Emoji names are 2 to 32 letters, digits or underscores'

export const isEmojiName = (name: string): boolean => /^\w{2,32}$/.test(name)

/** The name that an emoji gets from its picture. */
export function emojiNameOf(fileName: string): string {
  const name = fileName
    .replace(/\.[^.]*$/, '')
    .toLowerCase()
    .replace(/[^a-z\d_]+/g, '_')
    .slice(0, MAX_EMOJI_NAME_CHARS)
  return name.length < 2 ? 'emoji' : name
}
