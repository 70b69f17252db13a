import { groupTries } from '../bot-steps/group-tries.ts'
import type { SessionItem } from './session-items.ts'
import type { SessionRow, SessionStep } from './session-row.ts'

type Segment =
  | { readonly step: SessionStep }
  | { readonly key: string; readonly text: string; readonly writing: boolean }

/** What the worker did and said without a break: one row. */
type Run = { readonly key: string; readonly at: string | undefined; readonly segments: readonly Segment[] }

const wakeLines: Readonly<Record<string, string>> = {
  schedule: 'A schedule woke this thread',
  pullRequest: 'A pull request woke this thread',
  channel: 'A channel message woke this thread',
}

/** The rows that a session's items make. */
export function foldSessionRows(items: readonly SessionItem[]): readonly SessionRow[] {
  const rows: SessionRow[] = []
  let run: Run | undefined
  const add = ({ key, at }: SessionItem, segments: readonly Segment[]) => {
    run = { key, at, ...run, segments: [...(run?.segments ?? []), ...segments] }
  }
  const close = () => {
    if (run) rows.push(replyRow(run))
    run = undefined
  }
  for (const item of items) {
    const { key, at } = item
    switch (item.kind) {
      case 'steps':
        add(
          item,
          item.steps.map(step => ({ step })),
        )
        if (item.status === 'ended') close()
        break
      case 'reply':
        add(item, [{ key, text: item.text, writing: item.status === 'writing' }])
        if (item.status === 'ended') close()
        break
      case 'message': {
        close()
        const { by, text, status, files } = item
        rows.push({
          kind: 'person',
          key,
          at,
          by,
          text,
          sending: status === 'sending',
          failed: status === 'failed',
          files,
        })
        break
      }
      case 'wake':
        close()
        if (item.what === 'reminder') break // the worker set it for itself
        rows.push({ kind: 'wake', key, at, line: wakeLines[item.what] ?? 'This thread was woken' })
        break
      case 'problem':
        close()
        rows.push({ kind: 'problem', key, at })
    }
  }
  close()
  return rows
}

/** Its last text is what it answers; what it said before are notes between its steps. */
function replyRow({ key, at, segments }: Run): SessionRow {
  const last = segments.findLast(segment => 'text' in segment)
  const steps = segments.flatMap((segment): readonly SessionStep[] => {
    if (segment === last) return []
    if ('step' in segment) return [segment.step]
    return [{ key: segment.key, tool: 'say', ok: true, said: segment.text }]
  })
  const folded = groupTries(steps).map(({ item, failedTries }) =>
    failedTries.length > 0 ? { ...item, retried: true } : item,
  )
  return { kind: 'reply', key, at, text: last?.text ?? '', writing: last?.writing ?? false, steps: folded }
}
