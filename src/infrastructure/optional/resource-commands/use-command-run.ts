import { useRef, useState } from 'react'
import { isAgentSource } from '#kit/core/state/change-source.ts'
import type { A2uiAction } from '#src/agent/surfaces/surface-host.ts'
import type { OperationInput } from '../../views/format/operation-input.ts'
import type { OperationPreview } from '../../views/runtime/operation-preview.ts'
import type {
  CommandRunResult,
  ResourceCommand,
  ResourceCommandsGateway,
} from '../../views/runtime/resource-commands.ts'
import { readCommandSubmission } from '../command-form/command-submission.ts'
import { COMMAND_SURFACE, SUBMIT } from '../command-form/command-surface.ts'
import type { CommandForm } from '../command-form/compile-command-form.ts'
import { classifyCommandError, type CommandFailure } from './classify-command-error.ts'

export type OpenCommand = {
  readonly nodeId: string
  readonly command: ResourceCommand
  /** Of the connection for which the command was listed. */
  readonly binding: string
  readonly gateway: ResourceCommandsGateway
}

type Review = { readonly input: OperationInput; readonly preview: OperationPreview }

type RunState = {
  readonly busy?: 'preparing' | 'running'
  readonly review?: Review
  readonly result?: CommandRunResult
  readonly error?: CommandFailure
}

/** A change is reviewed first, and so is what may be one, where the gateway can prepare that. */
export const isReviewedFirst = ({ effect, executionPolicy }: ResourceCommand, gateway: ResourceCommandsGateway) =>
  effect === 'write' || (executionPolicy?.effectEvidence === 'unknown' && gateway.preview !== undefined)

/** Runs a command, one step at a time. */
export function useCommandRun({ nodeId, command, binding, gateway }: OpenCommand, form: CommandForm | undefined) {
  const [state, setState] = useState<RunState>({})
  const isBusy = useRef(false)
  const { id, version } = command

  /** A person reads the notice; an agent must hear that its press has failed. */
  const fail = (error: CommandFailure, byAgent: boolean) => {
    setState(({ result }) => ({ result, error }))
    if (byAgent) throw new Error(error.message)
  }

  /** What comes of it takes the place of all that was there. */
  const once = async (start: RunState, byAgent: boolean, work: () => Promise<RunState>) => {
    if (isBusy.current) return
    isBusy.current = true
    setState(start)
    const outcome = await work().catch((error: unknown) => ({ failure: classifyCommandError(error, 'run') }))
    isBusy.current = false
    if ('failure' in outcome) fail(outcome.failure, byAgent)
    else setState(outcome)
  }

  const run = (input: OperationInput, byAgent: boolean, review?: Review) =>
    once({ busy: 'running', review }, byAgent, async () => {
      const confirmed = review !== undefined
      const proposal = review?.preview.proposal
      return { result: await gateway.run(nodeId, { id, version }, input, byAgent, confirmed, binding, proposal) }
    })

  const prepare = (input: OperationInput, byAgent: boolean) =>
    once({ busy: 'preparing' }, byAgent, async () => {
      if (!gateway.preview) throw new Error('This connection can’t prepare a review.')
      return { review: { input, preview: await gateway.preview(nodeId, { id, version }, input, byAgent, binding) } }
    })

  return {
    ...state,

    submit: async ({ action }: A2uiAction) => {
      const isSubmit = action.name === SUBMIT && action.sourceComponentId === SUBMIT
      if (!form || !isSubmit || action.surfaceId !== COMMAND_SURFACE || isBusy.current || state.review) return
      const byAgent = isAgentSource()
      const input = readCommandSubmission(form, action.context, command.inputSchema)
      if (!input) return fail(incomplete, byAgent)
      await (isReviewedFirst(command, gateway) ? prepare(input, byAgent) : run(input, byAgent))
    },

    /** Sends what was reviewed, whatever the form says by now. */
    confirm: async (byAgent: boolean) => state.review && run(state.review.input, byAgent, state.review),
    keepEditing: () => setState({}),
  }
}

const incomplete: CommandFailure = {
  kind: 'other',
  message: 'Complete the inputs using their types and constraints. Structured fields need valid JSON.',
}
