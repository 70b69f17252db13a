import { MwMessageStepLine } from '#design/steps/work-lines.tsx'
import { foldTries } from './fold-tries.tsx'
import { StepRow } from './step-row.tsx'
import type { Step } from './step.ts'

type StepListProps = {
  readonly steps: readonly Step[]
  /** Whether several steps start open. */
  readonly defaultOpen?: boolean
}

/** What a bot did, in few lines. What it does right now stands apart, so that it is always seen. */
export function StepList({ steps, defaultOpen }: StepListProps) {
  const last = steps.at(-1)
  const current = last?.status === 'running' || last?.status === 'stopped' ? last : undefined
  const past = foldTries(current ? steps.slice(0, -1) : steps)
  const [only] = past
  return (
    <div>
      {past.length > 1 ? <StepGroup steps={past} defaultOpen={defaultOpen} /> : only && <StepRow step={only} />}
      {current && <StepRow key={current.key} step={current} />}
    </div>
  )
}

export function StepGroup({ steps, defaultOpen }: StepListProps) {
  const failed = steps.filter(({ status }) => status === 'error').length
  return (
    <MwMessageStepLine
      label={`${steps.length} steps${failed > 0 ? `, ${failed} failed` : ''}`}
      status={failed > 0 ? 'failed' : 'done'}
      defaultOpen={defaultOpen}
    >
      {steps.map((step, index) => (
        <StepRow key={step.key ?? index} step={step} />
      ))}
    </MwMessageStepLine>
  )
}
