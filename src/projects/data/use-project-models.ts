import type { ModelStep, ProjectModels } from '#src/models/settings/project-model-settings.tsx'
import { type StepModel, useCoordinatorStepModel, useThreadsStepModel } from '#src/models/settings/use-step-model.ts'

/** What a project's bots run on, for its settings. Nothing while no model is offered. */
export function useProjectModels(projectId: string): ProjectModels | undefined {
  const threads = useThreadsStepModel(projectId)
  const coordinator = useCoordinatorStepModel(projectId)
  if (!threads || !coordinator) return undefined
  const offered = threads.models.length > 0 ? threads.models : coordinator.models
  if (offered.length === 0) return undefined
  const steps: Readonly<Record<ModelStep, StepModel>> = { threads, coordinator }
  return {
    options: offered.map(({ id, name, maker }) => ({ id, name, provider: maker })),
    coordinator: setHere(coordinator),
    threads: setHere(threads),
    effort: { coordinator: coordinator.effort, threads: threads.effort },
    onSave: (step, model) => steps[step].onSave(model),
    onSaveEffort: (step, effort) => steps[step].onSaveEffort(effort),
  }
}

const setHere = ({ source, value }: StepModel) => (source === 'here' ? value : null)
