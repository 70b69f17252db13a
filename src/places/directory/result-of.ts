import { settleCommand } from '#src/backend/modules/settle-command.ts'
import type { CommandResult } from '#src/records/commands/commands.ts'

/** A command's answer; its refusal is thrown. */
export const resultOf = <Answer>(result: Promise<CommandResult<Answer>>): Promise<Answer> => settleCommand({ result })
