import { type ChangeSource, withSource } from './change-source.ts'

export type ActionHandlers = {
  readonly pending: (pending: boolean) => void
  readonly done: () => void
  readonly failed: (error: unknown) => void
  /** Whether the person sees afterwards what the action failed with. */
  readonly isShown?: () => boolean
}

/** An action that gives this was called off: nothing has begun and nothing follows. */
export const cancelledAction: unique symbol = Symbol('cancelled action')

const notAwaited = new WeakSet<object>()

/** Marks a promise that is no work in progress, such as that of a popup's later close. */
export function markNotAwaited<T extends object>(result: T): T {
  notAwaited.add(result)
  return result
}

/**
 * Runs a press action: what it throws or rejects with ends in `failed`. The error reporting hears of it too, except of
 * rejections that the person sees.
 */
export function runAction(
  action: (details: { readonly source: ChangeSource }) => unknown,
  source: ChangeSource,
  { pending, done, failed, isShown }: ActionHandlers,
) {
  let result: unknown
  try {
    result = withSource(source, () => action({ source }))
  } catch (error) {
    failed(error)
    // The part shows it to the person; a bug must also reach the error monitor.
    reportError(error)
    return
  }
  if (result === cancelledAction) return
  if (!isAwaited(result)) return withSource(source, done)
  pending(true)
  result.then(
    () => {
      pending(false)
      withSource(source, done)
    },
    (error: unknown) => {
      pending(false)
      failed(error)
      if (!isShown?.()) reportError(error)
    },
  )
}

/** Whether an action that gives this keeps its part pending until it settles. */
export const isAwaited = (result: unknown): result is PromiseLike<unknown> =>
  isPromise(result) && !notAwaited.has(result)

const isPromise = (value: unknown): value is PromiseLike<unknown> =>
  typeof value === 'object' && value !== null && 'then' in value && typeof value.then === 'function'
