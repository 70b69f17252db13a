import { useEffect, useEffectEvent } from 'react'
import { repeatedRead } from '#src/records/repeated-read.ts'

/** Repeats what a screen reads by itself for as long as that fails. Views and `useAsyncQuery` do so on their own. */
export function useKeepTrying(failing: boolean, retry: () => void): void {
  const latestRetry = useEffectEvent(retry)
  useEffect(() => {
    if (!failing) return undefined
    const repeats = repeatedRead(() => {
      latestRetry()
      repeats.tryLater()
    })
    repeats.tryLater()
    return repeats.stop
  }, [failing])
}
