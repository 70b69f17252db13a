import { agentLayer, type AgentChange } from './agent-changes.ts'

type WatchOptions = {
  /** Only changes of components that have a part in this element. */
  readonly within?: Element | (() => Element | null | undefined)
  /** Also each step of a gesture that isn't finished, such as the drag of a slider. */
  readonly live?: boolean
}

/** Tells of the changes that people, agents and the page make to mounted components; the result ends that. */
export function watchChanges(
  listener: (change: AgentChange) => void,
  { within, live = false }: WatchOptions = {},
): () => void {
  const stop = agentLayer.subscribeAgentChanges?.((change, parts) => {
    const region = typeof within === 'function' ? within() : within
    if (!within || parts.some(({ el }) => el && region?.contains(el))) listener(change)
  }, live)
  return stop ?? (() => {})
}

/** The outermost elements of a component: a dialog has its window, the shade behind it and the button that opens it. */
export function componentElements(ref: string): readonly HTMLElement[] {
  const elements = agentLayer.refElements?.(ref) ?? []
  return elements.filter(element => !elements.some(other => other !== element && other.contains(element)))
}

export const componentElement = (ref: string): HTMLElement | undefined => componentElements(ref)[0]
