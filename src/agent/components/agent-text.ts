import { accessibleName, isNamedByContent } from '#kit/behaviours/accessible-name.ts'
import { nativeLabels } from '#kit/core/input/native-labels.ts'
import { closestComposed, containsComposed } from '#kit/core/input/page.ts'

export const PRIVATE = '[data-agent-hidden], [data-agent-secret]'
/** What shows a value, and what isn't part of the text around it. */
const NO_TEXT = `input, select, textarea, [hidden], [aria-hidden="true"], [popover], ${PRIVATE}`
const NONE: ReadonlySet<Element> = new Set()

/** The text of an element as agents read it, without what is private inside. */
export function agentText(element: Element, leftOut: ReadonlySet<Element> = NONE): string {
  return tidy(textOf(element, leftOut))
}

export const tidy = (text: string) => text.replace(/\s+/g, ' ').trim()

function textOf(element: Element, leftOut: ReadonlySet<Element>): string {
  if (!element.firstElementChild) return element.textContent
  let text = ''
  for (const child of element.childNodes) {
    if (child instanceof Text) text += child.data
    else if (child instanceof Element && !leftOut.has(child) && !child.matches(NO_TEXT)) text += inText(child, leftOut)
  }
  return text
}

function inText(child: Element, leftOut: ReadonlySet<Element>): string {
  const { display } = getComputedStyle(child)
  if (display === 'none') return ''
  const text = textOf(child, leftOut)
  const joins = display === 'inline' || (display.startsWith('inline') && !text.trim())
  return joins ? text : ` ${text} `
}

/** The accessible name, as far as nothing private is in what gives it. */
export function agentName(element: Element): string {
  const naming = namingElements(element)
  if (!naming.some(source => isPrivateSource(source, element))) return accessibleName(element)
  const textFrom = (sources: readonly Element[]) => {
    const readable = sources.filter(source => !closestComposed(source, '[data-agent-hidden]'))
    return tidy(
      readable
        .filter(source => !isForeignSecret(source, element))
        .map(source => agentText(source))
        .join(' '),
    )
  }
  const legend = legendOf(element)
  return (
    textFrom(labelledBy(element)) ||
    tidy(element.getAttribute('aria-label') ?? '') ||
    textFrom(nativeLabels(element)) ||
    (legend && !closestComposed(legend, '[data-agent-secret]') ? textFrom([legend]) : '') ||
    (isNamedByContent(element) ? textFrom([element]) : '')
  )
}

function namingElements(element: Element): readonly Element[] {
  const legend = legendOf(element)
  const sources = [...labelledBy(element), ...nativeLabels(element), ...(legend ? [legend] : [])]
  if (isNamedByContent(element)) sources.push(element)
  return [...sources, ...sources.flatMap(source => (source === element ? [] : labelledBy(source)))]
}

/** The elements that the element's `aria-labelledby` lists. */
export function labelledBy(element: Element): readonly Element[] {
  const ids = element.getAttribute('aria-labelledby')
  const root = ids ? element.getRootNode() : undefined
  if (!ids || !(root instanceof Document || root instanceof DocumentFragment)) return []
  return ids.split(/\s+/).flatMap(id => root.getElementById(id) ?? [])
}

const legendOf = (element: Element): Element | undefined =>
  element.localName === 'fieldset' ? [...element.children].find(child => child.localName === 'legend') : undefined

function isPrivateSource(source: Element, element: Element): boolean {
  return (
    closestComposed(source, '[data-agent-hidden]') !== null ||
    isForeignSecret(source, element) ||
    (source.localName === 'legend' && closestComposed(source, '[data-agent-secret]') !== null) ||
    (source.firstElementChild !== null && source.querySelector(PRIVATE) !== null)
  )
}

/** Whether the text that would name the element is a secret that isn't the element's own. */
function isForeignSecret(source: Element, element: Element): boolean {
  const secret = source === element ? null : closestComposed(source, '[data-agent-secret]')
  return secret !== null && (secret === source || !containsComposed(secret, element))
}
