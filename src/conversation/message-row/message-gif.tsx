import { useSyncExternalStore } from 'react'
import type { MessageGif } from '../gifs/message-gif.ts'
import { GifPart } from '../message-parts/gif-part.tsx'
import { gifPlays } from './gif-plays.ts'

/** A message's GIF, with the pictures that its provider has for it. */
export const PlayedGif = ({ gif }: { readonly gif: MessageGif }) => (
  <GifPart gif={gif} played={useSyncExternalStore(gifPlays.subscribe, () => gifPlays.read(gif))} />
)
