import { Component, type ReactNode } from 'react'

type ShieldProps = {
  /** What stands in for content that can't be drawn. */
  readonly fallback: ReactNode | ((error: unknown) => ReactNode)
  /** Whenever it changes, the content gets another chance. */
  readonly revision?: unknown
  readonly children: ReactNode
}
type State = { readonly failure?: { readonly error: unknown }; readonly revision: unknown }

/** Keeps a failure to draw something from taking the page around it along. */
export class Shield extends Component<ShieldProps, State> {
  override state: State = { revision: this.props.revision }

  static getDerivedStateFromError = (error: unknown): Partial<State> => ({ failure: { error } })

  static getDerivedStateFromProps = ({ revision }: ShieldProps, state: State): Partial<State> | null =>
    Object.is(revision, state.revision) ? null : { failure: undefined, revision }

  override render() {
    const { failure } = this.state
    const { fallback, children } = this.props
    if (!failure) return children
    return typeof fallback === 'function' ? fallback(failure.error) : fallback
  }
}
