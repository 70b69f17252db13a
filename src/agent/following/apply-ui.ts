import { deepEqualValues } from '#kit/core/state/equality.ts'
import { setterOf } from '../components/component-interface.ts'
import type { AgentRecord } from '../components/component-record.ts'
import type { Agent } from '../tools/create-agent.ts'
import type { FollowUiEntry } from './follow-messages.ts'
import { isHiddenFromFollow, OVERLAYS, rowOf } from './followed-components.ts'

type FollowAgent = Pick<Agent, 'snapshot' | 'act'>

const DIALOG = 'dialog'

/**
 * Gives the entries that didn't take; nothing once the signal aborts. Dialogs stay as they are where the leader's layout
 * says which is open: it comes without an entry.
 */
export async function applyFollowUi(
  agent: FollowAgent,
  given: readonly FollowUiEntry[],
  signal: AbortSignal,
  isDialogInLayout = false,
): Promise<readonly FollowUiEntry[]> {
  const entries = isDialogInLayout
    ? given.filter(({ component, key }) => component !== DIALOG || key !== 'open')
    : given
  const apply = async (some: readonly FollowUiEntry[]) => {
    const failed: FollowUiEntry[] = []
    for (const entry of some) {
      if (signal.aborted) return []
      const hasTaken = await applyFollowChange(agent, entry, signal).catch(() => false)
      if (!hasTaken) failed.push(entry)
    }
    return failed
  }
  await closeOthers(agent, entries, signal, isDialogInLayout ? DIALOG : undefined)
  const sorted = entries.toSorted((a, b) => rankOf(a) - rankOf(b))
  const early = await apply(sorted.filter(({ key }) => key !== 'open'))
  const unopened = await apply(sorted.filter(({ key }) => key === 'open'))
  // What stands in an overlay is there only now.
  const late = await apply(early)
  return signal.aborted ? [] : [...unopened, ...late]
}

/** True when the component holds the value by now. */
export async function applyFollowChange(
  agent: FollowAgent,
  entry: FollowUiEntry,
  signal?: AbortSignal,
): Promise<boolean> {
  const { key, value } = entry
  const target = findFollowTarget(agent.snapshot(), entry)
  if (!target) return false
  if (deepEqualValues(target[key], value)) return true
  const { ok } = await agent.act({ steps: [{ ref: target.ref, action: setterOf(key), args: [value] }] }, { signal })
  return ok
}

/** Closes what isn't open among the entries, but for the kind that is spared. */
export async function closeOthers(
  agent: FollowAgent,
  entries: readonly FollowUiEntry[],
  signal: AbortSignal,
  spared: string | undefined,
) {
  const keyOf = ({ component, label = '', section = '' }: Pick<AgentRecord, 'component' | 'label' | 'section'>) =>
    [component, label, section].join(':')
  const open = new Set(entries.filter(({ key, value }) => key === 'open' && value === true).map(keyOf))
  for (const record of agent.snapshot()) {
    const isOther =
      record.open === true && !record.offPage && OVERLAYS.has(record.component) && !open.has(keyOf(record))
    if (record.component === spared) continue
    if (!isOther || !record.actions.includes('setOpen') || isHiddenFromFollow(record)) continue
    if (signal.aborted) return
    await agent.act({ steps: [{ ref: record.ref, action: 'setOpen', args: [false] }] }, { signal }).catch(() => {}) // stays open
  }
}

const HOLD_OTHERS = new Set(['tabs', 'segmented-control', 'accordion', 'collapsible'])

/** What decides about which other components there are comes first. */
const rankOf = ({ component, key }: FollowUiEntry) =>
  HOLD_OTHERS.has(component) ? 0 : component === 'resizable' ? 1 : key === 'open' ? 3 : 2

/** The component of this page that a leader's entry means, if follow mode may change it. */
export function findFollowTarget(snapshot: readonly AgentRecord[], entry: FollowUiEntry): AgentRecord | undefined {
  const { component, key, label, altLabel, section, row } = entry
  const action = setterOf(key)
  const candidates = snapshot.filter(
    record =>
      record.component === component &&
      !record.offPage &&
      !record.disabled &&
      !record.confirm &&
      record.actions.includes(action) &&
      !isHiddenFromFollow(record),
  )
  const inSection = candidates.filter(record => section && record.section === section)
  if (!label && !altLabel) return onlyOne(inSection) ?? onlyOne(candidates)

  const isNamed = (record: AgentRecord) => record.label !== undefined && [label, altLabel].includes(record.label)
  const matches = candidates.filter(isNamed)
  const sameSection = inSection.filter(isNamed)
  const nearest = (section ? sameSection : matches).filter(record => !row || rowOf(record) === row)
  // Without either, all that is known of the place is the page.
  if ((section || row) && nearest.length > 0) return onlyOne(nearest) ?? openOne(nearest) ?? nearest[0]
  if (sameSection.length === 1) return sameSection[0]
  if (matches.length > 0) return onlyOne(matches) ?? openOne(matches)
  return key === 'open' ? onlyOne(candidates) : undefined
}

const onlyOne = (records: readonly AgentRecord[]) => (records.length === 1 ? records[0] : undefined)
const openOne = (records: readonly AgentRecord[]) => records.find(({ open }) => open === true)
