import type { ReactNode } from 'react'
import type { PrivateAction, SurfaceHost } from './surface-host.ts'
import type { SurfaceComponent } from './surface-messages.ts'

export type ActionToSend = {
  readonly component: SurfaceComponent
  readonly name: string
  /** Gives the context, with what it binds read from these data. */
  readonly context: (data: unknown) => unknown
}

/** What parts are drawn with. `base` is the place in the data where the relative bindings of a component begin. */
export type SurfaceContext = Pick<SurfaceHost, 'onAction' | 'privateActions' | 'renderGraph'> & {
  readonly id: string
  /** With the edits of the person. */
  readonly data: unknown
  readonly edit: (pointer: string, value: unknown, options?: { readonly isPrivate: boolean }) => void
  readonly pathOf: (value: unknown, base: string) => string | undefined
  /** Replaces the bindings in a value by what they read. */
  readonly resolve: (value: unknown, base: string) => unknown
  readonly string: (value: unknown, base: string) => string | undefined
  readonly rows: (value: unknown, base: string) => readonly unknown[]
  /** Draws the components that a list of ids, or a template, names. */
  readonly list: (children: unknown, base: string, size?: 'small') => ReactNode
  readonly send: (action: ActionToSend, privateAction?: PrivateAction) => unknown
}

export type PartRenderer = (component: SurfaceComponent, base: string, size?: 'small') => ReactNode
