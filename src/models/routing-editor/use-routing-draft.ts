import { useState } from 'react'
import { failureMessage } from '#src/backend/failure-message.ts'
import { useBusy } from '#src/forms/use-busy.ts'
import { type RoutingChoice, routingProblems } from '../routing/routing-choice.ts'
import type { RoutingPreview } from '../routing/routing-aids.ts'
import type { ShownModel } from '../shown-model.ts'

export type RoutingDraftProps = {
  readonly policy: RoutingChoice
  readonly models: readonly ShownModel[]
  /** It can be saved as it stands, since the bot doesn't run on it yet. */
  readonly activate?: boolean
  readonly onGenerate: (choice: RoutingChoice, instructions: string) => Promise<{ readonly policy: RoutingChoice }>
  readonly onSave: (choice: RoutingChoice) => Promise<void>
  readonly onPreview: (choice: RoutingChoice, example: string) => Promise<RoutingPreview>
  readonly onClose: () => void
}

type RoutingAction = 'save' | 'generate' | 'preview'

/** A routing while it is written. One thing is done with it at a time. */
export function useRoutingDraft(props: RoutingDraftProps) {
  const { policy, models, activate = false, onGenerate, onSave, onPreview, onClose } = props
  const base = customOf(policy)
  const [draft, setDraft] = useState<RoutingChoice>()
  const [running, setRunning] = useState<RoutingAction>()
  const [error, setError] = useState('')
  const [hasMatched, setMatched] = useState(false)
  const [preview, setPreview] = useState<RoutingPreview>()
  const [search, setSearch] = useState('')
  const choice = draft ?? base
  const problems = routingProblems(choice, models)

  const [isBusy, run] = useBusy(async (action: RoutingAction, work: () => Promise<void>, failure: string) => {
    setRunning(action)
    setError('')
    try {
      await work()
    } catch (thrown) {
      const told = failureMessage(thrown, failure)
      setError(action === 'save' ? `${told} Your draft is still here.` : told)
    } finally {
      setRunning(undefined)
    }
  })
  return {
    choice,
    problems,
    hasDraft: draft !== undefined,
    isChanged: activate || JSON.stringify(choice) !== JSON.stringify(base),
    isBusy,
    running,
    error,
    hasMatched,
    preview,
    /** Among the models. */
    search,
    setSearch,
    clearPreview: () => setPreview(undefined),
    edit: (fields: Partial<RoutingChoice>) => {
      if (isBusy) return
      setDraft({ ...choice, ...fields, preset: 'custom' })
      setError('')
      setPreview(undefined)
      setMatched(false)
    },
    async save() {
      if (problems.length > 0) return
      const work = async () => {
        await onSave(choice)
        onClose()
      }
      await run('save', work, "Couldn't save routing.")
    },
    async match() {
      const instructions = choice.prompt
      if (!instructions.trim()) return
      const work = async () => {
        const { policy: matched } = await onGenerate(choice, instructions)
        setDraft({ ...matched, prompt: instructions })
        setPreview(undefined)
        setSearch('')
        setMatched(true)
      }
      await run('generate', work, "Couldn't match models. Try again.")
    },
    async tryExample(example: string) {
      if (problems.length > 0 || !example.trim()) return
      setPreview(undefined)
      await run('preview', async () => setPreview(await onPreview(choice, example)), "Couldn't try routing.")
    },
  }
}
export type RoutingDraft = ReturnType<typeof useRoutingDraft>

/** A ready-made routing becomes one's own with the models that it counts on. */
function customOf(policy: RoutingChoice): RoutingChoice {
  const { preset, candidates, uses, fallback } = policy
  if (preset === 'custom') return policy
  const counted = candidates.filter(id => uses[id] !== undefined || id === fallback)
  return { ...policy, preset: 'custom', candidates: counted, uses: {} }
}
