import type { ComponentContext, OptionKinds } from '#kit/core/declaring/declaration.ts'
import { dispatchInputEvents } from '#kit/core/input/form-events.ts'
import { programmaticReasons } from '#kit/core/state/change-source.ts'
import { type ChangeRequest, createChange, createCommit } from '#kit/core/state/change.ts'
import { sameValue } from '#kit/core/state/store.ts'

/** What was changed since the last commit, and from which value. */
type Pending<Value> = ChangeRequest & { readonly value: Value; readonly from: Value }

type Options = {
  /** The hidden field that carries the value into forms. */
  readonly field: () => HTMLElement | undefined
  /** Whether listeners on the field's own events hear of a change. */
  readonly tells: (request: ChangeRequest) => boolean
}

/** After the last turn of the wheel. */
const WHEEL_COMMIT_MS = 300

/** Changes the value, and tells the page once when an interaction that changed it ends. */
export function createCommittedValue<Value>(
  context: ComponentContext<OptionKinds, { value: Value }>,
  { field, tells }: Options,
) {
  const { store } = context
  const change = createChange(context)
  const reportCommit = createCommit(context)
  let pending: Pending<Value> | undefined
  let timer: ReturnType<typeof setTimeout> | undefined

  const tell = (kind: 'input' | 'change', request: ChangeRequest) => {
    const element = tells(request) && field()
    if (element) dispatchInputEvents(element, [kind])
  }
  // The page may answer a change with a value of its own.
  context.onOptions((_, { value } = {}) => {
    if (pending && value !== undefined && !sameValue(value, store.raw.value)) pending = { ...pending, value }
  })
  context.onDestroy(() => clearTimeout(timer))

  const commit = (event?: Event) => {
    clearTimeout(timer)
    if (!pending) return
    const { value, from, ...request } = pending
    pending = undefined
    if (sameValue(value, from)) return
    const isAlike = event?.constructor === request.event?.constructor
    reportCommit('value', value, isAlike ? { ...request, event } : request)
    tell('change', request)
  }
  return {
    change: (value: Value, request: ChangeRequest): boolean => {
      const from = pending ? pending.from : store.get().value
      if (!change('value', value, request)) return false
      // A change by code isn't an interaction, so no commit follows it.
      if (!programmaticReasons.has(request.reason)) pending = { ...request, value, from }
      else if (pending) pending = { ...pending, value }
      tell('input', request)
      return true
    },
    commit,
    commitSoon: (event: Event) => {
      clearTimeout(timer)
      timer = setTimeout(commit, WHEEL_COMMIT_MS, event)
    },
    /** Commits only what came about for the reason. */
    commitIf: (reason: ChangeRequest['reason'], event: Event) => {
      if (pending?.reason === reason) commit(event)
    },
    drop: () => {
      clearTimeout(timer)
      pending = undefined
    },
  }
}
export type CommittedValue<Value> = ReturnType<typeof createCommittedValue<Value>>
