import type { Thread, ThreadControl } from '#modules/thread/data.ts'
import { threadRecords } from '#modules/thread/records.ts'
import { errorCodeOf } from '#src/lib/error-code.ts'
import { useRecords, useRecordsView } from '#src/records/records-binding.tsx'
import { useRows } from '#src/records/use-rows.ts'

type OpenedThread =
  | { readonly status: 'loading' }
  /** Someone who may not see it, or it is gone; known when it was seen before. */
  | { readonly status: 'cannot-open'; readonly known: boolean }
  | { readonly status: 'failed'; readonly retry: () => void }
  | ReadyThread

export type ReadyThread = {
  readonly status: 'ready'
  readonly thread: Thread
  /** Empty until it is known. */
  readonly can: readonly ThreadControl[]
  /** How far the read is that tells what the viewer may do. */
  readonly asked: 'known' | 'failed' | 'loading'
  readonly brief?: string
  readonly retry: () => void
}

/** A refusal that trying again doesn't change. */
const cannotOpenCodes = ['NOT_FOUND', 'FORBIDDEN', 'UNAUTHENTICATED']

export function useOpenedThread(id: string): OpenedThread {
  const { collections, views } = useRecords(threadRecords)
  const rows = useRows(collections.Thread, { id })
  const view = useRecordsView(threadRecords, 'view', { id })
  const [thread] = rows.data
  const hasFailed = view.status === 'error'
  const code = hasFailed ? errorCodeOf(view.error) : undefined
  const retry = () => void views.view({ id }).refresh()

  if (thread) {
    if (code === 'FORBIDDEN') return { status: 'cannot-open', known: true }
    const { can = [], brief } = view.data ?? {}
    const asked = hasFailed ? 'failed' : view.status === 'ready' ? 'known' : 'loading'
    return { status: 'ready', thread, can, asked, retry, ...(brief && { brief }) }
  }
  if (!hasFailed && rows.status !== 'error') return { status: 'loading' }
  if (code !== undefined && cannotOpenCodes.includes(code)) return { status: 'cannot-open', known: false }
  return {
    status: 'failed',
    retry() {
      collections.Thread.restart()
      retry()
    },
  }
}
