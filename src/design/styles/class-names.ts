import { type FixedClassName, plainClassName } from '#kit/core/react/render-element.ts'

export const joinClassNames = (first?: string, second?: string): string => [first, second].filter(Boolean).join(' ')

type ClassName<State> = string | ((state: State) => string | undefined)

/** For parts whose class name may depend on their state. */
export function mergeClassName<State>(base?: string, className?: ClassName<State>): (state: State) => string {
  const own = plainClassName(className)
  return typeof own === 'function' ? state => joinClassNames(base, own(state)) : fixed(joinClassNames(base, own))
}

const known = new Map<string, FixedClassName>()

/** The same function for the same text: a part that gets another one draws itself again. */
function fixed(text: string): FixedClassName {
  const className = known.get(text) ?? Object.assign(() => text, { text })
  known.set(text, className)
  return className
}
