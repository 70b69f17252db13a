import { isOpen } from './component-state.ts'
import { isClosedAway, nameComponent } from './name-component.ts'
import { inPageOrder } from './page-order.ts'
import { readPage } from './read-page.ts'
import { agentRegistry } from './registry.ts'
import { type AgentEntry, connectedParts, partsInSlot, type ShownComponent } from './shown-component.ts'
import { isVisible } from './visibility.ts'

/** Collect the refs of what is shown, each for one caller of `noteShownRefs`. */
const observers = new Set<Set<string>>()

/** Collects the refs of all components that are listed as shown, until the result is called. */
export function noteShownRefs(refs: Set<string>): () => void {
  observers.add(refs)
  return () => void observers.delete(refs)
}

/** The components that are shown now, in the order of the page. */
export const listShown = (): readonly ShownComponent[] => readPage(list)

function list(): readonly ShownComponent[] {
  const shown: (ShownComponent & { readonly el: Element })[] = []
  for (const entry of fieldsLast(agentRegistry.entries())) {
    const component = mounted(entry)
    if (!component) continue
    const { instance, parts } = component
    const wasClosedAway = isClosedAway(entry, parts)
    nameComponent(component)
    if (entry.isSecret || entry.isOffLimits) agentRegistry.offPage.drop(entry.ref)
    const first = isListed(component) ? parts.find(({ el }) => isVisible(el)) : undefined
    if (first) {
      entry.wasShown = true
      entry.seen = instance.get()
      agentRegistry.offPage.drop(entry.ref)
      shown.push({ entry, instance, parts, el: first.el })
    } else if (wasClosedAway && entry.seen) agentRegistry.noteOffPage(entry, entry.seen)
  }
  const sorted = inPageOrder(withoutOwnTooltips(shown))
  sorted.forEach(({ entry }, index) => {
    entry.listed = index
    for (const refs of observers) refs.add(entry.ref)
  })
  return sorted
}

/** Whether a field is private depends on the components inside it. */
function fieldsLast(entries: Iterable<AgentEntry>): readonly AgentEntry[] {
  const fields: AgentEntry[] = []
  const others: AgentEntry[] = []
  for (const entry of entries) (entry.component === 'field' ? fields : others).push(entry)
  return [...others, ...fields]
}

/** The component of an entry, if it is still there. */
export function mounted(entry: AgentEntry): ShownComponent | undefined {
  const instance = entry.instance.deref()
  if (instance) return { entry, instance, parts: connectedParts(instance) }
  agentRegistry.remove(entry)
  return undefined
}

const isListed = ({ entry, instance, parts }: ShownComponent): boolean =>
  parts.length > 0 && !entry.isOffLimits && entry.declaration.agent?.shown?.(instance.get()) !== false

/** The closed tooltip of a button says nothing that the button doesn't. */
function withoutOwnTooltips<Component extends ShownComponent>(shown: readonly Component[]): readonly Component[] {
  const isClosedTooltip = ({ entry, instance }: Component) => entry.component === 'tooltip' && !isOpen(instance)
  const tooltips = new Set(shown.filter(isClosedTooltip))
  if (tooltips.size === 0) return shown
  const others = new Set(
    shown.flatMap(component => (tooltips.has(component) ? [] : component.parts.map(({ el }) => el))),
  )
  const isOwned = (element: HTMLElement) =>
    others.has(element) || Array.from(element.querySelectorAll<HTMLElement>('[data-slot]')).some(el => others.has(el))
  const isOfOther = ({ parts }: Component) => partsInSlot(parts, 'trigger').some(({ el }) => isOwned(el))
  return shown.filter(component => !tooltips.has(component) || !isOfOther(component))
}
