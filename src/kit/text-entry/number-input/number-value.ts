import { type ChangeRequest, createChange, createCommit } from '#kit/core/state/change.ts'
import { programmaticReasons } from '#kit/core/state/change-source.ts'
import type { ComponentContext } from '#kit/core/declaring/declaration.ts'
import { dispatchInputEvents } from '#kit/core/input/form-events.ts'
import type { numberInputOptions, NumberInputState, NumberValue } from './number-input-state.ts'

export type NumberInputContext = ComponentContext<typeof numberInputOptions, NumberInputState>

/** What was changed since the last commit, and from which value. */
type Pending = ChangeRequest & { readonly value: NumberValue; readonly from: NumberValue }

/** After the last turn of the wheel. */
const WHEEL_COMMIT_MS = 300

/** Changes the value, and tells the page once when an interaction that changed it ends. */
export function createNumberValue(context: NumberInputContext) {
  const { store } = context
  const change = createChange(context)
  const reportCommit = createCommit(context)
  let pending: Pending | undefined
  let timer: ReturnType<typeof setTimeout> | undefined

  const tell = (kind: 'input' | 'change') => {
    const field = context.element('hidden-input')
    if (field) dispatchInputEvents(field, [kind])
  }
  // The page may answer a change with a value of its own.
  context.onOptions((_, { value } = {}) => {
    if (pending && value !== undefined && value !== store.raw.value) pending = { ...pending, value }
  })
  context.onDestroy(() => clearTimeout(timer))

  const commit = (event?: Event) => {
    clearTimeout(timer)
    if (!pending) return
    const { value, from, reason, event: cause } = pending
    pending = undefined
    if (value === from) return
    const isAlike = event?.constructor === cause?.constructor
    reportCommit('value', value, { reason, event: isAlike ? event : cause })
    tell('change')
  }
  return {
    change: (value: NumberValue, request: ChangeRequest): boolean => {
      const from = pending ? pending.from : store.get().value
      if (!change('value', value, request)) return false
      // What code does is no interaction that would have an end.
      if (!programmaticReasons.has(request.reason)) pending = { ...request, value, from }
      else if (pending) pending = { ...pending, value }
      if (request.reason !== 'reset') tell('input')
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
export type NumberValueControl = ReturnType<typeof createNumberValue>
