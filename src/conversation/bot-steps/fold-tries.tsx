import { groupTries } from './group-tries.ts'
import type { Step } from './step.ts'

const ORDINALS = ['a second', 'a third', 'a fourth']

/** Shows a tool that passed after some failures as one step. */
export function foldTries(steps: readonly Step[]): readonly Step[] {
  const items = steps.map(step => {
    const isOver = step.status === 'done' || step.status === 'error'
    return { step, tool: (isOver && step.tool) || '', ok: step.status === 'done' }
  })
  return groupTries(items).map(({ item: { step }, failedTries }) =>
    failedTries.length === 0
      ? step
      : foldedStep(
          step,
          failedTries.map(({ step: failed }) => failed.output),
        ),
  )
}

function foldedStep(step: Step, failedOutputs: readonly (string | undefined)[]): Step {
  const count = failedOutputs.length + 1
  const ordinal = ORDINALS[count - 2]
  const outputs = failedOutputs.map((output, index) => `Try ${index + 1} failed${output ? `:\n${output}` : ''}`)
  if (step.output) outputs.push(`Try ${count}:\n${step.output}`)
  return {
    ...step,
    label: (
      <>
        {step.label} · {ordinal ? `passed on ${ordinal} try` : `passed after ${count} tries`}
      </>
    ),
    output: outputs.join('\n'),
  }
}
