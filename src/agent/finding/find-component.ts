import { cutText } from '#src/lib/cut-text.ts'
import { allowsAction } from '../components/component-interface.ts'
import { type AgentRecord, componentRecord } from '../components/component-record.ts'
import { isOpen } from '../components/component-state.ts'
import { buttonText, componentButtons, mainButton, pressableRoot } from '../components/page-buttons.ts'
import { readPage } from '../components/read-page.ts'
import { recordItems } from '../components/record-items.ts'
import { agentRegistry } from '../components/registry.ts'
import { nameOf, partsInSlot, type ShownComponent } from '../components/shown-component.ts'
import { isCovered } from '../components/visibility.ts'
import { AgentError, NotFoundError } from './agent-error.ts'
import { holdsWords, isSameName, itemsNamed } from './words.ts'

/** What is to be done with the component, which may tell two of the same name apart. */
export type Purpose = { readonly action?: string; readonly pressText?: string }

const ROW_LENGTH = 80
const MAX_LABELS = 30

/** Finds the one component that the name means: by its ref, its label and row, an item that it holds, or its kind. */
export const findComponent = (name: string, candidates: readonly ShownComponent[], purpose: Purpose = {}) =>
  readPage(() => find(name, candidates, purpose))

function find(name: string, candidates: readonly ShownComponent[], purpose: Purpose): ShownComponent {
  const known = candidates.find(({ entry }) => entry.ref === name)
  if (known) return known
  for (const tier of TIERS) {
    const named = candidates.filter(component => tier(component, name))
    if (named.length === 0) continue
    // While a dialog is open, a name means something in it, not behind it.
    const inFront = named.length > 1 ? named.filter(component => !isCovered(component)) : []
    const matching = inFront.length > 0 ? inFront : named
    const meant = matching.length === 1 ? matching[0] : tellApart(matching, name, purpose)
    if (meant) return meant
    throw ambiguous(name, matching)
  }
  if (Array.from(agentRegistry.entries()).some(entry => entry.isOffLimits && isCalled(entry, name)))
    throw new AgentError(`"${name}" isn't available to agents here. Ask the person.`)
  throw notOnPage(name, candidates)
}

type Named = { readonly label: string | undefined; readonly row: string | undefined }

const isCalled = ({ label = '', row = '' }: Named, name: string) =>
  isSameName(label, name) || holdsWords(`${label} ${row}`, name)

export const isKind = (component: string, word: string) =>
  isSameName(component, word) || component.endsWith(`-${word.trim().toLowerCase()}`)

const TIERS: readonly ((component: ShownComponent, name: string) => boolean)[] = [
  ({ entry }, name) => isCalled(entry, name),
  (component, name) => itemsNamed(recordItems(component).items, name).length > 0,
  ({ entry }, name) => isKind(entry.component, name),
]

function tellApart(
  matching: readonly ShownComponent[],
  name: string,
  { action, pressText }: Purpose,
): ShownComponent | undefined {
  const accepting = action ? matching.filter(component => accepts(component, action)) : []
  // A context menu, for one, takes only the text of something in it.
  const direct = action === 'press' && pressText === undefined ? accepting.filter(mainButton) : accepting
  // What is disabled may still be what an agent has to hear of.
  const buttons = action === 'press' ? matching.filter(({ parts }) => pressableRoot(parts)) : []
  const left = [direct, buttons, accepting].find(list => list.length > 0) ?? matching
  if (left.length === 1) return left[0]

  const equal = left.filter(({ entry }) => isSameName(entry.label, name))
  const open = left.filter(({ instance }) => isOpen(instance))
  if (open.length === 1 && (equal.length === 0 || equal.length === left.length)) return open[0]

  const ofTrigger = action === 'press' ? triggerOrOwner(left, name, pressText) : undefined
  if (ofTrigger) return ofTrigger

  const only = equal.length === 1 ? equal[0] : undefined
  const saying = pressText && action === 'press' ? left.filter(component => rootSays(component, pressText)) : []
  return saying.length === 1 ? saying[0] : only
}

