import { MwGrid, MwRow, MwStack } from '#design/layout/stacks.tsx'
import { Meta, Text } from '#design/type/text.tsx'
import type { Effort } from '#modules/model/data.ts'
import type { ShownModel } from '../shown-model.ts'
import { ModelEffortField } from './model-effort-field.tsx'
import { effortLevels } from './use-step-model.ts'

export type ModelStep = 'coordinator' | 'threads'

export type ProjectModels = {
  readonly options: readonly ShownModel[]
  /** Null: nothing is set here. */
  readonly coordinator: string | null
  readonly threads: string | null
  readonly effort?: Readonly<Record<ModelStep, Effort | null>>
  readonly onSave: (step: ModelStep, model: string | null) => Promise<void>
  readonly onSaveEffort?: (step: ModelStep, effort: Effort | null) => Promise<void>
}

const effortOptions = (['low', 'medium', 'high'] as const).map(id => ({ id, name: effortLevels[id] }))

const steps = [
  { step: 'coordinator', heading: 'Coordinator' },
  { step: 'threads', heading: 'Threads' },
] as const

type ProjectModelSettingsProps = {
  readonly models: ProjectModels
  readonly note?: string
  readonly disabled?: boolean
}

/** What a project's bots run on. */
export function ProjectModelSettings(props: ProjectModelSettingsProps) {
  const { models, note = 'A change applies from a bot’s next turn.', disabled } = props
  const { options, effort, onSave, onSaveEffort } = models
  return (
    <MwStack as="section" aria-label="Models" gap={4}>
      <MwGrid tile="medium" gap={4}>
        {steps.map(({ step, heading }) => (
          <MwStack key={step} gap={2}>
            <Text as="h3" variant="fieldLabel">
              {heading}
            </Text>
            <MwRow align="start">
              <ModelEffortField
                id={`project-model-${step}`}
                name={`${heading} model`}
                options={options}
                value={models[step]}
                disabled={disabled}
                onSave={model => onSave(step, model)}
              />
              {effort && onSaveEffort && (
                <ModelEffortField
                  kind="effort"
                  id={`project-effort-${step}`}
                  name={`${heading} effort`}
                  options={effortOptions}
                  value={effort[step]}
                  disabled={disabled}
                  onSave={chosen => onSaveEffort(step, effortOf(chosen))}
                />
              )}
            </MwRow>
          </MwStack>
        ))}
      </MwGrid>
      <Meta>{note}</Meta>
    </MwStack>
  )
}

const effortOf = (id: string | null) => effortOptions.find(option => option.id === id)?.id ?? null
