import type { GifItem, GifProviderId } from './gif-provider.ts'
import type { MessageGif } from './message-gif.ts'

const MAX_TITLE_CHARS = 300

/** A GIF that was picked for the message being written. */
export type ChosenGif = GifItem & { readonly provider: GifProviderId }

/** What the sent message carries of it: no address, since the provider is asked again. */
export function gifAttachment({ provider, id, width, height, title }: ChosenGif): MessageGif {
  // Providers leave out a size now and then, and no message takes one of 0.
  const size = width > 0 && height > 0 ? { width, height } : { width: 1, height: 1 }
  return { provider, id, ...size, title: Array.from(title).slice(0, MAX_TITLE_CHARS).join('') }
}
