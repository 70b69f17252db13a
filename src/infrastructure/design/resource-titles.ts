import { type CloudProductArea, cloudProductAreas } from './cloud-product-areas.ts'
import type { DesignNode } from './design-graph.ts'
import { resourceTypeInfo } from './resource-types.ts'

/** How a resource is called among others, which may be of its kind. */
export type ResourceTitle = { readonly title: string; readonly secondary?: string; readonly tooltip: string }

const MIN_PREFIX = 3

/** Resources of one kind are told apart by the shortest part of their names that differs. */
export function resourceTitles(
  nodes: readonly DesignNode[],
  areas: readonly Pick<CloudProductArea, 'id' | 'label'>[] = cloudProductAreas,
): ReadonlyMap<string, ResourceTitle> {
  const labels = new Map(areas.map(({ id, label }) => [id, label]))
  const kindWords = new Map(nodes.map(node => [node.id, kindWord(node, labels)]))
  const namesByWord = Map.groupBy(nodes, ({ id }) => kindWords.get(id))
  const cuts = new Map(
    Array.from(namesByWord, ([word, alike]) => [word, sharedPrefixLength(alike.map(({ name }) => name))]),
  )

  return new Map(
    nodes.map(({ id, name }) => {
      const word = kindWords.get(id)
      const alike = word === undefined ? [] : (namesByWord.get(word) ?? [])
      const title = word || name || 'Unnamed resource'
      const tooltip = name && name !== title ? `${title} · ${name}` : title
      if (alike.length < 2 || name === title) return [id, { title, tooltip }]
      const isTwin = alike.some(other => other.id !== id && other.name === name)
      const short = name.slice(cuts.get(word))
      return [id, { title, secondary: isTwin ? `${short} · ${id}` : short, tooltip }]
    }),
  )
}

function kindWord({ type, kind, runtime }: DesignNode, labels: ReadonlyMap<string, string>): string | undefined {
  const key = runtime?.cloudflare?.product ?? kind
  const label = key === undefined ? undefined : labels.get(key)
  const provider = runtime && !runtime.cloudflare ? resourceTypeInfo(type).provider : undefined
  return label || provider || key
}

/** How much all names share up to a "-" or "_". Nothing is cut where a name would be left empty. */
function sharedPrefixLength(names: readonly string[]): number {
  const [first = '', ...rest] = names
  let shared = first.length
  for (const name of rest) {
    let same = 0
    while (same < shared && name[same] === first[same]) same += 1
    shared = same
  }
  const prefix = first.slice(0, shared)
  const cut = Math.max(prefix.lastIndexOf('-'), prefix.lastIndexOf('_')) + 1
  return cut >= MIN_PREFIX && names.every(name => name.length > cut) ? cut : 0
}
