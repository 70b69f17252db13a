import type { GifProvider } from '../gifs/gif-provider.ts'
import { gifProviders } from '../gifs/gif-providers.ts'
import type { MessageGif } from '../gifs/message-gif.ts'
import type { PlayedMessageGif } from '../message-parts/gif-part.tsx'
import { createListeners } from '#src/lib/listeners.ts'

/** Until then a GIF that couldn't be played isn't asked for again. */
const RETRY_MS = 60_000

type Entry = { readonly played: PlayedMessageGif; readonly failedAt?: number }

/** The pictures of the GIFs that the page has shown, asked of their providers once. */
export function createGifPlays(makeProviders: () => readonly GifProvider[] = gifProviders, now = Date.now) {
  const entries = new Map<string, Entry>()
  const told = createListeners()
  let providers: readonly GifProvider[] | undefined

  const load = async ({ provider, id }: MessageGif): Promise<Entry> => {
    providers ??= makeProviders()
    const answer = await providers.find(known => known.id === provider)?.play(id)
    if (answer?.kind === 'ok' && answer.value !== 'gone') return { played: { state: 'ready', ...answer.value } }
    // A provider also calls a GIF gone whose picture couldn't be loaded for now.
    return { played: { state: 'gone' }, failedAt: now() }
  }
  const fetch = async (key: string, gif: MessageGif) => {
    const entry = await load(gif).catch((): Entry => ({ played: { state: 'gone' }, failedAt: now() }))
    entries.set(key, entry)
    told.tell()
  }

  return {
    subscribe: told.add,
    read: (gif: MessageGif): PlayedMessageGif => {
      const key = `${gif.provider}:${gif.id}`
      const known = entries.get(key)
      const isStale = known?.failedAt !== undefined && now() - known.failedAt > RETRY_MS
      if (known && !isStale) return known.played
      entries.set(key, LOADING)
      queueMicrotask(() => void fetch(key, gif)) // it is read while rows are drawn
      return LOADING.played
    },
  }
}

const LOADING: Entry = { played: { state: 'loading' } }

export const gifPlays = createGifPlays()
