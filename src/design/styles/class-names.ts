export const joinClassNames = (first?: string, second?: string): string => [first, second].filter(Boolean).join(' ')

type ClassName<State> = string | ((state: State) => string | undefined)

/**
 * For parts whose class name may depend on their state. It stays a plain text where the caller gives no function: a part
 * with a function draws itself again on every change.
 */
export const mergeClassName = <State>(base?: string, className?: ClassName<State>): ClassName<State> =>
  typeof className === 'function' ? state => joinClassNames(base, className(state)) : joinClassNames(base, className)
