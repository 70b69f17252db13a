import { useMediaQuery } from '#src/backend/page-state.ts'

export const useNarrowScreen = (): boolean => useMediaQuery('(width < 48rem)')
