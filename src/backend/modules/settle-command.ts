import type { CommandResult, RunningCommand } from '#src/records/commands/commands.ts'

/** A command's answer; its refusal is thrown. */
export async function resultOf<Answer>(result: Promise<CommandResult<Answer>>): Promise<Answer> {
  const settled = await result
  if (!settled.ok) throw settled.error
  return settled.value
}

/** The answer of a command that was issued through records. */
export const settleCommand = <Answer>({ result }: Pick<RunningCommand<Answer>, 'result'>): Promise<Answer> =>
  resultOf(result)
