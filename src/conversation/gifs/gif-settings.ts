/** Where GIFs are searched. A provider without a key is switched off. */
export type GifSettings = {
  readonly giphyKey: string
  readonly giphyHost: string
  readonly giphyMediaHost: string
  readonly klipyKey: string
  readonly klipyHost: string
}

const { VITE_GIPHY_KEY, VITE_GIPHY_HOST, VITE_GIPHY_MEDIA_HOST, VITE_KLIPY_KEY, VITE_KLIPY_HOST } = import.meta.env

/** Given when the pages are built: whoever loads them can read the keys. */
export const gifSettings: GifSettings = {
  giphyKey: VITE_GIPHY_KEY ?? '',
  giphyHost: VITE_GIPHY_HOST ?? 'https://api.giphy.com',
  giphyMediaHost: VITE_GIPHY_MEDIA_HOST ?? 'https://media.giphy.com',
  klipyKey: VITE_KLIPY_KEY ?? '',
  klipyHost: VITE_KLIPY_HOST ?? 'https://api.klipy.com',
}

/** Without any key, nothing offers GIFs. */
export const hasGifs = Boolean(gifSettings.giphyKey || gifSettings.klipyKey)
