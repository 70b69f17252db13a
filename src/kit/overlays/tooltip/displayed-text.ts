const HIDDEN = '[hidden], [aria-hidden="true"]'

/** The text that the element shows, with spaces where its parts stand apart. */
export const displayedText = (element: Element): string => tidy(textOf(element, child => !child.matches(HIDDEN)))

const wholeText = (element: Element): string => tidy(textOf(element, () => true))

const tidy = (text: string) => text.replace(/\s+/g, ' ').trim()

function textOf(element: Element, counts: (child: Element) => boolean): string {
  let text = ''
  for (const child of element.childNodes) {
    if (child instanceof Text) text += child.data
    else if (child instanceof Element && counts(child)) text += spaced(child, textOf(child, counts))
  }
  return text
}

function spaced(element: Element, text: string): string {
  const { display } = getComputedStyle(element)
  const joins = display === 'inline' || (display.startsWith('inline') && !text.trim())
  return joins ? text : ` ${text} `
}

/**
 * Keeps what screen readers read of the element to what it shows: an element that is referred to speaks its hidden
 * parts too, unless it has a label. One that the page gave stays.
 */
export function syncAccessibleLabel(element: HTMLElement): () => void {
  let written: string | null = null
  const write = (label: string | null) => {
    if (label === written || element.getAttribute('aria-label') !== written) return
    written = label
    if (label === null) element.removeAttribute('aria-label')
    else element.setAttribute('aria-label', label)
  }
  const check = () => {
    const text = element.querySelector(HIDDEN) ? displayedText(element) : null
    write(text === null || text === wholeText(element) ? null : text)
  }
  const observer = new MutationObserver(records => {
    if (records.some(({ type, target }) => type !== 'attributes' || target !== element)) check()
  })
  check()
  observer.observe(element, {
    subtree: true,
    childList: true,
    characterData: true,
    attributeFilter: ['hidden', 'aria-hidden'],
  })
  return () => {
    observer.disconnect()
    write(null)
  }
}
