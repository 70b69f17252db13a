import { type RefObject, useEffect } from 'react'
import { writeAhead } from '#src/host/drafts/write-ahead.ts'
import { isLedAway } from '#src/navigation/led-away.ts'

type Focusable = { readonly focus: () => void }

/** How many frames a dialog that led here may take to close. */
const MAX_FRAMES = 60
const COVERS = '[role=dialog], [role=alertdialog], [role=menu]'
const FIELDS = 'input, textarea, [contenteditable=true]'

/** Whoever opens a conversation can write at once, unless they already write elsewhere or never meant to come. */
export function useOpeningFocus(channelId: string | undefined, composer: RefObject<Focusable | null>): void {
  useEffect(() => {
    let frames = 0
    const settle = channelId === undefined ? () => {} : writeAhead(channelId)
    let next = requestAnimationFrame(function look() {
      const focused = document.activeElement
      if (focused?.closest(COVERS) && frames++ < MAX_FRAMES) {
        next = requestAnimationFrame(look)
      } else if (!composer.current || focused?.closest(COVERS) || focused?.matches(FIELDS) || isLedAway()) {
        settle()
      } else {
        window.addEventListener('focusin', settle, { once: true })
        composer.current.focus()
      }
    })
    return () => {
      cancelAnimationFrame(next)
      settle()
    }
  }, [channelId, composer])
}
