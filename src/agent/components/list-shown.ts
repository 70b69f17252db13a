import { isClosedAway, nameComponent } from './name-component.ts'
import { inPageOrder } from './page-order.ts'
import { readPage } from './read-page.ts'
import { agentRegistry } from './registry.ts'
import { type AgentEntry, connectedParts, type ShownComponent } from './shown-component.ts'
import { isVisible } from './visibility.ts'

/** Who wants to know what has been on the page meanwhile. */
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
  // A copy: an entry that takes over a ref changes its place.
  for (const entry of fieldsLast([...agentRegistry.entries()])) {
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
      shown.push({ ...component, el: first.el })
    } else if (wasClosedAway && entry.seen) agentRegistry.noteOffPage(entry, entry.seen)
  }
  const sorted = inPageOrder(shown)
  sorted.forEach(({ entry }, index) => {
    entry.listed = index
    for (const refs of observers) refs.add(entry.ref)
  })
  return sorted
}

/** Whether a field is private depends on the components inside it. */
const fieldsLast = (entries: readonly AgentEntry[]) => [
  ...entries.filter(({ component }) => component !== 'field'),
  ...entries.filter(({ component }) => component === 'field'),
]

/** The component of an entry, if it is still there. */
export function mounted(entry: AgentEntry): ShownComponent | undefined {
  const instance = entry.instance.deref()
  if (instance) return { entry, instance, parts: connectedParts(instance) }
  agentRegistry.remove(entry)
  return undefined
}

const isListed = ({ entry, instance, parts }: ShownComponent): boolean =>
  parts.length > 0 && !entry.isOffLimits && entry.declaration.agent?.shown?.(instance.get()) !== false
