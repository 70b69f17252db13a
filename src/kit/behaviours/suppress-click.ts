/** A finger's click comes in a task of its own, some milliseconds after the release. */
const CLICK_WITHIN_MS = 50
/** What browsers give clicks by the keyboard and by scripts. */
const NO_POINTER = -1

/**
 * Swallows the click that the release of a pointer brings: of the release that is being handled, or, with
 * `untilRelease`, of the one still to come.
 */
export function suppressClick(document: Document, untilRelease = false, pointerId?: number) {
  const listening = new AbortController()
  const { signal } = listening
  const capture = { capture: true, signal }
  const isOurs = (event: Event) => {
    if (!('pointerId' in event)) return true
    return pointerId === undefined ? event.pointerId !== NO_POINTER : event.pointerId === pointerId
  }
  const swallow = (event: Event) => {
    if (!isOurs(event)) return
    event.preventDefault()
    event.stopPropagation()
    listening.abort()
  }
  const endSoon = () => setTimeout(() => listening.abort(), CLICK_WITHIN_MS)
  const onRelease = (event: Event) => {
    if (isOurs(event)) endSoon()
  }

  document.addEventListener('click', swallow, capture)
  document.addEventListener('auxclick', swallow, capture)
  document.addEventListener('pointerdown', event => isOurs(event) && listening.abort(), capture)
  if (!untilRelease) return void endSoon()
  document.addEventListener('pointerup', onRelease, capture)
  document.addEventListener('pointercancel', onRelease, capture)
}
