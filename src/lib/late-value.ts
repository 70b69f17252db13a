import { useEffect } from 'react'
import { useStore } from './use-store.ts'
import { valueStore } from './value-store.ts'

/** Makes the hook that gives something large: it is fetched when it is first needed, and then stays. */
export function lateValue<Value>(load: () => Promise<Value>): () => Value | undefined {
  const value = valueStore<Value | undefined>(undefined)
  let isLoading = false
  const start = () => {
    if (isLoading) return
    isLoading = true
    // The next reader tries again.
    load().then(value.set, () => (isLoading = false))
  }
  return function useLateValue() {
    useEffect(start, [])
    return useStore(value)
  }
}
