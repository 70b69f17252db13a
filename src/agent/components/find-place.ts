import { nativeLabels } from '#kit/core/input/native-labels.ts'
import { agentName, labelledBy, PRIVATE } from './agent-text.ts'
import { lookOnce } from './read-page.ts'
import { partsInSlot, type ShownPart } from './shown-component.ts'
import { surroundingsOf } from './surroundings.ts'

const ROW_LENGTH = 200
const SECTION_LENGTH = 80
const NOT_IN_ROW_TEXT = `input, select, textarea, [hidden], [popover], ${PRIVATE}`

/** The list or table row that the component stands in, unless it is a header or holds the row itself. */
export function findRow(parts: readonly ShownPart[]): Element | undefined {
  const triggers = partsInSlot(parts, 'trigger')
  const isShared = triggers.some(({ key }) => key !== triggers[0]?.key)
  const open = triggers.filter(({ el }) => el.hasAttribute('data-open'))
  const candidates = isShared ? (open.length > 0 ? open : triggers) : [mainPart(parts)]
  const rows = new Set(candidates.map(part => part && surroundingsOf(part.el).row))
  const [row] = rows
  if (!row || rows.size > 1 || isHeaderRow(row) || parts.some(({ el }) => el.contains(row))) return undefined
  return row
}

const mainPart = (parts: readonly ShownPart[]) =>
  parts.find(({ slot }) => slot === 'trigger' || slot === 'root') ?? parts[0]

const isHeaderRow = (row: Element) =>
  row.closest('thead') !== null ||
  (row.childElementCount > 0 && [...row.children].every(cell => cell.matches('th, [role="columnheader"]')))

/** What else the row says: its text without that of the component. */
export function rowText(row: Element, parts: readonly ShownPart[]): string | undefined {
  const own = parts.flatMap(({ el }) => [el, ...nativeLabels(el), ...labelledBy(el).filter(isLabel)])
  const others = textsOf(row).filter(text => !own.some(element => element.contains(text)))
  return (
    others
      .map(({ data }) => data.trim())
      .join(' ')
      .slice(0, ROW_LENGTH) || undefined
  )
}

const isLabel = (element: Element) => element.localName === 'label'

const textsOf = lookOnce((row: Element): readonly Text[] => (surroundingsOf(row).isSecret ? [] : textsIn(row)))

const textsIn = (element: Element): readonly Text[] =>
  [...element.childNodes].flatMap(child => {
    if (child instanceof Text) return child.data.trim() ? child : []
    return child instanceof Element && !child.matches(NOT_IN_ROW_TEXT) ? textsIn(child) : []
  })

/** The names of the sections around the component, the outermost first. */
export function findSections(parts: readonly ShownPart[]): readonly string[] {
  const part = mainPart(parts)
  const sections = part ? surroundingsOf(part.el).sections : []
  return sections
    .filter(section => !parts.some(({ el }) => el === section))
    .flatMap(section => sectionName(section) || [])
}

const sectionName = lookOnce((section: Element) => agentName(section).slice(0, SECTION_LENGTH))
