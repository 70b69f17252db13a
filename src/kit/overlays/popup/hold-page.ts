import { type Inertness, inertWithKeep } from '#kit/behaviours/inert-outside.ts'
import { lockScroll } from '#kit/behaviours/scroll-lock.ts'
import { afterNextFrame } from '#kit/core/state/later.ts'

/** Ends the hold when it is called. */
export type PageHold = (() => void) & {
  /** Whether the page is free for now, since the popup isn't rendered. */
  readonly isPaused: () => boolean
  /** Spares one more element, until the result is called. */
  readonly keep: (element: HTMLElement) => () => void
}

/**
 * Keeps the page around a modal popup inert and in its place, once the popup has been shown. While what surrounds the
 * popup is hidden, the page is free: nobody could close the popup.
 */
export function holdPage(content: HTMLElement, kept: () => readonly HTMLElement[], onHeld: () => void): PageHold {
  let inertness: Inertness | undefined
  let unlock: (() => void) | undefined
  let isPaused = false
  const free = () => {
    inertness?.()
    unlock?.()
    inertness = undefined
    unlock = undefined
  }
  const follow = () => {
    isPaused = !content.checkVisibility()
    if (isPaused) return free()
    if (inertness) return
    // The lock measures the page, so it comes before anything is written.
    unlock = lockScroll(content.ownerDocument, content)
    inertness = inertWithKeep(kept())
    onHeld()
  }
  // An element that isn't rendered has no size.
  const resizes = new ResizeObserver(follow)
  const cancel = afterNextFrame(() => {
    resizes.observe(content)
    follow()
  })
  const release = () => {
    cancel()
    resizes.disconnect()
    free()
  }
  return Object.assign(release, {
    isPaused: () => isPaused,
    // While nothing is held there is nothing to spare from it; then `kept` gives all that is open.
    keep: (element: HTMLElement) => inertness?.keep(element) ?? (() => {}),
  })
}
