import { uncoverTexts } from '#src/host/drafts/drafts.ts'
import { type AgentRecord, componentRecord } from '../components/component-record.ts'
import { isOpen } from '../components/component-state.ts'
import { errorText } from '../components/error-text.ts'
import { noteShownRefs } from '../components/list-shown.ts'
import type { ShownComponent } from '../components/shown-component.ts'
import { isCovered } from '../components/visibility.ts'
import { isNotFound } from '../finding/agent-error.ts'
import type { AgentPage } from '../finding/agent-page.ts'
import { cancelled, NoAnswerError } from '../finding/allow.ts'
import { Exploration } from '../finding/exploration.ts'
import { behindClosedText } from '../finding/explore.ts'
import { finishListing, listed } from '../snapshot/finish-listing.ts'
import { type ActProblem, type ActStep, isActInput, validateActInput } from './act-input.ts'
import { finalValues } from './final-values.ts'
import { watchConsequences } from './consequences.ts'
import { noteCommits } from './flush-commits.ts'
import { notePage, type PageNotes } from './page-notes.ts'
import { runStep } from './run-step.ts'
import { goneComponents, type StepChange, stepChanges } from './step-changes.ts'
import type { StepRun } from './step-run.ts'

export type StepResult = {
  readonly step: number
  readonly ref: string
  /** What the component answered, unless that says no more than that it worked. */
  readonly result?: unknown
  readonly changes?: readonly StepChange[]
  /** What isn't on the page any more. */
  readonly gone?: readonly string[]
}

export type ActResult = {
  readonly ok: boolean
  /** Which step failed, and what to do about it. */
  readonly error?: ActProblem
  /** The steps that ran; they stay done when a later one fails. */
  readonly steps: readonly StepResult[]
  /** Components that a step had to do with, and that are open now. */
  readonly open?: readonly AgentRecord[]
  readonly appeared: readonly AgentRecord[]
  /** The value of every field, by its ref and label. */
  readonly values: Readonly<Record<string, unknown>>
}

type Call = {
  readonly page: AgentPage
  readonly touched: Set<string>
  readonly isWanted?: () => boolean
}

/** Runs the steps one after the other and stops at the first that fails. */
export async function runAct(page: AgentPage, input: unknown, isWanted?: () => boolean): Promise<ActResult> {
  page.forget()
  const seen = new Set<string>()
  const stopNoting = noteShownRefs(seen)
  const start = notePage(page.shown())
  const call: Call = { page, touched: new Set(), isWanted }
  const steps: StepResult[] = []
  let error = validateActInput(input)
  try {
    const planned = isActInput(input) ? input.steps : []
    for (const [index, step] of planned.entries()) {
      try {
        steps.push({ step: index, ...(await resultOf(call, step)) })
      } catch (failure) {
        error = { step: index, message: await messageOf(page, failure, { index, left: planned.length - index - 1 }) }
        break
      }
    }
  } finally {
    stopNoting()
  }

  page.forget()
  const shown = page.shown()
  const { touched } = call
  const news = shown.filter(component => !start.shown.has(component.entry.ref) && !isCovered(component))
  const open = shown.filter(({ entry, instance }) => touched.has(entry.ref) && isOpen(instance))
  return {
    ok: error === undefined,
    ...(error && { error }),
    steps,
    ...(open.length > 0 && { open: open.map(componentRecord) }),
    appeared: finishListing(news.map(component => listed(component))),
    values: finalValues({ start, shown, touched, seen }),
  }
}

async function resultOf({ page, touched, isWanted }: Call, step: ActStep): Promise<Omit<StepResult, 'step'>> {
  if (page.isCancelled) throw cancelled(step)
  page.exploration = new Exploration()
  const before = notePage(page.shown())
  let found: ShownComponent | undefined
  const consequences = watchConsequences(page, step, () => found)
  const run: StepRun = { page, step, isWanted, consequences, approved: new Set(), popups: new Map() }
  const commits = noteCommits()
  const onFound = (component: ShownComponent) => {
    found = component
    touched.add(component.entry.ref)
    // Sections may have been opened to get there.
    const { id } = component.entry
    if (!before.states.has(id)) before.states.set(id, component.instance.get())
  }
  const failures: unknown[] = []
  const result = await runStep(run, onFound).catch((error: unknown) => failures.push(error))
  try {
    if (found) commits.flush(found.entry)
    await consequences.wereAsked()
    consequences.check()
  } catch (error) {
    failures.push(error)
  }
  commits.stop()
  consequences.stop()
  uncoverTexts()
  if (failures.length > 0) throw failures[0]
  return describeStep(page, before, found, result)
}

function describeStep(page: AgentPage, before: PageNotes, found: ShownComponent | undefined, result: unknown) {
  page.forget()
  const ref = found?.entry.ref ?? ''
  const changes = stepChanges(before, page.shown(), ref)
  const gone = goneComponents(before, page.shown())
  return {
    ref,
    ...(result !== null && result !== true && { result }),
    ...(changes.length > 0 && { changes }),
    ...(gone.length > 0 && { gone }),
  }
}

/** Why the step failed, with what else an agent needs to go on. */
async function messageOf(page: AgentPage, error: unknown, { index, left }: { index: number; left: number }) {
  const text = errorText(error) ?? ''
  const behind = isNotFound(error) ? await behindClosedText(page) : ''
  const done = index > 0 ? ' The steps before this one stay done.' : ''
  const isPointless = left === 0 || page.isCancelled || error instanceof NoAnswerError
  const after = left === 1 ? 'the step after it' : `the ${left} steps after it`
  const again = isPointless ? '' : ` Send it again with ${after}, ${left + 1} steps in one call.`
  const advice = behind + done + again
  return advice && /[\p{L}\p{N}]$/u.test(text) ? `${text}.${advice}` : text + advice
}
