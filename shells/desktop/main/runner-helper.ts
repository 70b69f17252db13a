import { randomUUID } from 'node:crypto'
import { runnerBegun, runnerReply, type RunnerCall, type RunnerOutcome } from '../helpers/runner/contract.ts'
import { endTree } from '../helpers/runner/process-tree.ts'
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
    start: () => endingWhatIsLeft(start()),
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

/** Commands lead process groups of their own, which outlive a helper that the system ended. */
function endingWhatIsLeft(helper: Electron.UtilityProcess): Electron.UtilityProcess {
  /** Of the commands that run, by their request. */
  const roots = new Map<string, number>()
  helper.on('message', message => {
    const begun = runnerBegun.safeParse(message).data
    if (begun) roots.set(begun.id, begun.root)
    else roots.delete(runnerReply.safeParse(message).data?.id ?? '')
  })
  helper.once('exit', () => {
    for (const root of roots.values()) endTree(root)
  })
  return helper
}
