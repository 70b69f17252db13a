import type { MessageGif } from './message-gif.ts'

export type GifProviderId = MessageGif['provider']

/** One result of a search. */
export type GifItem = {
  /** The provider's own. */
  readonly id: string
  /** Empty when the provider gives none. */
  readonly title: string
  readonly width: number
  readonly height: number
  /** A small picture that moves, and one that doesn't. */
  readonly src: string
  readonly still: string
}
export type GifPage = { readonly items: readonly GifItem[]; readonly more: boolean }

/** The pictures of a GIF that a message carries; `gone` when the provider no longer has it. */
export type GifMedia = { readonly src: string; readonly still: string }
export type PlayedGif = GifMedia | 'gone'

export type GifAnswer<Value> =
  | { readonly kind: 'ok'; readonly value: Value }
  /** The provider takes no more requests for now, until `backAt` if it said so. */
  | { readonly kind: 'limit'; readonly backAt?: number }
  | { readonly kind: 'unreachable' }

/** A service that finds GIFs. Pages count from 0; an aborted request throws. */
export type GifProvider = {
  readonly id: GifProviderId
  readonly placeholder: string
  readonly search: (word: string, page: number, signal?: AbortSignal) => Promise<GifAnswer<GifPage>>
  readonly popular: (page: number, signal?: AbortSignal) => Promise<GifAnswer<GifPage>>
  readonly play: (id: string) => Promise<GifAnswer<PlayedGif>>
}

export const unreachable = { kind: 'unreachable' } as const

/** How many GIFs a page has. */
export const GIFS_A_PAGE = 24
