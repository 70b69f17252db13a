import { listenToRawChanges } from '../components/change-events.ts'
import { functionOf } from '../components/component-interface.ts'
import { REDACTED } from '../components/component-state.ts'
import { errorText } from '../components/error-text.ts'
import { AgentError } from '../finding/agent-error.ts'
import { waitForFrames } from '../finding/agent-page.ts'
import { checkEffect } from './check-effect.ts'
import { checkTaken, expectationOf } from './check-taken.ts'
import { calledIn, type PlannedAction, type StepRun } from './step-run.ts'
import { progressOf, waitForWork } from './wait-for-pending.ts'

/** Calls the component's function as the agent, and gives its answer once the change has shown that it took. */
export async function runAction(run: StepRun, planned: PlannedAction): Promise<unknown> {
  const { page } = run
  const { component, action, args } = planned
  const { entry, instance } = component
  const before = instance.get()
  const working = { instance, key: action === 'run' ? String(args[0]) : undefined }
  const earlierError = progressOf(working).error
  const failed = (error: unknown) =>
    new AgentError(`${action} on ${calledIn(component)} failed: ${entry.isSecret ? REDACTED : errorText(error)}`)

  const refused: string[] = []
  const stopListening = listenToRawChanges({
    cancelled: (other, key, source) => {
      if (other === entry && source === 'agent') refused.push(key)
    },
  })
  let answer: unknown
  try {
    answer = page.change(() => functionOf(instance, action)?.(...args))
  } catch (error) {
    throw entry.isSecret ? failed(error) : error
  } finally {
    stopListening()
  }

  const settling = watchAnswer(answer)
  try {
    await waitForFrames()
    const isStillRunning = await waitForWork(run, [working])
    page.forget()
    const { error } = progressOf(working)
    settling.check(failed)
    if (error !== earlierError && errorText(error) !== undefined) throw failed(error)
    if (isStillRunning) return `${action} is still running.`
    const expected = expectationOf(planned, before)
    if (expected) await checkTaken(run, planned, before, expected)
    await checkEffect(run, planned, { before, answer, refused, expected })
    settling.check(failed)
  } finally {
    settling.stop()
  }
  if (settling.isPromise) return 'pending'
  return entry.isSecret && typeof answer !== 'boolean' && answer !== undefined ? REDACTED : (answer ?? null)
}

/** An answer that takes longer isn't waited for; what it fails with afterwards is the error reporting's. */
function watchAnswer(answer: unknown) {
  const isPromise = typeof answer === 'object' && answer !== null && 'then' in answer
  const rejections: unknown[] = []
  let isOver = false
  if (isPromise) {
    Promise.resolve(answer).catch((error: unknown) => {
      if (isOver) reportError(error)
      else rejections.push(error)
    })
  }
  return {
    isPromise,
    check: (failed: (error: unknown) => Error) => {
      if (rejections.length > 0) throw failed(rejections[0])
    },
    stop: () => {
      isOver = true
    },
  }
}
