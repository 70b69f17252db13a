import { lookUp } from '#src/lib/look-up.ts'
import { groupTries } from '../bot-steps/group-tries.ts'
import type { SessionItem } from './session-items.ts'
import type { SessionRow, SessionStep } from './session-row.ts'

/** What makes one row: a single item, or all that the worker did and said without a break. */
type Run = readonly SessionItem[]

/** Rows by the first item of their run. While nothing in it changes a row stays the same, and isn't drawn again. */
const known = new WeakMap<SessionItem, { readonly run: Run; readonly row: SessionRow | undefined }>()

/** The rows that a session's items make. */
export const foldSessionRows = (items: readonly SessionItem[]): readonly SessionRow[] =>
  runsOf(items).flatMap(run => {
    const [first] = run
    if (!first) return []
    const last = known.get(first)
    if (last?.run.length === run.length && last.run.every((item, index) => item === run[index])) return last.row ?? []
    const row = rowOf(first, run)
    known.set(first, { run, row })
    return row ?? []
  })

function runsOf(items: readonly SessionItem[]): readonly Run[] {
  const runs: SessionItem[][] = []
  let open: SessionItem[] | undefined
  for (const item of items) {
    const isWork = item.kind === 'steps' || item.kind === 'reply'
    const run = (isWork && open) || []
    if (run.length === 0) runs.push(run)
    run.push(item)
    open = isWork && item.status !== 'ended' ? run : undefined
  }
  return runs
}

const wakeLines: Readonly<Record<string, string>> = {
  schedule: 'A schedule woke this thread',
  pullRequest: 'A pull request woke this thread',
  channel: 'A channel message woke this thread',
}

function rowOf(first: SessionItem, run: Run): SessionRow | undefined {
  const { key, at } = first
  switch (first.kind) {
    case 'message': {
      const { id, by, text, status, files } = first
      return {
        kind: 'person',
        key,
        at,
        id,
        by,
        text,
        sending: status === 'sending',
        failed: status === 'failed',
        files,
      }
    }
    case 'wake':
      if (first.what === 'reminder') return undefined // the worker set it for itself
      return { kind: 'wake', key, at, line: lookUp(wakeLines, first.what) ?? 'This thread was woken' }
    case 'problem':
      return { kind: 'problem', key, at }
    default:
      return { kind: 'reply', key, at, ...answerOf(run) }
  }
}

/** The last text is what the worker answers; what it said before are notes between its steps. */
function answerOf(run: Run) {
  const last = run.findLast(item => item.kind === 'reply')
  const steps = run.flatMap((item): readonly SessionStep[] => {
    if (item.kind === 'steps') return item.steps
    return item === last || item.kind !== 'reply' ? [] : [{ key: item.key, tool: 'say', ok: true, said: item.text }]
  })
  return {
    text: last?.text ?? '',
    writing: last?.status === 'writing',
    steps: groupTries(steps).map(({ item, failedTries }) =>
      failedTries.length > 0 ? { ...item, retried: true } : item,
    ),
  }
}
