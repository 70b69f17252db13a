import { closestComposed } from '#kit/core/input/page.ts'
import { componentElement, componentElements } from '#kit/core/state/watch-changes.ts'
import { DIALOG } from '#src/lib/wait-here.ts'
import type { AgentRecord } from '../components/component-record.ts'
import type { FollowUiEntry } from './follow-messages.ts'

type Key = FollowUiEntry['key']

const kinds = (names: string): ReadonlySet<string> => new Set(names.split(' '))

const SKIPPED = kinds('tooltip toast more closed')
export const OVERLAYS = kinds('dialog popover menu collapsible hover-card select combobox')
const TEXTS = kinds('input textarea number-input')
/** Which components have which state to share. */
const KINDS: Readonly<Record<Key, ReadonlySet<string>>> = {
  layout: kinds('resizable'),
  value: kinds(
    'tabs segmented-control select combobox autocomplete listbox radio radio-group accordion slider toggle ' +
      'toggle-group pagination carousel tree input textarea number-input',
  ),
  open: OVERLAYS,
  checked: kinds('switch checkbox'),
  pressed: kinds('toggle'),
}
export const SHARED_KEYS = Object.keys(KINDS) as readonly Key[]

export const isSharedKey = (key: string): key is Key => Object.hasOwn(KINDS, key)
export const hasKey = (component: string, key: Key): boolean => KINDS[key].has(component)
export const isSkipped = (component: string): boolean => SKIPPED.has(component)
export const isText = (component: string): boolean => TEXTS.has(component)

const STAYS_HERE = '[data-agent-hidden], [data-follow-ignore], [data-agent-secret]'

/** Whether an element belongs to what leaders don't show and followers don't take over. */
export const staysHere = (element: Element): boolean => closestComposed(element, STAYS_HERE) !== null

/** What somebody writes here is theirs until they send it, unless they search. */
const SENT_LATER = `form, [data-writes-to], ${DIALOG}`
const isWritten = (element: Element): boolean =>
  closestComposed(element, SENT_LATER) !== null &&
  !element.matches('[type=search]') &&
  element.querySelector('[type=search]') === null

/** Whether follow mode has to leave the component alone. */
export function isHiddenFromFollow({ ref, component }: Pick<AgentRecord, 'ref' | 'component'>): boolean {
  return componentElements(ref).some(
    element => !element.isConnected || staysHere(element) || (isText(component) && isWritten(element)),
  )
}

/** What overlays were called while they were closed: open, many are called after what they show. */
const closedLabels = new Map<string, string>()

export function rememberClosedLabel({ ref, component, open, label }: AgentRecord): void {
  if (OVERLAYS.has(component) && open !== true && label) closedLabels.set(ref, label)
}

type Named = Pick<AgentRecord, 'ref' | 'component' | 'label' | 'row' | 'section'>

/** By what followers recognise the component on their own page. */
export function identityOf({ ref, component, label, section, ...place }: Named) {
  const row = rowOf({ ref, ...place })
  const other = OVERLAYS.has(component) ? (closedLabels.get(ref) ?? openerLabel(ref)) : undefined
  return {
    component,
    ...(label && { label }),
    ...(other && other !== label && { altLabel: other }),
    ...(section && { section }),
    ...(row && { row }),
  }
}

/** What tells the component from others of the same name: what its row says, or the message that it belongs to. */
export function rowOf({ ref, row }: Pick<AgentRecord, 'ref' | 'row'>): string | undefined {
  if (row) return row
  const element = openerOf(ref) ?? componentElement(ref)
  return element && closestComposed(element, '[id^="message-"]')?.id
}

function openerLabel(ref: string): string | undefined {
  const opener = openerOf(ref)
  return opener?.getAttribute('aria-label') || opener?.textContent.trim() || undefined
}

/** The control that opens the overlay. */
function openerOf(ref: string): Element | undefined {
  const element = componentElement(ref)
  const ids = [element?.id, element?.nextElementSibling?.id].filter(id => id)
  const openers = ids.map(id => document.querySelector(`[aria-controls="${CSS.escape(id ?? '')}"]`))
  return openers.find(found => found !== null) ?? undefined
}
