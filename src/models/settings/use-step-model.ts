import type { Effort, Model, StepRow } from '#modules/model/data.ts'
import { modelRecords } from '#modules/model/records.ts'
import { COULD_NOT_SAVE, isFailure } from '#src/backend/failure-message.ts'
import { createTurns } from '#src/lib/in-turn.ts'
import { useRecords, useRecordsView } from '#src/records/records-binding.tsx'
import type { CommandResult } from '#src/records/commands/commands.ts'

/** "write" is what threads run on. */
type Step = StepRow['step']

export type StepModel = {
  /** The model that holds, wherever it is set; null until that is known. */
  readonly value: string | null
  readonly effort: Effort | null
  readonly source: StepRow['source']
  readonly models: readonly Model[]
  /** Null lets the wider place decide again. */
  readonly onSave: (model: string | null) => Promise<void>
  readonly onSaveEffort: (effort: Effort | null) => Promise<void>
}

export const effortLevels: Readonly<Record<Effort, string>> = { low: 'Low', medium: 'Medium', high: 'High' }

export const effortChoices = [
  { value: null, label: 'Default effort' },
  { value: 'low', label: 'Low effort' },
  { value: 'medium', label: 'Medium effort' },
  { value: 'high', label: 'High effort' },
] as const

export const useThreadsStepModel = (placeId: string | undefined) => useStepModel(placeId, 'write')
export const useCoordinatorStepModel = (placeId: string | undefined) => useStepModel(placeId, 'coordinator')

const inTurn = createTurns()

/** What a step of the work at a place runs on, and the way to change it there. */
export function useStepModel(placeId: string | undefined, step: Step): StepModel | undefined {
  const input = placeId ? { placeId } : undefined
  const { commands, views } = useRecords(modelRecords)
  const rows = useRecordsView(modelRecords, 'forPlace', input).data?.rows
  const { data: models = [] } = useRecordsView(modelRecords, 'list', input)
  if (!placeId) return undefined

  const row = rows?.find(known => known.step === step)
  const set = (model: string, effort: Effort | null | undefined) =>
    saved(commands.setStep({ placeId, step, model, ...(effort && { effort }) }, { direct: true }))
  /** The model and the effort are saved as one: each choice goes on from what the last one has led to. */
  const change = (save: (now?: StepRow) => Promise<void>) =>
    inTurn([`${placeId} ${step}`], async () => {
      const { getSnapshot, refresh } = views.forPlace({ placeId })
      await save(getSnapshot().data?.rows.find(known => known.step === step))
      await refresh()
    })
  return {
    value: row?.model ?? null,
    effort: row?.effort ?? null,
    source: row?.source ?? 'default',
    models,
    onSave: model =>
      change(now =>
        model === null ? saved(commands.clearStep({ placeId, step }, { direct: true })) : set(model, now?.effort),
      ),
    async onSaveEffort(effort) {
      if (!row) throw new Error('Still loading. Try again in a moment.')
      await change((now = row) => set(now.model, effort))
    },
  }
}

async function saved({ result }: { readonly result: Promise<CommandResult> }): Promise<void> {
  const answer = await result
  if (!answer.ok) throw isFailure(answer.error) ? new Error(COULD_NOT_SAVE) : answer.error
}
