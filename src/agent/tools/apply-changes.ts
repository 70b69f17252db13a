import { valueAt } from '#kit/core/state/store.ts'
import { setterOf } from '../components/component-interface.ts'
import type { AgentRecord } from '../components/component-record.ts'
import { REDACTED } from '../components/component-state.ts'
import { agentRegistry } from '../components/registry.ts'
import type { QueryResult } from '../snapshot/query-page.ts'
import type { Agent } from './create-agent.ts'

/** A value for a component, which is named by its ref or label. */
export type ChangeToApply = { readonly ref: string; readonly key?: string; readonly value: unknown }
export type AppliedChange = {
  readonly ref: string
  readonly key: string
  readonly before: unknown
  readonly value: unknown
}
export type AppliedChanges = {
  readonly applied: readonly AppliedChange[]
  /** Takes the changes back, once; gives those that couldn't be. */
  readonly revert: () => Promise<readonly AppliedChange[]>
}

/** Sets several values as the agent; those that don't work are passed over. */
export async function applyChanges(agent: Agent, changes: readonly ChangeToApply[]): Promise<AppliedChanges> {
  const shown = agent
    .snapshot()
    .filter(({ offPage, component }) => !offPage && component !== 'more' && component !== 'closed')
  const applied: AppliedChange[] = []
  for (const { ref, key = 'value', value } of changes) {
    const record = findRecord(shown, ref) ?? (await searchRecord(agent, ref))
    if (!record?.actions.includes(setterOf(key))) continue
    if (await set(agent, record.ref, key, value)) {
      applied.push({ ref: record.ref, key, before: valueAt(record, key), value })
    }
  }
  let isReverted = false
  const revert = async () => {
    if (isReverted) return []
    isReverted = true
    const failed: AppliedChange[] = []
    for (const change of applied.toReversed()) {
      const { ref, key, before } = change
      const isUnknown = before === REDACTED && agentRegistry.get(ref)?.isSecret
      if (isUnknown || !(await set(agent, ref, key, before))) failed.push(change)
    }
    return failed
  }
  return { applied, revert }
}

async function set(agent: Agent, ref: string, key: string, value: unknown): Promise<boolean> {
  const { ok } = await agent.act({ steps: [{ ref, action: setterOf(key), args: [value] }] })
  return ok
}

/** Looks also beyond what one snapshot holds, and behind closed tabs and sections. */
async function searchRecord(agent: Agent, ref: string): Promise<AgentRecord | undefined> {
  for (const input of [{ within: ref }, { text: ref, closed: true }]) {
    const found = findRecord(recordsIn(await agent.query(input)), ref)
    if (found) return found
  }
  return undefined
}

const recordsIn = (result: QueryResult): readonly AgentRecord[] => ('error' in result ? [] : result)

const findRecord = (records: readonly AgentRecord[], ref: string) =>
  records.find(record => record.ref === ref) ?? records.find(({ label }) => label === ref)
