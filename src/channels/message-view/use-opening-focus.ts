import { type RefObject, useEffect } from 'react'
import type { ComposerHandle } from './view-composer.ts'

/** How many frames a dialog that led here may take to close. */
const MAX_FRAMES = 60
const COVERS = '[role=dialog], [role=alertdialog], [role=menu]'
const FIELDS = 'input, textarea, [contenteditable=true]'

/** Whoever opens a conversation can write at once, unless they already write elsewhere. */
export function useOpeningFocus(channelId: string | undefined, composer: RefObject<ComposerHandle | null>): void {
  useEffect(() => {
    let frames = 0
    let next = requestAnimationFrame(function look() {
      const focused = document.activeElement
      if (!focused?.closest(COVERS)) {
        if (!focused?.matches(FIELDS)) composer.current?.focus()
      } else if (frames++ < MAX_FRAMES) {
        next = requestAnimationFrame(look)
      }
    })
    return () => cancelAnimationFrame(next)
  }, [channelId, composer])
}
