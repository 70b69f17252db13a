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

/** The outermost element of a component. */
export function componentElement(ref: string): HTMLElement | undefined {
  const elements = agentLayer.refElements?.(ref) ?? []
  return elements.find(element => !elements.some(other => other !== element && other.contains(element)))
}
