import { useState } from 'react'
import { askRecords } from '#modules/ask/records.ts'
import { backgroundMessageRecords } from '#modules/background-message/records.ts'
import { cardRecords } from '#modules/card/records.ts'
import { fileRecords } from '#modules/file/records.ts'
import { outputRecords } from '#modules/output/records.ts'
import { triggerRecords } from '#modules/trigger/records.ts'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import { refetchAll } from '#src/places/directory/directory-query.ts'
import { useProjectThreads } from '#src/places/projects/use-project-threads.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { useRows } from '#src/records/use-rows.ts'
import type { ViewState } from '#src/records/view.ts'
import { usePullRequests } from '../pull-requests/use-pull-requests.ts'
import { failingSources } from '../set-aside/waiting.ts'

/** All that belongs to a project, read at once. */
export function useWorkspaceRecords(projectId: string) {
  const place = { placeId: projectId }
  const threads = useProjectThreads(projectId)
  const pulls = usePullRequests(projectId)
  const outputs = useRows(useRecords(outputRecords).collections.Output, { projectId })
  const cards = useRows(useRecords(cardRecords).collections.Card, { projectId })
  const files = useNativeView(fileRecords, 'list', place)
  const waitingAsks = useNativeView(askRecords, 'listForPlace', place)
  const asks = useNativeView(askRecords, 'listForPlace', { ...place, closed: true })
  const messages = useNativeView(backgroundMessageRecords, 'listForPlace', place)
  const firings = useNativeView(triggerRecords, 'listFirings', place)

  const waitingReads = [asks, messages, firings]
  const failures = failingSources(threads.failed, waitingReads)
  const [retrying, setRetrying] = useState(false)
  const readWaiting = refetchAll(...waitingReads) // a failure shows in the views
  return {
    threads: threads.rows,
    sideQuestions: threads.sideQuestions,
    // A thread's row tells of all these, and would grow under the pointer.
    loadingThreads: threads.loading || isAnyLoading(pulls, cards, waitingAsks),
    loadingContents: isAnyLoading(pulls, outputs, cards, files),
    pulls: pulls.data ?? none,
    outputs: outputs.data,
    cards: cards.data,
    files: files.data ?? none,
    waitingAsks: waitingAsks.data ?? none,
    asks: asks.data ?? none,
    messages: messages.data ?? none,
    firings: firings.data ?? none,
    failures,
    retrying,
    retryThreads: threads.retry,
    async retryWaiting() {
      if (retrying) return
      setRetrying(true)
      await readWaiting()
      setRetrying(false)
    },
  }
}

const none: readonly never[] = []

const isAnyLoading = (...reads: readonly Pick<ViewState, 'status'>[]) =>
  reads.some(({ status }) => status === 'loading')
