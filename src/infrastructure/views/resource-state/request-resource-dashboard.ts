import type { DesignNode, ResourceRuntime } from '../../design/design-graph.ts'
import type { DesignRecord } from '../../design/design-record.ts'
import type { ResourceCatalog } from '../runtime/resource-catalog.ts'

type Binding = Pick<ResourceRuntime, 'appId' | 'resourceId'>

type DashboardRequest = {
  readonly canRun: boolean
  readonly paused: boolean
  readonly nodeId: string
  readonly expectedBinding: Binding
  readonly groupId: string
  readonly channelId: string
  readonly requestId: string
}

type DashboardMessage = {
  readonly channelId: string
  readonly text: string
  /** By which a request that is repeated is recognised. */
  readonly key: string
  readonly infrastructureScreen: { readonly groupId: string; readonly nodeId: string }
}

type DashboardRequestPort = {
  /** Saves the person's draft; says what went wrong. */
  readonly sync: () => Promise<string | undefined>
  readonly read: () => Promise<Pick<DesignRecord, 'graph' | 'canEdit'>>
  readonly views: () => Promise<readonly { readonly nodeId?: string }[]>
  readonly catalog: (nodeId: string) => Promise<ResourceCatalog>
  readonly send: (message: DashboardMessage) => Promise<string>
}

/**
 * Asks the project's chat for a live view of a resource. Gives what `send` gives; nothing when there is a view already.
 */
export async function requestResourceDashboard(
  request: DashboardRequest,
  port: DashboardRequestPort,
): Promise<string | undefined> {
  const { canRun, paused, nodeId, expectedBinding, groupId, channelId, requestId } = request
  if (!canRun) throw new Error('You need permission to ask the project bot to build a view.')
  if (paused) throw new Error('Bot work is paused. Resume it from project actions to build this view.')
  const problem = await port.sync()
  if (problem) throw new Error(problem)

  const hasView = (views: readonly { readonly nodeId?: string }[]) => views.some(view => view.nodeId === nodeId)
  const [record, views] = await Promise.all([port.read(), port.views()])
  const node = nodeOf(record, nodeId)
  if (!node?.runtime || !record.canEdit) {
    throw new Error('Connect this resource to a running app before building its workspace.')
  }
  if (!sameRuntimeBinding(node.runtime, expectedBinding)) throw new Error(CONNECTION_CHANGED)
  if (hasView(views)) return undefined
  if (!hasReadableOperations(await port.catalog(nodeId), nodeId)) {
    throw new Error('This resource has no available actions for a live dashboard yet.')
  }

  // The catalog may have taken a while.
  const [current, currentViews] = await Promise.all([port.read(), port.views()])
  if (!current.canEdit || !sameRuntimeBinding(nodeOf(current, nodeId)?.runtime, expectedBinding)) {
    throw new Error(CONNECTION_CHANGED)
  }
  if (hasView(currentViews)) return undefined
  const text = `Build and save a live dashboard for ${node.name}.`
  return port.send({ channelId, text, key: requestId, infrastructureScreen: { groupId, nodeId } })
}

const CONNECTION_CHANGED = 'The resource connection changed. Open it again before building its dashboard.'

const nodeOf = ({ graph }: Pick<DesignRecord, 'graph'>, nodeId: string): DesignNode | undefined =>
  graph.nodes.find(({ id }) => id === nodeId)

const sameRuntimeBinding = (runtime: Binding | undefined, expected: Binding): boolean =>
  runtime !== undefined && runtime.appId === expected.appId && runtime.resourceId === expected.resourceId

const READS: ReadonlySet<string> = new Set(['inspect', 'activity', 'releases'])

/** Whether a live view of the resource would have something to show. */
export function hasReadableOperations({ nodes }: ResourceCatalog, nodeId: string): boolean {
  const node = nodes.find(entry => entry.nodeId === nodeId)
  if (!node?.available) return false
  return (
    [...node.actions, ...(node.capabilities ?? [])].some(({ effect }) => effect === 'read') ||
    (node.operations ?? []).some(operation => READS.has(operation))
  )
}
