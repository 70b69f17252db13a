import { useMediaQuery } from '#src/backend/page-state.ts'

/** Whether pictures should stand still: as it was chosen, else as the system says. */
export function useReducedMotion(chosen?: boolean): boolean {
  const isReduced = useMediaQuery('(prefers-reduced-motion: reduce)')
  return chosen ?? isReduced
}
