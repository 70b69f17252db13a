import type { DesignNode } from '../../design/design-graph.ts'
import type {
  CloudflareConnection,
  DiscoveredResource,
  DiscoveryPage,
  DiscoveryStep,
  ResourceSelection,
} from './cloudflare-connection.ts'

/** What a discovery has found so far. */
export type Discovery = {
  readonly resources: readonly DiscoveredResource[]
  readonly warnings: readonly string[]
  readonly queries: unknown
  readonly message: string
}

type DiscoveryInputs = {
  readonly accountId: string
  readonly discover: NonNullable<CloudflareConnection['discover']>
  /** Resources that were there before. */
  readonly kept: readonly DiscoveredResource[]
  readonly isStopped: () => boolean
  readonly onProgress: (found: Discovery) => void
}

/** Reads an account page by page, until there is no more or the person has stopped it. */
export async function discoverResources(inputs: DiscoveryInputs): Promise<void> {
  const { accountId, discover, kept, isStopped, onProgress } = inputs
  const resources = new Map(kept.map(resource => [resource.id, resource]))
  const warnings = new Set<string>()
  const queue: DiscoveryStep[] = [{ offset: 0 }]
  const taken = new Set<string>()
  let queries: unknown
  const tell = (message: string) =>
    onProgress({ resources: Array.from(resources.values()), warnings: Array.from(warnings), queries, message })

  while (!isStopped()) {
    const step = nextDiscoveryPage(queue, taken)
    if (!step) break
    const answer = await discover(accountId, step.offset, queries, step.page)
    queries = answer.queries
    for (const { id, name, kind, type } of answer.graph.nodes.filter(isProjectResource)) {
      resources.set(id, { id, name, kind: kind ?? type, ...step })
    }
    for (const warning of answer.warnings) warnings.add(warning)
    tell(`Checked ${answer.checked} of ${answer.total} collections. Found ${resources.size} resources.`)
    queueDiscoveryPages(queue, step.offset, answer)
  }
  const ending = isStopped() ? 'Discovery stopped.' : 'Discovery finished.'
  tell(`${ending} Found ${resources.size} resources. Choose what belongs to this project.`)
}

/** Refuses a page that was read before, so that no provider can keep a discovery running. */
export function nextDiscoveryPage(queue: DiscoveryStep[], taken: Set<string>): DiscoveryStep | undefined {
  const step = queue.shift()
  if (!step) return undefined
  const key = JSON.stringify(step)
  if (taken.has(key)) {
    throw new Error('Cloudflare repeated a discovery page. The results are incomplete; try discovery again.')
  }
  taken.add(key)
  return step
}

export function queueDiscoveryPages(
  queue: DiscoveryStep[],
  offset: number,
  { nextOffset, continuations = [] }: Pick<DiscoveryPage, 'nextOffset' | 'continuations'>,
): void {
  if (nextOffset !== null && nextOffset <= offset) {
    throw new Error('Discovery did not advance. Your project infrastructure is unchanged; try again.')
  }
  queue.push(...continuations)
  if (nextOffset !== null) queue.push({ offset: nextOffset })
}

/** Whether a resource can belong to a project, unlike a collection of the whole account. */
export function isProjectResource({ runtime }: Pick<DesignNode, 'runtime'>): boolean {
  const binding = runtime?.cloudflare
  if (!binding) return false
  const { product, collection, path } = binding
  const names = Object.keys(path)
  const isAccount =
    product === 'accounts' && collection === 'accounts.get' && names.length === 1 && Boolean(path.account_id)
  const isZone = product === 'zones' && Boolean(path.zone_id)
  return isAccount || isZone || names.some(name => name !== 'account_id' && name !== 'zone_id')
}

/** The chosen resources, by the steps that found them. */
export function selectionGroups(chosen: readonly DiscoveredResource[]): readonly ResourceSelection[] {
  const groups = Map.groupBy(chosen, ({ offset, page }) => JSON.stringify({ offset, page }))
  return Array.from(groups.values(), found => {
    const { offset, page } = found[0] ?? {}
    return {
      ...(offset !== undefined && { offset }),
      ...(page !== undefined && { page }),
      nodeIds: found.map(({ id }) => id),
    }
  })
}
