import { accessibleName, isNamedByContent } from '#kit/behaviours/accessible-name.ts'
import { isAriaHidden } from '#kit/behaviours/modal-state.ts'
import { closestComposed, containsComposed } from '#kit/core/input/page.ts'
import { lookOnce } from './read-page.ts'
import { surroundingsOf } from './surroundings.ts'

export const PRIVATE = '[data-agent-hidden], [data-agent-secret]'
/** What shows a value, and what isn't part of the text around it. */
const NO_TEXT = `input, select, textarea, [hidden], [popover], ${PRIVATE}`
const NONE: ReadonlySet<Element> = new Set()

/** The text of an element as agents read it, without what is private inside. */
export function agentText(element: Element, leftOut: ReadonlySet<Element> = NONE): string {
  return isMarkedSecret(element) ? '' : tidy(textOf(element, leftOut))
}

const isMarkedSecret = (element: Element) => element.hasAttribute('data-agent-secret')

export const tidy = (text: string) => text.replace(/\s+/g, ' ').trim()

function textOf(element: Element, leftOut: ReadonlySet<Element>): string {
  if (!element.firstElementChild) return element.textContent
  let text = ''
  for (const child of element.childNodes) {
    if (child instanceof Text) text += child.data
    else if (child instanceof Element && !leftOut.has(child) && hasText(child)) text += inText(child, leftOut)
  }
  return text
}

const hasText = (element: Element) => !element.matches(NO_TEXT) && !isAriaHidden(element)

function inText(child: Element, leftOut: ReadonlySet<Element>): string {
  const { display } = getComputedStyle(child)
  if (display === 'none') return ''
  const text = textOf(child, leftOut)
  const joins = display === 'inline' || (display.startsWith('inline') && !text.trim())
  return joins ? text : ` ${text} `
}

/** The accessible name, as far as nothing private is in what gives it. */
export function agentName(element: Element): string {
  if (isNamedByItself(element)) return accessibleName(element, labelsOf)
  const naming = namingElements(element)
  if (!naming.some(source => isPrivateSource(source, element))) return accessibleName(element, labelsOf)
  const isReadable = (source: Element) => !surroundingsOf(source).isOffLimits && !isForeignSecret(source, element)
  const textFrom = (sources: readonly Element[]) => tidy(sources.filter(isReadable).map(ownText).join(' '))
  const legend = legendOf(element)
  return (
    textFrom(labelledBy(element)) ||
    tidy(element.getAttribute('aria-label') ?? '') ||
    textFrom(labelsOf(element)) ||
    (legend && !surroundingsOf(legend).isSecret ? textFrom([legend]) : '') ||
    (isNamedByContent(element) ? textFrom([element]) : '')
  )
}

const ownText = (element: Element) => agentText(element)

/** Most buttons are: nothing else has to be looked at then. */
const isNamedByItself = (element: Element) =>
  !element.hasAttribute('aria-labelledby') &&
  element.localName !== 'fieldset' &&
  labelsOf(element).length === 0 &&
  !surroundingsOf(element).isOffLimits &&
  !isMarkedSecret(element) &&
  (element.firstElementChild === null || element.querySelector(PRIVATE) === null)

function namingElements(element: Element): readonly Element[] {
  const legend = legendOf(element)
  const sources = [...labelledBy(element), ...labelsOf(element), ...(legend ? [legend] : [])]
  if (isNamedByContent(element)) sources.push(element)
  return [...sources, ...sources.flatMap(source => (source === element ? [] : labelledBy(source)))]
}

/** The labels that the browser ties to the element. */
function labelsOf(element: Element): readonly HTMLElement[] {
  const root = 'labels' in element ? element.getRootNode() : undefined
  return root instanceof Document || root instanceof DocumentFragment ? (labelsIn(root).get(element) ?? []) : []
}

const labelsIn = lookOnce((root: Document | DocumentFragment) =>
  Map.groupBy<Element | null, HTMLLabelElement>(root.querySelectorAll('label'), ({ control }) => control),
)

/** The elements that the element's `aria-labelledby` lists. */
export const labelledBy = (element: Element): readonly Element[] => referredBy(element, 'aria-labelledby')
export const describedBy = (element: Element): readonly Element[] => referredBy(element, 'aria-describedby')

function referredBy(element: Element, attribute: string): readonly Element[] {
  const ids = element.getAttribute(attribute)
  const root = ids ? element.getRootNode() : undefined
  if (!ids || !(root instanceof Document || root instanceof DocumentFragment)) return []
  return ids.split(/\s+/).flatMap(id => root.getElementById(id) ?? [])
}

const legendOf = (element: Element): Element | undefined =>
  element.localName === 'fieldset' ? [...element.children].find(child => child.localName === 'legend') : undefined

function isPrivateSource(source: Element, element: Element): boolean {
  return (
    surroundingsOf(source).isOffLimits ||
    isForeignSecret(source, element) ||
    (source === element && isMarkedSecret(source)) ||
    (source.localName === 'legend' && surroundingsOf(source).isSecret) ||
    (source.firstElementChild !== null && source.querySelector(PRIVATE) !== null)
  )
}

/** Whether the text that would name the element is a secret that isn't the element's own. */
function isForeignSecret(source: Element, element: Element): boolean {
  if (source === element || !surroundingsOf(source).isSecret) return false
  const secret = closestComposed(source, '[data-agent-secret]')
  return secret !== null && (secret === source || !containsComposed(secret, element))
}
