import type { Trigger } from '#modules/trigger/data.ts'
import { triggerRecords } from '#modules/trigger/records.ts'
import { toastFailure } from '#src/backend/failure-message.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { textIn } from '#src/host/drafts/drafts.ts'
import { deletePlace } from '#src/host/drafts/lost-drafts.ts'
import { useKeyed } from '#src/lib/kept-keys.ts'
import { oneAtATime } from '#src/lib/one-at-a-time.ts'
import { useRecords, useRecordsView } from '#src/records/records-binding.tsx'
import { taskKinds } from './task-draft.ts'

const MAX_LISTED = 200

/** What a project does on its own. */
export function useScheduledTasks(placeId: string) {
  const { status, data } = useRecordsView(triggerRecords, 'listForPlace', { placeId, limit: MAX_LISTED })
  return { status, tasks: data?.filter(({ kind }) => taskKinds.some(({ id }) => id === kind)) }
}

type TaskId = Pick<Trigger, 'id' | 'placeId'>

/** Where the texts of a task are written. */
export const taskPlace = ({ id, placeId }: TaskId) => textIn(placeId, `task:${id}`)

const firingsOf = (placeId: string) => ({ placeId, limit: MAX_LISTED })

/** When the project's triggers fired last, and whether there may be more. */
export function useFirings(placeId: string) {
  const firings = useRecordsView(triggerRecords, 'listFirings', firingsOf(placeId)).data ?? []
  return { firings, areCut: firings.length >= MAX_LISTED }
}

/** A failure shows as a notice. */
export function useTaskActions(task: TaskId) {
  const { id } = task
  const { commands, views } = useRecords(triggerRecords)
  const keyed = useKeyed()
  const direct = { direct: true }
  return {
    runNow: () =>
      oneAtATime(`run ${id}`, async () => {
        const fire = (key: string) => settleCommand(commands.fire({ id, cause: `now:${key}` }, direct))
        const { data } = views.listFirings(firingsOf(task.placeId)).getSnapshot()
        const hasRun = (key: string) => data?.some(({ cause }) => cause === `now:${key}`) ?? false
        await toastFailure(keyed('run', fire, { shows: hasRun }))
      }),
    /** Answers whether it is. */
    turn: async (on: boolean) =>
      (await toastFailure(settleCommand(commands[on ? 'turnOn' : 'pause']({ id }, direct)))) !== undefined,
    /** Answers whether it is gone. */
    remove: () =>
      deletePlace(
        taskPlace(task),
        async () => (await toastFailure(settleCommand(commands.remove({ id }, direct)))) !== undefined,
      ),
  }
}
