import { useInsertionEffect, useMemo, useRef } from 'react'

type Action = (...input: never[]) => unknown
type Actions = Readonly<Record<string, Action | undefined>>
type Steady<Latest extends Actions> = {
  readonly [Name in keyof Latest]-?: (
    ...input: Parameters<NonNullable<Latest[Name]>>
  ) => ReturnType<NonNullable<Latest[Name]>>
}

/**
 * The same functions at every render, each of which does what the latest one does. For handlers only: what is called
 * while drawing has to change with its data, else the old picture stays.
 */
export function useSteady<Latest extends Actions>(latest: Latest): Steady<Latest> {
  const current = useRef(latest)
  useInsertionEffect(() => {
    current.current = latest
  })
  return useMemo(() => {
    const steady = Object.keys(latest).map(name => [name, (...input: never[]) => current.current[name]?.(...input)])
    return Object.fromEntries(steady) as Steady<Latest>
    // oxlint-disable-next-line react/exhaustive-deps -- the names never change
  }, [])
}
