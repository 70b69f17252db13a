import type { AgentChange } from '#kit/core/state/agent-changes.ts'
import { type ActInput, type ActProblem, validateActInput } from '../act/act-input.ts'
import { type ActResult, runAct } from '../act/run-act.ts'
import { startAgentLayer } from '../components/agent-layer.ts'
import { watchAgentChanges } from '../components/change-events.ts'
import type { AgentRecord } from '../components/component-record.ts'
import { agentRegistry } from '../components/registry.ts'
import { isVisible } from '../components/visibility.ts'
import { type AgentCall, type AgentOptions, AgentPage } from '../finding/agent-page.ts'
import { queryPage, type QueryInput, type QueryResult } from '../snapshot/query-page.ts'
import { takeSnapshot } from '../snapshot/take-snapshot.ts'
import { agentTools } from './agent-tools.ts'
import { createQueue } from '#src/lib/in-turn.ts'

/** Reads and operates the page in somebody's name. */
export type Agent = {
  readonly snapshot: () => readonly AgentRecord[]
  readonly act: (input: ActInput, call?: AgentCall) => Promise<ActResult>
  readonly query: (input?: QueryInput) => Promise<QueryResult>
  /** Tells of the changes that a person could see, whoever makes them. */
  readonly subscribe: (listener: (change: AgentChange) => void) => () => void
  readonly tools: typeof agentTools
}

/** What only this folder may ask of an agent. */
type AgentInside = {
  readonly act: (input: unknown, call: AgentCall) => Promise<ActResult>
  readonly query: (input: QueryInput | undefined, call: AgentCall) => Promise<QueryResult>
  /** Takes a change back, for as long as that is wanted. */
  readonly restore: (input: ActInput, isWanted: () => boolean) => Promise<ActResult>
}

const insides = new WeakMap<Agent['act'], AgentInside>()

/** The inside of an agent that `createAgent` made, whose `act` nobody has replaced. */
export const insideOf = ({ act }: Pick<Agent, 'act'>): AgentInside | undefined => insides.get(act)

export function createAgent(options: AgentOptions = {}): Agent {
  startAgentLayer()
  const page = new AgentPage(options)
  const enqueue = createQueue()
  const run = <T>(call: AgentCall, work: () => Promise<T>) =>
    enqueue(async () => {
      page.call = call
      try {
        return await work()
      } finally {
        page.call = {}
      }
    })

  const act: AgentInside['act'] = async (input, call) => {
    const { signal } = call
    if (signal?.aborted) return cancelledAnswer(input)
    let answerCancelled = () => {}
    const cancelled = new Promise<ActResult>(resolve => {
      answerCancelled = () => resolve(cancelledAnswer(input))
    })
    signal?.addEventListener('abort', answerCancelled)
    const result = run(call, async () => (signal?.aborted ? cancelledAnswer(input) : runAct(page, input)))
    try {
      return await Promise.race([result, cancelled])
    } finally {
      signal?.removeEventListener('abort', answerCancelled)
    }
  }
  const query: AgentInside['query'] = (input, call) => run(call, () => queryPage(page, input))
  const restore: AgentInside['restore'] = (input, isWanted) => run({}, () => runAct(page, input, isWanted))

  const agent: Agent = {
    snapshot: () => takeSnapshot(page),
    act: (input, call = {}) => act(input, call),
    query: input => query(input, {}),
    subscribe: listener =>
      watchAgentChanges((change, parts) => {
        const isHidden = parts.length > 0 && !parts.some(({ el }) => el && isVisible(el))
        const isOffLimits = agentRegistry.get(change.ref)?.isOffLimits ?? false
        if (!isOffLimits && (change.key === 'open' || !isHidden)) listener(change)
      }),
    tools: agentTools,
  }
  insides.set(agent.act, { act, query, restore })
  return agent
}

/** The steps that had run before the call was cancelled stay done. */
function cancelledAnswer(input: unknown): ActResult {
  const error: ActProblem = validateActInput(input) ?? { step: 0, message: `${firstStepOf(input)} was cancelled.` }
  return { ok: false, error, steps: [], appeared: [], values: {} }
}

function firstStepOf(input: unknown): string {
  const [step] = (input as ActInput).steps
  return `${step?.action} on ${step?.ref}`
}
