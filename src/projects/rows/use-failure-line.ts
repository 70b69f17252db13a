import { useState } from 'react'
import { failureMessage } from '#src/backend/failure-message.ts'
import type { RunningCommand } from '#src/records/commands/commands.ts'

/** One line for the last failure of several commands. Each new one clears it first. */
export function useFailureLine() {
  const [failure, setFailure] = useState<string>()
  return {
    failure,
    clear: () => setFailure(undefined),
    /** Answers whether it worked. The fallback is for a failure without words of its own. */
    run: async ({ result }: Pick<RunningCommand, 'result'>, fallback: string): Promise<boolean> => {
      setFailure(undefined)
      const settled = await result
      if (!settled.ok) setFailure(failureMessage(settled.error, fallback))
      return settled.ok
    },
  }
}
