import { isPrintableKey } from './typeahead.ts'

/** Whoever has written nothing for so long has looked up. */
const LOOKS_UP_MS = 2000
const FIELD = ':read-write, select'
/** Whoever presses one of these knows where the focus is. */
const LEADS = /^(?:Tab|Escape|Arrow|Page|Home|End)/

/**
 * Lets blanks and Enter press nothing after a letter that nobody took, or that a field took before the focus was led away:
 * somebody goes on with a sentence, and believes that the focus is in their field. Who takes a letter prevents its default.
 * Gives the function that ends it.
 */
export function keepPressesMeant(): () => void {
  const stopping = new AbortController()
  const options = { capture: true, signal: stopping.signal }
  let letter: KeyboardEvent | undefined

  const onKey = (event: KeyboardEvent) => {
    const { key, timeStamp } = event
    const [target] = event.composedPath()
    if (LEADS.test(key)) letter = undefined
    else if (key !== ' ' && isPrintableKey(event)) letter = event
    else if (key === ' ' || key === 'Enter') {
      if (!letter || letter.defaultPrevented || timeStamp - letter.timeStamp > LOOKS_UP_MS) return
      if (target instanceof Element && target.matches(FIELD)) return
      event.preventDefault()
      event.stopImmediatePropagation()
    }
  }
  /** Whoever presses Enter again means it, such as after a slip in the name of an item. */
  const onKeyUp = ({ key }: KeyboardEvent) => {
    if (key === 'Enter') letter = undefined
  }
  window.addEventListener('keydown', onKey, options)
  window.addEventListener('keyup', onKeyUp, options)
  window.addEventListener('pointerdown', () => (letter = undefined), options)
  return () => stopping.abort()
}
