import type { GifSettings } from '../gif-settings.ts'

export const testGifSettings: GifSettings = {
  giphyKey: 'g'.repeat(32),
  giphyHost: 'https://giphy.test',
  giphyMediaHost: 'https://media.giphy.test',
  klipyKey: 'k'.repeat(64),
  klipyHost: 'https://klipy.test',
}

type Gif = { readonly id: string; readonly title?: string; readonly width?: number; readonly height?: number }
type Answer = () => Response | Promise<Response>

const PER_PAGE = 24

/** Both GIF services with these GIFs, in the place of `fetch`. */
export function gifServices(gifs: readonly Gif[]) {
  const requests: URL[] = []
  const faults: Answer[] = []
  const find = ({ searchParams }: URL) => {
    const word = searchParams.get('q')?.toLowerCase() ?? ''
    return gifs.filter(({ title = '' }) => title.toLowerCase().includes(word))
  }
  const answer = (url: URL) => {
    const { pathname, searchParams } = url
    if (pathname.startsWith('/v1/')) {
      const found = find(url)
      const offset = Number(searchParams.get('offset'))
      const data = found.slice(offset, offset + PER_PAGE).map(toGiphy)
      return { data, pagination: { total_count: found.length, count: data.length, offset } }
    }
    if (pathname.endsWith('/items')) {
      const slugs = searchParams.get('slugs')?.split(',') ?? []
      return { data: { data: gifs.filter(({ id }) => slugs.includes(id)).map(toKlipy) } }
    }
    const start = (Number(searchParams.get('page')) - 1) * PER_PAGE
    const found = find(url)
    return {
      data: { data: found.slice(start, start + PER_PAGE).map(toKlipy), has_next: found.length > start + PER_PAGE },
    }
  }
  return {
    /** What was asked, as path and query. */
    requests: () => requests.map(({ pathname, search }) => pathname + decodeURIComponent(search)),
    /** The next request gets this. */
    failOnce: (fault: Answer) => void faults.push(fault),
    fetch: async (address: string, { signal }: RequestInit = {}): Promise<Response> => {
      const url = new URL(address)
      requests.push(url)
      const given = faults.shift()
      const response = given ? await given() : Response.json(answer(url))
      signal?.throwIfAborted()
      return response
    },
  }
}

const drawing = ({ id, width = 200, height = 100 }: Gif, look: string) => {
  const hue = Array.from(id).reduce((sum, char) => sum + char.charCodeAt(0) * 37, 0) % 360
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width || 100} ${height || 100}"><rect width="100%" height="100%" fill="hsl(${hue} 60% ${look === 'still' ? 45 : 60}%)"/></svg>`
  return `data:image/svg+xml,${encodeURIComponent(svg)}#${look}`
}
const sized = (gif: Gif, look = 'moving') => ({
  url: drawing(gif, look),
  width: String(gif.width ?? 200),
  height: String(gif.height ?? 100),
})

const toGiphy = (gif: Gif) => ({
  id: gif.id,
  title: gif.title,
  images: { fixed_width: sized(gif), fixed_width_still: sized(gif, 'still'), original: sized(gif) },
})
const toKlipy = (gif: Gif) => {
  const pictures = { webp: sized(gif), jpg: sized(gif, 'still') }
  return { slug: gif.id, title: gif.title, file: { sm: pictures, md: pictures } }
}
