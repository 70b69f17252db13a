import type { AgentChange } from '#kit/core/state/agent-changes.ts'
import type { AgentRecord } from '../components/component-record.ts'
import type { Agent } from '../tools/create-agent.ts'
import { cleanFollowValue } from './clean-follow-value.ts'
import type { FollowUiEntry } from './follow-messages.ts'
import {
  hasKey,
  identityOf,
  isHiddenFromFollow,
  isSharedKey,
  isSkipped,
  isText,
  rememberClosedLabel,
  SHARED_KEYS,
} from './followed-components.ts'

const MAX_ENTRIES = 120

/** What the components of the page hold, as far as others may see it. */
export function captureFollowUi(agent: Pick<Agent, 'snapshot'>): readonly FollowUiEntry[] {
  const entries: FollowUiEntry[] = []
  for (const record of agent.snapshot()) {
    if (entries.length >= MAX_ENTRIES) break
    const { component, offPage } = record
    if (offPage || isSkipped(component) || isHiddenFromFollow(record)) continue
    rememberClosedLabel(record)
    for (const key of SHARED_KEYS) {
      const value = hasKey(component, key) ? cleanFollowValue(record[key]) : undefined
      const saysNothing =
        value === undefined || (key === 'open' && value !== true) || (isText(component) && value === '')
      if (!saysNothing) entries.push({ ...identityOf(record), key, value })
    }
  }
  return entries
}

/** One change as followers get it, unless it stays here. The page is read only for those that may travel. */
export function describeFollowChange(
  change: AgentChange,
  snapshot: () => readonly AgentRecord[],
): FollowUiEntry | undefined {
  const { ref, component, key, label, row } = change
  if (!isSharedKey(key) || isSkipped(component) || isHiddenFromFollow(change)) return undefined
  const value = cleanFollowValue(change.value)
  if (value === undefined) return undefined
  const record = snapshot().find(known => known.ref === ref)
  if (record?.confirm) return undefined
  const { section } = record ?? {}
  const identity = identityOf({ ref, component, label: label ?? record?.label, row: row ?? record?.row, section })
  return { ...identity, key, value }
}
