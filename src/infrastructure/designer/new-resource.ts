import type { CloudflareBinding, DesignGraph, DesignNode } from '../design/design-graph.ts'
import { clampCoordinate } from '../design/design-reducer.ts'
import { BOX_WIDTH, ROW } from '../design/resource-box.ts'
import { type ResourceNodeType, resourceTypeInfo } from '../design/resource-types.ts'

type Point = { readonly x: number; readonly y: number }

export type Addition = {
  readonly type: ResourceNodeType
  /** For a resource of the provider, its area there. */
  readonly kind?: string
  readonly name?: string
  readonly at?: Point
  /** The selected resource, whose account a resource of the provider joins. */
  readonly selected: string | null
  readonly scope?: CloudflareBinding
}

const TOP = 80
const firstColumn: ReadonlySet<string> = new Set(['website', 'domain'])
const secondColumn: ReadonlySet<string> = new Set(['Compute', 'Background work'])

export function newResource(graph: DesignGraph, { type, kind, name, at, selected, scope }: Addition): DesignNode {
  const id = `resource-${crypto.randomUUID()}`
  const info = resourceTypeInfo(type)
  const x = at?.x ?? (firstColumn.has(type) ? 50 : secondColumn.has(info.group) ? 350 : 650)
  const below = graph.nodes.filter(node => Math.abs(node.x - x) < BOX_WIDTH).map(({ y }) => y + ROW)
  const cloudflare = kind === undefined ? undefined : cloudflareBindingFor(graph, selected, kind, scope)
  return {
    id,
    type,
    ...(kind !== undefined && { kind }),
    ...(cloudflare && {
      runtime: { appId: `cloudflare:${cloudflare.environmentId}`, resourceId: id, cloudflare },
    }),
    name: name ?? info.label,
    setting: info.defaultValue,
    source: kind === undefined ? 'Added on canvas' : `Cloudflare CLI: cf ${kind}`,
    x,
    y: clampCoordinate(at?.y ?? Math.max(TOP, ...below)),
  }
}

/** The account of the selected resource, of the connection, or the only one there is. */
export function cloudflareBindingFor(
  { nodes }: DesignGraph,
  selected: string | null,
  product: string,
  scope: CloudflareBinding | undefined,
): CloudflareBinding | undefined {
  const bindingOf = (node: DesignNode | undefined) => node?.runtime?.cloudflare
  const accounts = nodes
    .flatMap(node => bindingOf(node) ?? [])
    .filter(({ collection }) => collection === 'accounts.get')
  const only = accounts.length === 1 ? accounts[0] : undefined
  const source = bindingOf(nodes.find(({ id }) => id === selected)) ?? scope ?? only
  if (!source) return undefined
  const { environmentId, principal } = source
  const path = Object.fromEntries(
    ['account_id', 'zone_id'].flatMap(key => {
      const value = source.path[key]
      return value === undefined ? [] : [[key, value]]
    }),
  )
  return Object.keys(path).length > 0 ? { environmentId, principal, product, path } : undefined
}
