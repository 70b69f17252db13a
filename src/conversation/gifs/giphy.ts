import { z } from '#core/zod.ts'
import { cutText } from '#src/lib/cut-text.ts'
import { fetchGifPage } from './fetch-gif-page.ts'
import { type GifItem, type GifPage, type GifProvider, GIFS_A_PAGE, unreachable } from './gif-provider.ts'
import type { GifSettings } from './gif-settings.ts'
import { usable, wirePicture, wireTitle } from './gif-wire.ts'

const MAX_WORD_CHARS = 50

const wireGif = z.object({
  id: z.string().min(1),
  title: wireTitle,
  images: z.object({ fixed_width: wirePicture, fixed_width_still: wirePicture, original: wirePicture }),
})
const count = z.number().optional()
const wirePage = z.object({
  data: z.array(z.unknown()),
  pagination: z.object({ total_count: z.number(), count, offset: count }).optional(),
})

export function giphy({ giphyKey, giphyHost, giphyMediaHost }: GifSettings): GifProvider {
  const ask = async (operation: string, page: number, word: { readonly q?: string }, signal?: AbortSignal) =>
    giphyKey
      ? fetchGifPage({
          url: `${giphyHost}/v1/gifs/${operation}`,
          params: { api_key: giphyKey, limit: GIFS_A_PAGE, offset: page * GIFS_A_PAGE, ...word },
          answer: wirePage,
          convert: toPage,
          signal,
        })
      : unreachable
  return {
    id: 'giphy',
    placeholder: 'Search GIPHY',
    search: (word, page, signal) => ask('search', page, { q: cutText(word, MAX_WORD_CHARS) }, signal),
    popular: (page, signal) => ask('trending', page, {}, signal),
    async play(id) {
      if (!giphyKey) return unreachable
      const folder = `${giphyMediaHost}/media/${encodeURIComponent(id)}`
      const media = { src: `${folder}/giphy.gif`, still: `${folder}/giphy_s.gif` }
      // The id comes from the message's author: it must stay one step of the path.
      const isThere = !/^\.*$/.test(id) && (await canLoad(media.still))
      return { kind: 'ok', value: isThere ? media : 'gone' }
    },
  }
}

async function canLoad(url: string): Promise<boolean> {
  const image = new Image()
  image.src = url
  return image.decode().then(
    () => true,
    () => false,
  )
}

const toPage = ({ data, pagination }: z.output<typeof wirePage>): GifPage => ({
  items: usable(data, wireGif).map(toItem),
  more: pagination
    ? (pagination.offset ?? 0) + (pagination.count ?? data.length) < pagination.total_count
    : data.length >= GIFS_A_PAGE,
})

const toItem = ({ id, title, images }: z.output<typeof wireGif>): GifItem => ({
  id,
  title: title ?? '',
  width: images.original.width,
  height: images.original.height,
  src: images.fixed_width.url,
  still: images.fixed_width_still.url,
})
