import { useMemo } from 'react'

/** The last object as long as each of its fields is the same, so that who reads it isn't drawn again for nothing. */
export const useSame = <Value extends object>(value: Value): Value =>
  // oxlint-disable-next-line react/exhaustive-deps, react/use-memo -- an object of one type always has the same fields
  useMemo(() => value, Object.values(value))