const accepts = (component: ShownComponent, action: string) =>
  allowsAction(component.instance, action) || componentRecord(component).actions.includes(action)

/**
 * A button may open a menu or a dialog, or lie where a right click does: without a text, or by its own, the button itself
 * is meant.
 */
function triggerOrOwner(
  components: readonly ShownComponent[],
  name: string,
  pressText = '',
): ShownComponent | undefined {
  const buttons = components.filter(({ parts }) => pressableRoot(parts))
  const [button] = buttons
  const root = button && pressableRoot(button.parts)
  if (buttons.length !== 1 || !root) return undefined
  const owners = components.filter(component => component !== button)
  const isTrigger = ({ parts }: ShownComponent) => {
    const triggers = partsInSlot(parts, 'trigger')
    const isArea = partsInSlot(parts, 'context-trigger').some(({ el }) => el.contains(root))
    return isArea || (triggers.length === 1 && triggers[0]?.el === root)
  }
  if (!owners.every(isTrigger)) return undefined
  if (!pressText || isSameName(buttonText(root), pressText)) return button
  const called = owners.length > 1 ? owners.filter(({ entry }) => isSameName(entry.label, name)) : owners
  return called.length === 1 ? called[0] : undefined
}

function rootSays({ parts }: ShownComponent, text: string): boolean {
  const root = pressableRoot(parts)
  return root !== undefined && holdsWords(buttonText(root), text)
}

function ambiguous(name: string, matching: readonly ShownComponent[]) {
  const list = matching.map(({ entry: { ref, label, row, sections } }) => {
    const names = [ref, label, row && `(${cutText(row, ROW_LENGTH)})`].filter(Boolean).join(' ')
    return sections.length > 0 ? `${names} (in ${sections.at(-1)})` : names
  })
  const section = matching.find(({ entry }) => entry.sections.length > 0)?.entry.sections.at(-1)
  const byPlace = section ? `, or put its section first, like "${section} > ${name}"` : ''
  return new AgentError(
    `"${name}" names ${matching.length} components: ${list.join(', ')}. Use a ref${byPlace}. ` +
      `A page tells them apart with a word in one label the other lacks, like a verb or the row's name.`,
  )
}

function notOnPage(name: string, candidates: readonly ShownComponent[]): NotFoundError {
  const labels = [...new Set(candidates.flatMap(({ entry }) => entry.label ?? []))].slice(0, MAX_LABELS)
  const begin = `No component "${name}" on the page. Its labels: ${labels.join(', ') || 'none'}.`
  const hints = candidates.flatMap(component => closedItems(component) ?? [])
  const behind =
    hints.length > 0 ? ` It may be behind one of these, which a step can open first: ${hints.join('; ')}.` : ''
  const above = candidates.some(isCovered) ? coveringNote(candidates) : ''
  return new NotFoundError(begin + behind + above, begin + above)
}

/** What a component such as tabs could show besides what it shows now. */
function closedItems(component: ShownComponent): string | undefined {
  const { entry } = component
  if (!entry.declaration.agent?.reveals) return undefined
  const others = otherItems(componentRecord(component))
  if (others.length === 0) return undefined
  return `${nameOf(entry)} (${entry.ref}): ${others.map(({ label }) => label).join(', ')}`
}

/** The items that aren't the component's value. */
export function otherItems({ items = [], value }: AgentRecord) {
  const current = new Set<unknown>(Array.isArray(value) ? value : [value])
  return items.filter(item => !current.has(item.value))
}

function coveringNote(candidates: readonly ShownComponent[]): string {
  const open = topmostOpen(candidates)
  if (!open) return ''
  const buttons = componentButtons(open).map(buttonText)
  const withButtons = buttons.length > 0 ? `, with the buttons ${buttons.join(', ')}` : ''
  return (
    ` ${nameOf(open.entry)} (${open.entry.ref}) is open over the rest of the page${withButtons}: ` +
    `finish it or close it before a step on what it covers.`
  )
}

export const topmostOpen = (components: readonly ShownComponent[]): ShownComponent | undefined =>
  components.findLast(component => isOpen(component.instance) && !isCovered(component))
