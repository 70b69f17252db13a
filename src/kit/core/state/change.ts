import { type ChangeReason, eventSource, type ChangeSource, withSource } from './change-source.ts'
import type { ComponentContext, OptionKinds } from '../declaring/declaration.ts'
import { queueFlush } from './flush-queue.ts'
import { instanceHooks } from '../declaring/instance-hooks.ts'
import { startModality } from '../input/modality.ts'
import { sameValue, valueAt } from './store.ts'

/** What a change or a commit carries; components add fields of their own. */
export type CommitDetails<Extra extends object = object> = Extra & {
  readonly reason: ChangeReason
  readonly event?: Event
  readonly source: ChangeSource
}

/** What `on<Key>Change` gets. */
export type ChangeDetails<Extra extends object = object> = CommitDetails<Extra> & {
  readonly cancel: () => void
  readonly canceled: boolean
}

/** What asks for a change; its source follows from the reason and the event when it isn't given. */
export type ChangeRequest = {
  readonly reason: ChangeReason
  readonly event?: Event
  readonly source?: ChangeSource
  readonly [field: string]: unknown
}

type SourceResolver = (reason: ChangeReason, event?: Event) => ChangeSource

/** Asks for a change of a state key; false when it was refused or cancelled. */
export type Change<S extends object> = <Key extends keyof S & string>(
  key: Key,
  value: S[Key],
  request: ChangeRequest,
) => boolean

/** The change function of an instance: the page hears of every change first, and writes the keys that it controls. */
export function createChange<S extends object>(context: ComponentContext<OptionKinds, S>): Change<S> {
  queueFlush(startModality)
  return createChangeHandler(context, eventSource)
}

export function createChangeHandler<S extends object>(
  context: ComponentContext<OptionKinds, S>,
  resolveSource: SourceResolver,
): Change<S> {
  const { id, store } = context
  /** Counts what was asked of a key, so that the newest request wins. */
  const generations = new Map<string, number>()
  const changing = new Map<string, unknown>()
  /** Changes of controlled keys, until the page passes their value back. */
  const awaited = new Map<string, { readonly value: unknown; readonly source: ChangeSource }>()

  context.onOptions((_, derived) => {
    if (awaited.size === 0 || !derived) return undefined
    let source: ChangeSource | undefined
    for (const key of Object.keys(derived)) {
      const change = awaited.get(key)
      if (change && sameValue(change.value, valueAt(derived, key))) source = change.source
      awaited.delete(key)
    }
    return source
  })

  return (key, value, request) => {
    if (changing.has(key) && sameValue(changing.get(key), value)) return false
    const generation = (generations.get(key) ?? 0) + 1
    generations.set(key, generation)
    const previous = store.get()[key]
    if (sameValue(previous, value)) return false

    const source = request.source ?? resolveSource(request.reason, request.event)
    const details = changeDetails(request, source)
    const given = context.options()
    const isControlled = given[key] !== undefined
    const outer = changing.has(key) ? { value: changing.get(key) } : undefined
    changing.set(key, value)
    try {
      withSource(source, () => {
        report(given, key, 'Change', value, details)
        if (details.canceled || isControlled || generations.get(key) !== generation) return
        const partial: Partial<S> = {}
        partial[key] = value
        store.set(partial)
      })
    } finally {
      if (outer) changing.set(key, outer.value)
      else changing.delete(key)
    }
    if (details.canceled) {
      instanceHooks.cancel?.(id, key, source)
      return false
    }
    instanceHooks.change?.(id, key, value, details, previous)
    // The page may have answered already, inside its callback.
    if (isControlled && !sameValue(store.get()[key], value)) awaited.set(key, { value, source })
    return true
  }
}

export type Commit = (key: string, value: unknown, request: ChangeRequest) => void

/** Reports the end of an interaction, for the keys that the declaration lists in `commits`. */
export function createCommit(
  context: Pick<ComponentContext, 'id' | 'label' | 'options'>,
  resolveSource: SourceResolver = eventSource,
): Commit {
  return (key, value, request) => {
    if (areCommitsOff) return
    const source = resolveSource(request.reason, request.event)
    const details = changeDetails(request, source, false)
    withSource(source, () => report(context.options(), key, 'Commit', value, details))
    instanceHooks.commit?.(context.id, key, value, details)
  }
}

let areCommitsOff = false

/** What ends with an instance is no interaction of anybody. */
export function withoutCommits(fn: () => void) {
  const outer = areCommitsOff
  areCommitsOff = true
  try {
    fn()
  } finally {
    areCommitsOff = outer
  }
}

export function changeDetails(request: ChangeRequest, source: ChangeSource, cancellable?: true): ChangeDetails
export function changeDetails(request: ChangeRequest, source: ChangeSource, cancellable: false): CommitDetails
export function changeDetails(request: ChangeRequest, source: ChangeSource, cancellable = true): CommitDetails {
  if (!cancellable) return { ...request, source }
  const details = {
    ...request,
    source,
    canceled: false,
    cancel: () => {
      details.canceled = true
    },
  }
  return details
}

function report(options: object, key: string, event: 'Change' | 'Commit', value: unknown, details: CommitDetails) {
  const callback = valueAt(options, `on${key.charAt(0).toUpperCase()}${key.slice(1)}${event}`)
  if (isFunction(callback)) callback(value, details)
}

const isFunction = (value: unknown): value is (...args: unknown[]) => unknown => typeof value === 'function'
