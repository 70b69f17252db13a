import { createContext, use } from 'react'
import { useUntil } from '#src/backend/clocks.ts'
import { formatUntil } from '#src/lib/time/format-time.ts'

/** Until when the person can't write in the open server. */
export const TimeoutContext = createContext<number | undefined>(undefined)

/** While the person is timed out, the page offers nothing that writes or changes. */
export const useIsTimedOut = (): boolean => useUntil(use(TimeoutContext))

/** Why nothing can be written here now; nothing when it can. */
export function useTimeoutNote(): string | undefined {
  const until = use(TimeoutContext)
  return useIsTimedOut() && until !== undefined ? `You're timed out until ${formatUntil(until)}` : undefined
}
