import { createContext, type ReactNode, use } from 'react'
import type { ResourceNodeType } from '../design/resource-types.ts'
import type { ConnectionLabels } from './connection-labels.ts'
import type { ConnectionRouter } from './connection-router.ts'
import type { ConnectionTrace } from './connection-trace.ts'

/** What boxes and connections do to the canvas around them. */
export type CanvasActions = {
  readonly openResource: (id: string) => void
  readonly moveResource: (id: string, x: number, y: number) => void
  readonly beginConnection: (from: string) => void
  readonly endConnection: (to: string) => void
  readonly inspectConnection: (id: string, open: boolean) => void
}

/** It stays the same once the canvas shows, so that nothing is drawn again for its sake. */
export type CanvasParts = {
  readonly router: ConnectionRouter
  readonly labels: ConnectionLabels
  readonly trace: ConnectionTrace
  readonly act: CanvasActions
  /** Where labels lie, once the surface is there. */
  readonly labelLayer: Element | null
  readonly renderIcon: (type: ResourceNodeType) => ReactNode
}

export const CanvasContext = createContext<CanvasParts | null>(null)

export function useCanvasParts(): CanvasParts {
  const parts = use(CanvasContext)
  if (!parts) throw new Error('Boxes and connections must be drawn inside a canvas.')
  return parts
}
