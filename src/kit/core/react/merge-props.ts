import { type AnyRef, combineRefs } from './combine-refs.ts'

export type AnyProps = { readonly [name: string]: unknown }
type Handler = (...args: unknown[]) => unknown

/**
 * Later properties win, but class names join, styles merge, every ref gets the element, and of two handlers the later
 * runs first, the earlier only when the default wasn't prevented.
 */
export function mergeProps(...all: readonly AnyProps[]): Record<string, unknown> {
  const merged: Record<string, unknown> = {}
  for (const props of all) {
    for (const [name, value] of Object.entries(props)) {
      if (value !== undefined && value !== null) merged[name] = mergeProp(name, merged[name], value)
    }
  }
  return merged
}

function mergeProp(name: string, earlier: unknown, later: unknown): unknown {
  if (earlier === undefined) return later
  if (name === 'className') return mergeClassNames(earlier, later)
  if (name === 'style') return mergeStyles(earlier, later)
  if (name === 'ref') return combineRefs(earlier as AnyRef, later as AnyRef)
  const areHandlers = /^on[A-Z]/.test(name) && isHandler(earlier) && isHandler(later)
  return areHandlers ? chainHandlers(later, earlier) : later
}

/** The first handler keeps the event from the second by preventing its default. */
export function chainHandlers(first: Handler, second: Handler): Handler {
  return (...args) => {
    const result = first(...args)
    if (!isPrevented(args[0])) second(...args)
    return result
  }
}

const isPrevented = (event: unknown) =>
  typeof event === 'object' && event !== null && 'defaultPrevented' in event && event.defaultPrevented === true

export const mergeClassNames = mergeByState((earlier, later) => [earlier, later].filter(Boolean).join(' '))
export const mergeStyles = mergeByState((earlier, later) => Object.assign({}, earlier, later))

/** Class names and styles may be functions of the part state. */
function mergeByState(merge: (earlier: unknown, later: unknown) => unknown) {
  const valueOf = (value: unknown, state: unknown) => (isHandler(value) ? value(state) : value)
  return (earlier: unknown, later: unknown) =>
    isHandler(earlier) || isHandler(later)
      ? (state: unknown) => merge(valueOf(earlier, state), valueOf(later, state))
      : merge(earlier, later)
}

export const isHandler = (value: unknown): value is Handler => typeof value === 'function'
