import type { ViewAction } from '../../format/view-actions.ts'
import type { CatalogNode } from '../resource-catalog.ts'
import type { ResourceCommandsGateway } from '../resource-commands.ts'

/** What an action of a view runs, as its resource offers it. */
type ViewOperation = { readonly id: string; readonly title: string; readonly effect: 'read' | 'write' }

/** Finds the operation that an action names; nothing when the resource no longer offers it. */
export async function resolveViewOperation(
  node: CatalogNode | undefined,
  { action, capability }: ViewAction,
  commands: ResourceCommandsGateway | undefined,
): Promise<ViewOperation | undefined> {
  if (!node) return undefined
  const offered = node.available ? offeredOperation(node, action, capability) : undefined
  if (offered || !capability || !commands) return offered
  const { nodeId, operations } = await commands.list(node.nodeId, capability.id, 0)
  if (nodeId !== node.nodeId) throw new Error('The resource connection changed. Reload its commands.')
  return operations.find(({ id, version }) => id === capability.id && version === capability.version)
}

function offeredOperation(
  { actions, capabilities = [] }: CatalogNode,
  action: ViewAction['action'],
  capability: ViewAction['capability'],
): ViewOperation | undefined {
  if (capability) return capabilities.find(({ id, version }) => id === capability.id && version === capability.version)
  const found = actions.find(({ id }) => id === action)
  return found && { id: found.id, title: found.label, effect: found.effect }
}
