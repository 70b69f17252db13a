import { z } from '#core/zod.ts'
import { Outcome } from '#modules/computer/data.ts'

export type RunnerCall = z.output<typeof runnerCall>
export const runnerCall = z.discriminatedUnion('kind', [
  z.object({
    kind: z.literal('run'),
    /** Where the command runs. */
    folder: z.string(),
    /** One line for the system's shell. */
    command: z.string(),
    timeoutMs: z.int().positive().optional(),
  }),
  z.object({ kind: z.literal('read'), folder: z.string(), path: z.string() }),
  z.object({ kind: z.literal('write'), folder: z.string(), path: z.string(), content: z.string() }),
])

export const runnerRequest = z.object({ id: z.string(), folders: z.array(z.string()), call: runnerCall })

/** Ends the command of the request with this id. */
export const runnerCancel = z.object({ kind: z.literal('cancel'), id: z.string() })

/** What the main process sends. */
export const runnerMessage = z.union([runnerCancel, runnerRequest])

/** The backend gets it as it is. */
export type RunnerOutcome = Outcome
export const runnerOutcome = Outcome

/** The process at the root of a command's tree, told as soon as it runs. */
export const runnerBegun = z.object({ id: z.string(), root: z.int().positive() })

/** What the helper answers. */
export const runnerReply = z.object({ id: z.string(), outcome: runnerOutcome })

/** The answer to a call that failed for a reason nobody foresaw. */
export const couldNotRun = (error: unknown): RunnerOutcome => ({
  error: (error instanceof Error && error.message) || 'The command could not run.',
})
