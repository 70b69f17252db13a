import { type Inertness, inertWithKeep } from '#kit/behaviours/inert-outside.ts'
import { lockScroll } from '#kit/behaviours/scroll-lock.ts'
import { afterNextFrame } from '#kit/core/state/later.ts'

/** Ends the hold when it is called. */
export type PageHold = (() => void) & {
  /** Spares one more element, until the result is called. */
  readonly keep: (element: HTMLElement) => () => void
}

/** Keeps the page around a modal popup inert and in its place, once the popup has been shown. */
export function holdPage(content: HTMLElement, kept: () => readonly HTMLElement[], onHeld: () => void): PageHold {
  let inertness: Inertness | undefined
  let unlock: (() => void) | undefined
  const cancel = afterNextFrame(() => {
    // The lock measures the page, so it comes before anything is written.
    unlock = lockScroll(content.ownerDocument, content)
    inertness = inertWithKeep(kept())
    onHeld()
  })
  const release = () => {
    cancel()
    inertness?.()
    unlock?.()
  }
  // Until the hold begins there is nothing to spare from it; then `kept` gives all that is open.
  return Object.assign(release, { keep: (element: HTMLElement) => inertness?.keep(element) ?? (() => {}) })
}
