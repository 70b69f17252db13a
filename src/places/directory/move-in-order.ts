import { settleCommand } from '#src/backend/modules/settle-command.ts'
import type { RunningCommand } from '#src/records/commands/commands.ts'

type Move = (input: {
  readonly id: string
  readonly serverId: string
  /** Null puts it first. */
  readonly after: string | null
}) => Pick<RunningCommand, 'result'>

/** Puts a server's channels into this order, one after the other. The first failure ends it. */
export async function moveInOrder(move: Move, serverId: string, ids: readonly string[]): Promise<void> {
  const channels = ids.filter(Boolean)
  for (const [index, id] of channels.entries()) {
    await settleCommand(move({ id, serverId, after: channels[index - 1] ?? null }))
  }
}
