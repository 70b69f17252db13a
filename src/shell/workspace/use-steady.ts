import { useInsertionEffect, useMemo, useRef } from 'react'

type Actions = Readonly<Record<string, (...input: never[]) => unknown>>

/**
 * The same functions at every render, each of which does what the latest one does. For handlers only: what is called
 * while drawing has to change with its data, else the old picture stays.
 */
export function useSteady<Latest extends Actions>(latest: Latest): Latest {
  const current = useRef(latest)
  useInsertionEffect(() => {
    current.current = latest
  })
  return useMemo(() => {
    const steady = Object.keys(latest).map(name => [name, (...input: never[]) => current.current[name]?.(...input)])
    return Object.fromEntries(steady) as Latest
    // oxlint-disable-next-line react/exhaustive-deps -- the names never change
  }, [])
}
