import { connectionLabel } from './connection-label.ts'
import type { DesignDraft } from './design-draft.ts'
import {
  type DesignEdge,
  type DesignGraph,
  type DesignNode,
  MAX_CONNECTIONS,
  MAX_COORDINATE,
  MAX_NAME_LENGTH,
  MAX_RESOURCES,
  MAX_SETTING_LENGTH,
} from './design-graph.ts'
import { MAX_DETAIL_LENGTH, resourceConfigFields } from './resource-config.ts'

/** Whatever a person or a bot does to a design. */
export type DesignAction =
  | { readonly type: 'add'; readonly resource: DesignNode }
  | { readonly type: 'configure'; readonly id: string; readonly name: string; readonly setting: string }
  | { readonly type: 'configure-field'; readonly id: string; readonly key: string; readonly value: string }
  | { readonly type: 'connect'; readonly from: string; readonly to: string }
  | { readonly type: 'reconnect'; readonly id: string; readonly from: string; readonly to: string }
  | { readonly type: 'replace'; readonly graph: DesignGraph }
  | { readonly type: 'remove' | 'disconnect'; readonly id: string }
  | { readonly type: 'move'; readonly id: string; readonly x: number; readonly y: number }
  | { readonly type: 'undo' }
  | { readonly type: 'discard' }

/** A refused action gives back the draft that it was given. */
export function designReducer(draft: DesignDraft, action: DesignAction): DesignDraft {
  const { graph, saved, history } = draft
  if (action.type === 'discard') return { ...draft, graph: saved, history: [] }
  if (action.type === 'undo') {
    const last = history.at(-1)
    return last ? { ...draft, graph: last, history: history.slice(0, -1) } : draft
  }
  const next = edited(draft, action)
  if (!next) return draft
  return { ...draft, graph: next, history: [...history, graph] }
}

type Edit = Exclude<DesignAction, { readonly type: 'undo' | 'discard' }>

function edited({ graph, saved }: DesignDraft, action: Edit): DesignGraph | undefined {
  const { nodes, edges } = graph
  switch (action.type) {
    case 'add': {
      const isTaken = nodes.some(({ id }) => id === action.resource.id)
      if (isTaken || nodes.length >= MAX_RESOURCES) return undefined
      return { ...graph, nodes: [...nodes, action.resource] }
    }
    case 'configure': {
      const { name, setting } = action
      if (name.length > MAX_NAME_LENGTH || setting.length > MAX_SETTING_LENGTH) return undefined
      return withNode(graph, action.id, node =>
        node.name === name && node.setting === setting ? undefined : { ...node, name, setting },
      )
    }
    case 'configure-field': {
      const { key, value } = action
      if (value.length > MAX_DETAIL_LENGTH) return undefined
      return withNode(graph, action.id, node => {
        const isKnown = resourceConfigFields(node.type).some(field => field.key === key)
        if (!isKnown || node.config?.[key] === value) return undefined
        return { ...node, config: { ...node.config, [key]: value } }
      })
    }
    case 'connect': {
      const { from, to } = action
      const label = newConnectionLabel(graph, from, to)
      if (!label || edges.length >= MAX_CONNECTIONS) return undefined
      const id = freshConnectionId([...edges, ...saved.edges])
      return { ...graph, edges: [...edges, { id, from, to, label, evidence: 'draft' }] }
    }
    case 'reconnect': {
      const { id, from, to } = action
      const known = edges.find(edge => edge.id === id)
      if (!known || (known.from === from && known.to === to)) return undefined
      const label = newConnectionLabel(graph, from, to, id)
      if (!label) return undefined
      const next: DesignEdge = { id, from, to, label, evidence: 'draft' }
      return { ...graph, edges: edges.map(edge => (edge === known ? next : edge)) }
    }
    case 'replace':
      return action.graph.nodes.length > MAX_RESOURCES || action.graph.edges.length > MAX_CONNECTIONS
        ? undefined
        : action.graph
    case 'remove': {
      const { id } = action
      const left = nodes.filter(node => node.id !== id)
      if (left.length === nodes.length) return undefined
      return { nodes: left, edges: edges.filter(({ from, to }) => from !== id && to !== id) }
    }
    case 'disconnect': {
      const left = edges.filter(({ id }) => id !== action.id)
      return left.length === edges.length ? undefined : { ...graph, edges: left }
    }
    case 'move': {
      if (!Number.isFinite(action.x) || !Number.isFinite(action.y)) return undefined
      const x = clampCoordinate(action.x)
      const y = clampCoordinate(action.y)
      return withNode(graph, action.id, node => (node.x === x && node.y === y ? undefined : { ...node, x, y }))
    }
  }
}

export const clampCoordinate = (value: number) => Math.min(MAX_COORDINATE, Math.max(-MAX_COORDINATE, value))

/** The label that a connection would get; nothing where there can't be one. `replacing` is the one that would go. */
export function newConnectionLabel(
  { nodes, edges }: DesignGraph,
  from: string,
  to: string,
  replacing?: string,
): string | undefined {
  const source = nodes.find(({ id }) => id === from)
  const target = nodes.find(({ id }) => id === to)
  if (!source || !target || source === target) return undefined
  const isTaken = edges.some(edge => edge.from === from && edge.to === to && edge.id !== replacing)
  return isTaken ? undefined : connectionLabel(source.type, target.type)
}

function withNode(
  graph: DesignGraph,
  id: string,
  change: (node: DesignNode) => DesignNode | undefined,
): DesignGraph | undefined {
  const known = graph.nodes.find(node => node.id === id)
  const next = known && change(known)
  return next && { ...graph, nodes: graph.nodes.map(node => (node === known ? next : node)) }
}

export function freshConnectionId(taken: readonly DesignEdge[]): string {
  const ids = new Set(taken.map(({ id }) => id))
  let number = 1
  while (ids.has(`connection-${number}`)) number += 1
  return `connection-${number}`
}
