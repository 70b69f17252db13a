import { z } from '#core/zod.ts'
import { fetchGifPage } from './fetch-gif-page.ts'
import {
  type GifAnswer,
  type GifItem,
  type GifMedia,
  type GifProvider,
  GIFS_A_PAGE,
  type PlayedGif,
  unreachable,
} from './gif-provider.ts'
import type { GifSettings } from './gif-settings.ts'
import { usable, wirePicture, wireTitle } from './gif-wire.ts'

/** GIFs that are shown within this time are looked up together. */
const GATHER_MS = 30

const rendition = z.object({
  webp: wirePicture.optional(),
  gif: wirePicture.optional(),
  jpg: wirePicture.optional(),
})
const wireGif = z.object({
  slug: z.string().min(1),
  title: wireTitle,
  file: z.object({ sm: rendition.default({}), md: rendition.default({}) }),
})
type WireGif = z.output<typeof wireGif>
const wirePage = z.object({
  data: z.object({ data: z.array(z.unknown()), has_next: z.boolean().optional() }),
})
type WirePage = z.output<typeof wirePage>

export function klipy({ klipyKey, klipyHost }: GifSettings, customerId: string): GifProvider {
  const ask = async <Value>(
    operation: string,
    params: Readonly<Record<string, string | number>>,
    convert: (answer: WirePage) => Value,
    signal?: AbortSignal,
  ): Promise<GifAnswer<Value>> =>
    klipyKey
      ? fetchGifPage({
          url: `${klipyHost}/api/v1/${encodeURIComponent(klipyKey)}/gifs/${operation}`,
          params,
          answer: wirePage,
          convert,
          signal,
        })
      : unreachable
  const person = { customer_id: customerId, content_filter: 'off' }
  const pageParams = (page: number) => ({ page: page + 1, per_page: GIFS_A_PAGE, ...person })
  return {
    id: 'klipy',
    placeholder: 'Search KLIPY',
    search: (word, page, signal) => ask('search', { ...pageParams(page), q: word }, toPage, signal),
    popular: (page, signal) => ask('trending', pageParams(page), toPage, signal),
    play: playTogether(slugs => ask('items', { slugs: slugs.join(','), ...person }, toMedia)),
  }
}

type Lookup = (slugs: readonly string[]) => Promise<GifAnswer<ReadonlyMap<string, GifMedia>>>

/** Looks GIFs up together, and each only once. */
function playTogether(lookUp: Lookup): GifProvider['play'] {
  const known = new Map<string, PlayedGif>()
  let waiting: { readonly slugs: Set<string>; readonly answer: ReturnType<Lookup> } | undefined

  const gather = async (slugs: ReadonlySet<string>) => {
    await new Promise(resolve => setTimeout(resolve, GATHER_MS))
    waiting = undefined
    const answer = await lookUp(Array.from(slugs))
    if (answer.kind === 'ok') for (const slug of slugs) known.set(slug, answer.value.get(slug) ?? 'gone')
    return answer
  }
  return async slug => {
    // The sender of a message chose it, and it must not ask for others.
    if (/[,/]/.test(slug)) return { kind: 'ok', value: 'gone' }
    const media = known.get(slug)
    if (media) return { kind: 'ok', value: media }
    if (!waiting) {
      const slugs = new Set<string>()
      waiting = { slugs, answer: gather(slugs) }
    }
    waiting.slugs.add(slug)
    const answer = await waiting.answer
    return answer.kind === 'ok' ? { kind: 'ok', value: answer.value.get(slug) ?? 'gone' } : answer
  }
}

const toPage = ({ data }: WirePage) => ({
  items: usable(data.data, wireGif).flatMap(toItem),
  more: data.has_next ?? data.data.length >= GIFS_A_PAGE,
})

function toItem({ slug, title, file: { sm, md } }: WireGif): readonly GifItem[] {
  const size = md.webp ?? md.gif
  const src = (sm.webp ?? sm.gif)?.url
  const still = sm.jpg?.url
  if (!size || src === undefined || still === undefined) return []
  return [{ id: slug, title: title ?? '', width: size.width, height: size.height, src, still }]
}

function toMedia({ data }: WirePage): ReadonlyMap<string, GifMedia> {
  const media = usable(data.data, wireGif).flatMap(({ slug, file: { md } }): [string, GifMedia][] => {
    const src = (md.webp ?? md.gif)?.url
    const still = md.jpg?.url
    return src === undefined || still === undefined ? [] : [[slug, { src, still }]]
  })
  return new Map(media)
}
