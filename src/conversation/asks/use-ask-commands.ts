import { askRecords } from '#modules/ask/records.ts'
import type { CommandResult } from '#src/records/commands/commands.ts'
import { useRecords } from '#src/records/records-binding.tsx'

type Answer = { readonly value?: string; readonly values?: string[] }

/** The person waits for the outcome, so nothing is stored to be sent later. */
const atOnce = { direct: true } as const

/** Answers a question or takes it back. Fails with a sentence for the person. */
export function useAskCommands(id: string) {
  const { answer, withdraw } = useRecords(askRecords).commands
  return {
    answer: (given: Answer) => settled(answer({ id, ...given }, atOnce).result),
    withdraw: (outcome: string) => settled(withdraw({ id, outcome }, atOnce).result),
  }
}

async function settled(result: Promise<CommandResult>): Promise<void> {
  const outcome = await result
  if (!outcome.ok) throw new Error('The answer didn’t go through. Try again.', { cause: outcome.error })
}
