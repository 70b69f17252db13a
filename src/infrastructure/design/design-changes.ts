import type { DesignDraft } from './design-draft.ts'
import type { DesignEdge, DesignGraph, DesignNode } from './design-graph.ts'
import { settingDisplay, typeSetting } from './resource-setting.ts'
import { resourceTypeInfo } from './resource-types.ts'

/** A change that waits to be saved, as people read it. */
export type DesignChange = {
  readonly id: string
  readonly name: string
  readonly action: 'Add' | 'Update' | 'Move' | 'Connect' | 'Remove' | 'Disconnect' | 'Update connection'
  readonly detail: string
}

/** What saving would change: at most one row a resource, the weightiest. */
export function describeDesignChanges({ graph, saved }: Pick<DesignDraft, 'graph' | 'saved'>): readonly DesignChange[] {
  if (graph === saved) return []
  const savedNodes = byId(saved.nodes)
  const nodes = byId(graph.nodes)
  const savedEdges = byId(saved.edges)
  const edges = byId(graph.edges)
  const isUpdated = (edge: DesignEdge) => {
    const before = savedEdges.get(edge.id)
    return before && (['from', 'to', 'label', 'evidence'] as const).some(field => before[field] !== edge[field])
  }
  return [
    ...graph.nodes.flatMap(node => nodeChange(node, savedNodes.get(node.id)) ?? []),
    ...graph.edges.filter(({ id }) => !savedEdges.has(id)).map(edge => edgeChange('Connect', edge, nodes)),
    ...saved.nodes
      .filter(({ id }) => !nodes.has(id))
      .map(({ id, name, type }): DesignChange => {
        return { id, name, action: 'Remove', detail: `${resourceTypeInfo(type).label} removed from the design` }
      }),
    ...saved.edges.filter(({ id }) => !edges.has(id)).map(edge => edgeChange('Disconnect', edge, savedNodes)),
    ...graph.edges.filter(isUpdated).map(edge => edgeChange('Update connection', edge, nodes)),
  ]
}

type ById<Item> = ReadonlyMap<string, Item>
const byId = <Item extends { readonly id: string }>(items: readonly Item[]): ById<Item> =>
  new Map(items.map(item => [item.id, item]))

function edgeChange(
  action: DesignChange['action'],
  { id, from, to, label }: DesignGraph['edges'][number],
  nodes: ById<DesignNode>,
): DesignChange {
  return { id, name: `${nodes.get(from)?.name} → ${nodes.get(to)?.name}`, action, detail: label }
}

function nodeChange(node: DesignNode, before: DesignNode | undefined): DesignChange | undefined {
  const { id, name, type, runtime } = node
  const { label } = resourceTypeInfo(type)
  const control = typeSetting(type)
  const shown = (setting: string) => settingDisplay(type, setting)
  const change = (action: DesignChange['action'], detail: string) => ({ id, name, action, detail })

  if (!before) return change('Add', control ? `${label} · ${control.label}: ${shown(node.setting)}` : label)
  if (before.type !== type) return change('Update', `Resource type: ${label}`)
  if (before.name !== name) return change('Update', `${before.name} → ${name}`)
  if (before.setting !== node.setting && control) {
    return change('Update', `${control.label}: ${shown(before.setting)} → ${shown(node.setting)}`)
  }
  if (before.setting !== node.setting || before.source !== node.source) {
    return change('Update', 'Design details updated')
  }
  if (JSON.stringify(before.config ?? {}) !== JSON.stringify(node.config ?? {})) {
    return change('Update', 'Build settings updated')
  }
  if (before.runtime?.appId !== runtime?.appId || before.runtime?.resourceId !== runtime?.resourceId) {
    return change('Update', runtime ? 'Linked app resource changed' : 'App resource link removed')
  }
  return before.x === node.x && before.y === node.y ? undefined : change('Move', 'Canvas position changed')
}
