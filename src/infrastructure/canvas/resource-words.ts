import type { DesignNode } from '../design/design-graph.ts'
import type { ResourceTitle } from '../design/resource-titles.ts'
import { nodeLabel } from '../design/resource-types.ts'

/** What stands in small print under a resource's title. */
export function secondLine(node: DesignNode, { title, secondary }: ResourceTitle): string {
  const label = nodeLabel(node)
  return [secondary || (label === title ? '' : label), node.runtime ? 'Linked' : 'Planned'].filter(Boolean).join(' · ')
}
