import { type AskFirst, askFirst, NotAgreedError } from '#src/lib/asked-first.ts'
import type { Stop } from '#src/lib/listeners.ts'
import { REDACTED } from '../components/component-state.ts'
import { errorText } from '../components/error-text.ts'
import type { ShownComponent } from '../components/shown-component.ts'
import { AgentError } from '../finding/agent-error.ts'
import type { AgentPage } from '../finding/agent-page.ts'
import type { ActStep } from './act-input.ts'

/** What a step sets off beyond the page, such as a deletion. The person agrees to it once for the whole step. */
export type Consequences = {
  /** The person has agreed to the step before it began. */
  readonly agree: () => void
  /** Whether there was a new question; fails when the person refused. */
  readonly wereAsked: () => Promise<boolean>
  /** Whether something goes on still that the step has begun. */
  readonly areUnderWay: () => boolean
  /** Fails with what has failed, wherever the page says so. */
  readonly check: () => void
  readonly stop: Stop
}

export function watchConsequences(
  page: AgentPage,
  { action, args = [] }: ActStep,
  found: () => ShownComponent | undefined,
): Consequences {
  let isAgreed = false
  let answer: Promise<void> | undefined
  let isNew = false

  const ask = async (consequence: string) => {
    const entry = found()?.entry
    const { ref = '', component = '', label } = entry ?? {}
    if (page.deciders.length === 0)
      throw new AgentError(`Needs a person: "${consequence}". Ask them to do it themselves.`)
    const refusal = await page.findRefusal({ ref, component, label, action, args, confirm: consequence })
    if (refusal) throw new AgentError(`The person said no to "${consequence}".`)
  }
  const refuse = async ({ never }: { readonly never: string }) => {
    throw new AgentError(`No agent may do this: ${never}. Ask the person to do it themselves.`)
  }
  const underWay = new Set<Promise<unknown>>()
  const failures: unknown[] = []
  const hear = (work: Promise<unknown>) => {
    underWay.add(work)
    void work.catch((error: unknown) => failures.push(error)).finally(() => underWay.delete(work))
  }
  const answerFirst: AskFirst = consequence => {
    const isForNobody = typeof consequence !== 'string'
    if (isAgreed && !isForNobody) return undefined
    if (!answer || isForNobody) {
      answer = isForNobody ? refuse(consequence) : ask(consequence)
      isNew = true
    }
    return answer.catch(() => {
      throw new NotAgreedError()
    })
  }
  return {
    stop: askFirst(answerFirst, hear),
    areUnderWay: () => underWay.size > 0,
    check() {
      if (failures.length === 0) return
      const entry = found()?.entry
      throw new AgentError(`${action} failed: ${entry?.isSecret ? REDACTED : errorText(failures[0])}`)
    },
    agree: () => void (isAgreed = true),
    async wereAsked() {
      if (!isNew) return false
      await answer
      isNew = false
      return true
    },
  }
}
