import { nativeLabels } from '#kit/core/input/native-labels.ts'
import { isAriaHidden } from './modal-state.ts'

/** Roles that elements have without a `role` attribute; the first match counts. */
const IMPLICIT_ROLES = [
  ['button', 'button'],
  ['a[href]', 'link'],
  ['input[type=checkbox][switch]', 'switch'],
  ['input[type=checkbox]', 'checkbox'],
  ['input[type=radio]', 'radio'],
  ['input[type=range]', 'slider'],
  ['dialog', 'dialog'],
  ['h1, h2, h3, h4, h5, h6', 'heading'],
] as const

const NAMED_BY_CONTENT = new Set(
  (
    'button cell checkbox columnheader gridcell heading link menuitem menuitemcheckbox menuitemradio option radio row ' +
    'rowheader switch tab treeitem'
  ).split(' '),
)

const NAMING_CHILDREN = new Map([
  ['fieldset', 'legend'],
  ['svg', 'title'],
])

type LabelsOf = (element: Element) => readonly HTMLElement[]

/**
 * The name that assistive technology gives the element; empty when it has none. The browser searches the whole document
 * for an element's labels, so that who names many of them looks them up otherwise.
 */
export function accessibleName(element: Element, labelsOf: LabelsOf = nativeLabels): string {
  for (const read of SOURCES) {
    const name = read(element, labelsOf).replace(/\s+/g, ' ').trim()
    if (name) return name
  }
  return ''
}

const attribute = (name: string) => (element: Element) => element.getAttribute(name) ?? ''
const ariaLabel = attribute('aria-label')
const title = attribute('title')

const SOURCES: readonly ((element: Element, labelsOf: LabelsOf) => string)[] = [
  element => labelledByText(element),
  ariaLabel,
  (element, labelsOf) =>
    labelsOf(element)
      .map(label => textOf(label))
      .join(' '),
  nativeName,
  element => (isNamedByContent(element) ? textOf(element) : ''),
  title,
]

function labelledByText(element: Element): string {
  const ids = element.getAttribute('aria-labelledby')
  if (!ids) return ''
  const root = element.getRootNode()
  if (!(root instanceof Document || root instanceof DocumentFragment)) return ''
  const labels = ids.split(/\s+/).map(id => root.getElementById(id))
  return labels.map(label => label && (ariaLabel(label).trim() || textOf(label, true))).join(' ')
}

/** What the element's own kind of markup names it by. */
function nativeName(element: Element): string {
  if (element.localName === 'img') return element.getAttribute('alt') ?? ''
  const naming = NAMING_CHILDREN.get(element.localName)
  const child = naming && [...element.children].find(({ localName }) => localName === naming)
  return child ? textOf(child) : ''
}

/** Whether the element's role takes its name from the text inside. */
export const isNamedByContent = (element: Element) => NAMED_BY_CONTENT.has(roleOf(element))

const roleOf = (element: Element) =>
  element.getAttribute('role')?.trim().split(/\s+/)[0] ||
  (IMPLICIT_ROLES.find(([selector]) => element.matches(selector))?.[1] ?? '')

/** The text as it reads on the page. References inside a label that is itself referred to lead no further. */
function textOf(element: Element, isReferenced = false): string {
  if (!element.firstElementChild) return element.textContent
  const isShown = !isHidden(element)
  let text = ''
  for (const child of element.childNodes) {
    if (child instanceof Text) text += child.data
    else if (child instanceof Element && !(isShown && isHidden(child))) text += contribution(child, isReferenced)
  }
  return text
}

function contribution(child: Element, isReferenced: boolean): string {
  if (child.matches('input, select, textarea')) return ''
  const name = (!isReferenced && labelledByText(child).trim()) || ariaLabel(child).trim() || nativeName(child).trim()
  if (name) return ` ${name} `
  if (child.localName === 'svg') return ''
  const content = textOf(child, isReferenced)
  const text = content.trim() || !title(child) ? content : ` ${title(child)} `
  const { display } = getComputedStyle(child)
  const joins = display === 'inline' || (display.startsWith('inline') && !text.trim())
  return joins ? text : ` ${text} `
}

function isHidden(element: Element): boolean {
  if (element.hasAttribute('hidden') || isAriaHidden(element)) return true
  const { display, visibility } = getComputedStyle(element)
  return display === 'none' || visibility === 'hidden'
}
