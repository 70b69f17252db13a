import { Component, type ReactNode } from 'react'

type ShieldProps = {
  /** What stands in for content that can't be drawn. */
  readonly fallback: ReactNode
  /** Whenever it changes, the content gets another chance. */
  readonly revision?: unknown
  readonly children: ReactNode
}
type State = { readonly hasFailed: boolean; readonly revision: unknown }

/** Keeps a failure to draw something from taking the page around it along. */
export class Shield extends Component<ShieldProps, State> {
  override state: State = { hasFailed: false, revision: this.props.revision }

  static getDerivedStateFromError = (): Partial<State> => ({ hasFailed: true })

  static getDerivedStateFromProps = ({ revision }: ShieldProps, state: State): Partial<State> | null =>
    Object.is(revision, state.revision) ? null : { hasFailed: false, revision }

  override render = () => (this.state.hasFailed ? this.props.fallback : this.props.children)
}
