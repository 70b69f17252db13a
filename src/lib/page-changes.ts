import type { Stop } from './listeners.ts'
import { lastStep } from './steps.ts'

/** Hears of whatever changes on the page before the next key does. */
export function onPageChange(listener: () => void): Stop {
  const observer = new MutationObserver(listener)
  observer.observe(document, { subtree: true, childList: true, attributes: true })
  return () => observer.disconnect()
}

/** Hands over what is found as soon as the page has it, to whoever hasn't gone on by then. */
export function whenThere<Found>(find: () => Found | null | undefined, take: (found: Found) => void): void {
  const step = lastStep()
  const look = () => {
    const found = lastStep() === step ? find() : undefined
    if (found || lastStep() !== step) stop()
    if (found) take(found)
  }
  const stop = onPageChange(look)
  look()
}
