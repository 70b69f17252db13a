import { cutText } from '#src/lib/cut-text.ts'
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

const isHeaderRow = lookOnce(
  (row: Element) =>
    row.closest('thead') !== null ||
    (row.childElementCount > 0 && Array.from(row.children).every(cell => cell.matches('th, [role="columnheader"]'))),
)

type RowText = { readonly text: string; readonly holder: Element; readonly label: HTMLLabelElement | null }

/** What else the row says: its text without that of the component. */
export function rowText(row: Element, parts: readonly ShownPart[]): string | undefined {
  let text = ''
  for (const piece of textsOf(row)) {
    if (!parts.some(({ el }) => isTextOf(piece, el))) text += text ? ` ${piece.text}` : piece.text
    if (text.length >= ROW_LENGTH) break
  }
  return cutText(text, ROW_LENGTH) || undefined
}

const isTextOf = ({ holder, label }: RowText, element: HTMLElement) =>
  element.contains(holder) || (label !== null && (label.control === element || labelledBy(element).includes(label)))

const textsOf = lookOnce((row: Element): readonly RowText[] => {
  const texts: RowText[] = []
  if (!surroundingsOf(row).isSecret) collectTexts(row, texts)
  return texts
})

function collectTexts(holder: Element, texts: RowText[]) {
  for (let child = holder.firstChild; child; child = child.nextSibling) {
    if (child instanceof Text) {
      const text = child.data.trim()
      if (text) texts.push({ text, holder, label: holder.closest('label') })
    } else if (child instanceof Element && !child.matches(NOT_IN_ROW_TEXT)) collectTexts(child, texts)
  }
}

/** The names of the sections around the component, the outermost first. */
export function findSections(parts: readonly ShownPart[]): readonly string[] {
  const part = mainPart(parts)
  const sections = part ? surroundingsOf(part.el).sections : []
  return sections
    .filter(section => !parts.some(({ el }) => el === section))
    .flatMap(section => sectionName(section) || [])
}

const sectionName = lookOnce((section: Element) => cutText(agentName(section), SECTION_LENGTH))
