import { MwIcon } from '#design/icons/icon.tsx'
import { MwMenuContent, MwMenuItem, MwMenuSeparator } from '#design/menus/menu.tsx'
import type { DesignEdge } from '../design/design-graph.ts'
import { connectionKind } from './connection-kinds.ts'

/** What the pointer was on when the menu opened; neither on the empty canvas. */
export type MenuTarget = { readonly nodeId?: string; readonly edge?: DesignEdge }

type CanvasActionsMenuProps = {
  readonly target: MenuTarget
  readonly readOnly: boolean
  readonly onOpenResource: (id: string) => void
  /** Opens what the design says of a resource, also where that isn't what opening it shows. */
  readonly onOpenDetails?: (id: string) => void
  readonly onRemoveResource: (id: string) => void
  readonly onInspect: (edge: DesignEdge) => void
  readonly onDisconnect: (id: string) => void
  readonly onAdd: () => void
  readonly onTemplates: () => void
  readonly onFit: () => void
}

export function CanvasActionsMenu({ target, readOnly, ...on }: CanvasActionsMenuProps) {
  return <MwMenuContent>{itemsFor(target, readOnly, on)}</MwMenuContent>
}

function itemsFor(
  { nodeId, edge }: MenuTarget,
  readOnly: boolean,
  on: Omit<CanvasActionsMenuProps, 'target' | 'readOnly'>,
) {
  if (nodeId !== undefined) {
    return (
      <>
        <MwMenuItem onSelect={() => on.onOpenResource(nodeId)}>Open resource</MwMenuItem>
        {on.onOpenDetails && (
          <MwMenuItem onSelect={() => on.onOpenDetails?.(nodeId)}>
            {readOnly ? 'View details' : 'Edit details'}
          </MwMenuItem>
        )}
        <MwMenuSeparator />
        <MwMenuItem destructive disabled={readOnly} onSelect={() => on.onRemoveResource(nodeId)}>
          <MwIcon name="close" /> Remove resource
        </MwMenuItem>
      </>
    )
  }
  if (edge) {
    const kind = connectionKind(edge)
    if (kind !== 'planned') {
      return (
        <MwMenuItem onSelect={() => on.onInspect(edge)}>
          {kind === 'configured' ? 'View configured connection' : 'View AI-discovered connection'}
        </MwMenuItem>
      )
    }
    return (
      <>
        <MwMenuItem onSelect={() => on.onInspect(edge)}>Edit connection</MwMenuItem>
        <MwMenuItem destructive disabled={readOnly} onSelect={() => on.onDisconnect(edge.id)}>
          Remove connection
        </MwMenuItem>
      </>
    )
  }
  return (
    <>
      <MwMenuItem disabled={readOnly} onSelect={on.onAdd}>
        <MwIcon name="plus" /> Add resource here
      </MwMenuItem>
      <MwMenuItem disabled={readOnly} onSelect={on.onTemplates}>
        Add template
      </MwMenuItem>
      <MwMenuSeparator />
      <MwMenuItem onSelect={on.onFit}>
        <MwIcon name="inspect" /> Fit graph
      </MwMenuItem>
    </>
  )
}
