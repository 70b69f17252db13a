import { findLabel } from './find-label.ts'
import { findRow, findSections, rowText } from './find-place.ts'
import { notePrivacy } from './privacy.ts'
import { agentRegistry } from './registry.ts'
import type { AgentEntry, ShownComponent, ShownPart } from './shown-component.ts'
import { surroundingsOf } from './surroundings.ts'

const MISSING = '\0'

/** Whether the component was on the page and is now behind something closed, such as a collapsed section. */
export const isClosedAway = ({ wasShown }: AgentEntry, parts: readonly ShownPart[]): boolean =>
  wasShown && parts.length > 0 && parts.every(({ el }) => surroundingsOf(el).isInClosedContent)

/** Works out anew what the component is called and where it stands. Behind something closed it keeps its names. */
export function nameComponent({ entry, instance, parts }: ShownComponent) {
  notePrivacy(entry, parts, agentRegistry.entries())
  if (isClosedAway(entry, parts)) return
  const isHidden = parts.every(({ el }) => surroundingsOf(el).isHidden)
  const row = findRow(parts)
  entry.label = findLabel(instance, parts) ?? (isHidden ? entry.label : undefined)
  entry.row = row && rowText(row, parts)
  entry.sections = findSections(parts)
  if (entry.key === undefined && isHidden && entry.label === undefined) return
  const { component, label = MISSING, row: text = MISSING, sections } = entry
  agentRegistry.setKey(entry, [component, label, text, sections.join('>')].join('|'))
}
