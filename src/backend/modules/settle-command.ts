import type { RunningCommand } from '#src/records/commands/commands.ts'

/** The answer of a command that was issued through records; its refusal is thrown. */
export async function settleCommand<Answer>({ result }: Pick<RunningCommand<Answer>, 'result'>): Promise<Answer> {
  const settled = await result
  if (!settled.ok) throw settled.error
  return settled.value
}
