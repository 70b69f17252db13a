import { useCallback, useMemo } from 'react'
import { askRecords } from '#modules/ask/records.ts'
import { backgroundMessageRecords } from '#modules/background-message/records.ts'
import { bindingRecords } from '#modules/binding/records.ts'
import { environmentRecords } from '#modules/environment/records.ts'
import { threadPlaceId } from '#modules/project/place.ts'
import type { Round } from '#modules/review/data.ts'
import { roundsRecords } from '#modules/review/records.ts'
import { threadRecords } from '#modules/thread/records.ts'
import { useCombinedViews } from '#src/records/combined-views.ts'
import { useRecords, useRecordsView } from '#src/records/records-binding.tsx'
import { useRows } from '#src/records/use-rows.ts'
import type { View, ViewState } from '#src/records/view.ts'
import { usePullRequests } from '../pull-requests/use-pull-requests.ts'
import { asksFromThread, type ThreadRecordRow, threadRecordRows } from './thread-record-rows.ts'

/** What happened in a thread beside its messages. What can't be read is left out. */
export function useThreadRecords(projectId: string, threadId: string): readonly ThreadRecordRow[] {
  const placeId = threadPlaceId(projectId, threadId)
  const { data: ownAsks } = useRecordsView(askRecords, 'listForPlace', { placeId, closed: true })
  const { data: projectAsks } = useRecordsView(askRecords, 'listForPlace', { placeId: projectId, closed: true })
  const { data: messages } = useRecordsView(backgroundMessageRecords, 'listForPlace', { placeId: projectId })
  const { data: machineUses } = useRecordsView(environmentRecords, 'listMachineUses', { placeId })
  const { data: bindings } = useRecordsView(bindingRecords, 'list', { placeId })
  const { collections } = useRecords(threadRecords)
  const backAt = useRows(collections.Thread, { id: threadId, projectId }).data[0]?.backAt
  const rounds = useRounds(projectId, threadId)

  return useMemo(
    () =>
      threadRecordRows({
        projectId,
        threadId,
        asks: [...(ownAsks ?? []), ...asksFromThread(threadId, projectAsks ?? [])],
        messages: messages ?? [],
        machineUses: machineUses ?? [],
        ...(backAt && { backAt }),
        bindings: bindings ?? [],
        rounds,
      }),
    [projectId, threadId, ownAsks, projectAsks, messages, machineUses, backAt, bindings, rounds],
  )
}

/** Of all the thread's pull requests. */
function useRounds(projectId: string, threadId: string): readonly Round[] {
  const { data: pulls = [] } = usePullRequests(projectId)
  const { views } = useRecords(roundsRecords)
  return useCombinedViews(
    pulls.filter(pull => pull.threadId === threadId).map(({ id }) => id),
    useCallback(pullRequestId => roundsOf(views.get({ pullRequestId })), [views]),
  ).all
}

type RoundsAnswer = { readonly rounds: readonly Round[] }

function roundsOf({ subscribe, getSnapshot, refresh }: Omit<View<RoundsAnswer>, 'seed'>) {
  let seen: ViewState<RoundsAnswer> | undefined
  let rounds: ViewState<readonly Round[]> = { status: 'loading' }
  return {
    subscribe,
    refresh,
    getSnapshot() {
      const state = getSnapshot()
      if (state !== seen) {
        seen = state
        rounds = { ...state, data: state.data?.rounds }
      }
      return rounds
    },
  }
}
