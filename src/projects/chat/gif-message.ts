import type { GifItem } from '#src/conversation/gifs/gif-provider.ts'

/** A GIF as a message of its own. What the title holds can't end the picture early. */
export function gifMessage({ title, src }: Pick<GifItem, 'title' | 'src'>): string {
  const name = title
    .replace(/\s+/g, ' ')
    .trim()
    .replace(/[\\[\]]/g, '\\$&')
  const address = src.replace(/[()\s<>]/g, letter => `%${letter.charCodeAt(0).toString(16).padStart(2, '0')}`)
  return `![${name || 'GIF'}](${address})`
}
