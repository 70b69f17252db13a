import type { Source, Trigger } from '#modules/trigger/data.ts'
import { triggerRecords } from '#modules/trigger/records.ts'
import { isFailure } from '#src/backend/failure-message.ts'
import { useBusy } from '#src/forms/use-busy.ts'
import { useFormError } from '#src/forms/use-form-error.ts'
import { errorCodeOf } from '#src/lib/error-code.ts'
import { useKeyed } from '#src/lib/kept-keys.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { repeatOfDraft, type ScheduledTaskDraft } from './task-draft.ts'
import { newWebhookToken, webhookTokenHash } from './webhook-token.ts'

const PROBLEMS: Readonly<Record<string, string>> = {
  BAD_REPEAT: 'That schedule has no next time. Check the line and try again.',
  OVERTAKEN: 'Somebody else has changed it since.',
  NOT_FOUND: 'This task was deleted meanwhile.',
}

/** Makes a task, or changes the given one. */
export function useSaveTask(placeId: string, task: Trigger | undefined) {
  const { commands } = useRecords(triggerRecords)
  const keyed = useKeyed()
  const [error, setError] = useFormError()
  const [isBusy, save] = useBusy(async (draft: ScheduledTaskDraft) => {
    setError('')
    const { kind } = draft
    const repeat = kind === 'schedule' ? repeatOfDraft(draft) : undefined
    const source = await sourceOf(draft, task === undefined)
    const fields = {
      name: draft.name.trim(),
      what: draft.what.trim(),
      ...(repeat && { repeat }),
      ...(source && { source }),
    }
    const direct = { direct: true }
    const create = (requestId: string) =>
      commands.create({ placeId, kind, ...fields }, { ...direct, requestId }).settled
    try {
      const saved = await (task === undefined
        ? keyed('create', create, { sent: draft })
        : commands.change({ id: task.id, ...fields }, { ...direct, replaces: task }).settled)
      return saved.id
    } catch (failure) {
      if (isFailure(failure))
        setError(PROBLEMS[errorCodeOf(failure) ?? ''] ?? 'Couldn’t save the task. Try again in a moment.')
      return undefined
    }
  })
  return {
    isBusy,
    error,
    /** Answers the task's id when it was saved. */
    save,
  }
}

async function sourceOf(draft: ScheduledTaskDraft, isNew: boolean): Promise<Source | undefined> {
  const { kind, githubEvent, webhookToken } = draft
  if (kind === 'github') return { kind, key: githubEvent.trim() }
  // A task whose token wasn't changed keeps the one it has.
  if (kind !== 'webhook' || !(isNew || webhookToken)) return undefined
  return { kind, key: await webhookTokenHash(webhookToken || newWebhookToken()) }
}
