import type { ReactNode } from 'react'
import type { IconName } from '#design/icons/icon.tsx'
import type { ResourceCommandsGateway } from '../runtime/resource-commands.ts'
import type { ViewsGateway } from '../runtime/views-gateway.ts'

/** A resource that has live data. */
export type ResourceChoice = {
  readonly id: string
  readonly name?: string
  readonly title: string
  readonly secondary?: string
  readonly icon: IconName
  readonly group: string
}

export type ResourceDataView = {
  readonly choices: readonly ResourceChoice[]
  /** Opens what there is to see of a resource. */
  readonly onOpen: (nodeId: string) => void
}

/** How far the request for a resource's workspace is, where the project's chat makes it. */
export type WorkspaceRequest = {
  readonly name: string
  readonly error?: string
  readonly sending: boolean
  readonly onRetry: () => void
  readonly onExisting: () => void
}

/** What the commands of a resource are shown with. */
export type CommandsPanelProps = {
  readonly nodeId: string
  readonly name: string
  readonly gateway: ResourceCommandsGateway
  readonly connectionAction?: ReactNode
  readonly onClose: () => void
}

export type ViewsWorkspaceProps = {
  readonly gateway: ViewsGateway
  /** The selected resource. */
  readonly selected?: string
  /** What is open: a saved view, or one of the places that begin with an "@". Without one, the graph. */
  readonly activeId?: string
  readonly onOpen: (target: string | undefined) => void
  readonly readOnly: boolean
  readonly dataView?: ResourceDataView
  /** Stands above whatever is open. */
  readonly resourceContext?: ReactNode
  /** Stands beside what a sign-in would mend. */
  readonly connectionAction?: ReactNode
  readonly generation?: WorkspaceRequest
  /** Draws the commands of a resource, where the gateway reaches any. */
  readonly commandsPanel?: (props: CommandsPanelProps) => ReactNode
  /** The graph. */
  readonly children: ReactNode
}
