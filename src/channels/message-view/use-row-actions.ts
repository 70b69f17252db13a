import { type RefObject, useInsertionEffect, useMemo } from 'react'
import type { RowActions } from '#src/conversation/message-row/row-actions.ts'

/**
 * The actions as rows get them: another object only in another place or when others are there, and each does what the
 * latest one there does. Rows ask some of them while they are drawn, so a place never gets another one's.
 */
export function useRowActions(actions: RowActions, can: string, place: string | undefined): RefObject<RowActions> {
  const { steady, follow } = useMemo(
    () => steadyActions(actions),
    // oxlint-disable-next-line react/exhaustive-deps -- `can` says which there are
    [can, place],
  )
  useInsertionEffect(() => follow(actions))
  return steady
}

function steadyActions(first: RowActions) {
  let latest = first
  const steady = Object.entries(first).map(([name, action]) => [
    name,
    typeof action === 'function'
      ? (...input: unknown[]): unknown => Reflect.apply(Reflect.get(latest, name), undefined, input)
      : action,
  ])
  return {
    steady: { current: Object.fromEntries(steady) as RowActions },
    follow: (next: RowActions) => void (latest = next),
  }
}
