import { useState } from 'react'
import { deepEqualValues } from '../state/equality.ts'

/** The same value until it changes in content: pages write theirs anew for each render. */
export function useKept<Value>(value: Value): Value {
  const [kept, keep] = useState(value)
  if (deepEqualValues(kept, value)) return kept
  keep(value)
  return value
}
