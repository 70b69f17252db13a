import { useSyncExternalStore } from 'react'
import { usePreferences } from '#src/host/preferences/preferences.ts'
import type { MessageGif } from '../gifs/message-gif.ts'
import { GifPart } from '../message-parts/gif-part.tsx'
import { gifPlays } from './gif-plays.ts'

/** A message's GIF, with the pictures that its provider has for it. */
export function PlayedGif({ gif }: { readonly gif: MessageGif }) {
  const { reduceMotion } = usePreferences()
  const played = useSyncExternalStore(gifPlays.subscribe, () => gifPlays.read(gif))
  // Without a wish of their own the system's counts.
  return <GifPart gif={gif} played={played} reduceMotion={reduceMotion || undefined} />
}
