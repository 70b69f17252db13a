import type { ViewComponent } from './view-components.ts'

const MOST_ANCESTORS = 12

/** Whether every component can be reached from the root, and none from itself. */
export function referenceIssues(components: readonly ViewComponent[]): readonly string[] {
  const issues: string[] = []
  const reached = new Set<string>()
  const known = new Map(components.map(component => [component.id, component]))
  const visit = (id: string, ancestors: readonly string[]) => {
    if (ancestors.includes(id) || ancestors.length > MOST_ANCESTORS) {
      issues.push('Component references must not cycle or exceed 12 levels.')
      return
    }
    const component = known.get(id)
    if (!component) {
      issues.push(`Unknown component ${id}.`)
      return
    }
    if (reached.has(id)) return
    reached.add(id)
    for (const child of childrenOf(component)) visit(child, [...ancestors, id])
  }
  visit('root', [])
  const lost = components.filter(({ id }) => !reached.has(id)).map(({ id }) => id)
  if (lost.length > 0) {
    issues.push(
      `Components not connected to root: ${lost.join(', ')}. Add their IDs to a reachable layout component’s children, or remove unused components.`,
    )
  }
  return issues
}

const childrenOf = ({ children, actions }: ViewComponent): readonly string[] =>
  [children, actions].flatMap(list => (Array.isArray(list) ? list.filter(child => typeof child === 'string') : []))
