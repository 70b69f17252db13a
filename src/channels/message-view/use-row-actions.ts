import { type RefObject, useInsertionEffect, useMemo, useRef } from 'react'
import type { RowActions } from '#src/conversation/message-row/row-actions.ts'

/** The actions as rows get them: another object only when others are there, and each does what the latest one does. */
export function useRowActions(actions: RowActions, can: string): RefObject<RowActions> {
  const latest = useRef(actions)
  useInsertionEffect(() => {
    latest.current = actions
  })
  return useMemo(() => {
    const steady = Object.entries(actions).map(([name, action]) => [
      name,
      typeof action === 'function'
        ? (...input: unknown[]): unknown => Reflect.apply(Reflect.get(latest.current, name), undefined, input)
        : action,
    ])
    return { current: Object.fromEntries(steady) as RowActions }
    // oxlint-disable-next-line react/exhaustive-deps -- `can` says which there are
  }, [can])
}
