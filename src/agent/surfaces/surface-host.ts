import type { ReactNode } from 'react'
import type { SurfaceComponent } from './surface-messages.ts'

/** What a surface sends back when somebody presses something on it. */
export type A2uiAction = {
  readonly version: '1.0'
  readonly action: {
    readonly name: string
    readonly surfaceId: string
    readonly sourceComponentId: string
    readonly timestamp: string
    readonly context: Readonly<Record<string, unknown>>
  }
}

/** An action that the host runs itself, with a value that never becomes part of the action. */
export type PrivateAction = {
  readonly path?: string
  readonly onAction?: (action: A2uiAction, value: unknown) => unknown
}

/** How far the host is with reading the data of a component. */
export type ComponentState = {
  /** Names the component in texts about its state. */
  readonly label?: string
  readonly loading: boolean
  /** An earlier reading is shown. */
  readonly hasData: boolean
  readonly error?: string
  readonly retryable?: boolean
  /** What is shown while nothing has been read. */
  readonly idle?: string
}

export type GraphRequest = {
  readonly component: SurfaceComponent
  readonly label: string
  readonly onSelect?: (nodeId: string) => unknown
  readonly onOpen?: (nodeId: string) => unknown
}

/** What the screen around a surface does for it. */
export type SurfaceHost = {
  /** What it gives back keeps the pressed button waiting. */
  readonly onAction?: (action: A2uiAction) => unknown
  /** Others will read the action: it goes without what was typed into private fields. */
  readonly isShared?: boolean
  readonly privateActions?: Readonly<Record<string, PrivateAction>>
  /** Told of each edit, by its pointer, before it counts. */
  readonly onEdit?: (pointer: string) => void
  readonly componentStates?: Readonly<Record<string, ComponentState>>
  readonly onRetryComponent?: (componentId: string) => unknown
  readonly renderGraph?: (request: GraphRequest) => ReactNode
}
