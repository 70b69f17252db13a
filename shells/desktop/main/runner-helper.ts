import { randomUUID } from 'node:crypto'
import { runnerReply, type RunnerCall, type RunnerOutcome } from '../helpers/runner/contract.ts'
import { superviseHelper } from './helper-process.ts'

/** Runs commands and reads and writes files in the allowed folders of this computer. */
export type RunnerHelper = {
  /** The id is the one to cancel the call by. */
  run(folders: readonly string[], call: RunnerCall, id?: string): Promise<RunnerOutcome>
  cancel(id: string): void
  stop(): void
}

export function superviseRunnerHelper(start: () => Electron.UtilityProcess): RunnerHelper {
  const helper = superviseHelper<RunnerOutcome>({
    start,
    readReply(message) {
      const reply = runnerReply.safeParse(message).data
      return reply && { id: reply.id, answer: reply.outcome }
    },
    stopped: { error: 'The helper that runs commands stopped before it answered.' },
  })
  return {
    run: (folders, call, id = randomUUID()) => helper.ask(id, { id, folders, call }),
    cancel: id => helper.tell(id, { kind: 'cancel', id }),
    stop: () => helper.stop(),
  }
}
