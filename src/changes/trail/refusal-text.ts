import { isNetworkFailure } from '#src/backend/failure-message.ts'

/** What the backend said, or our own words where no answer came. */
export const refusalText = (error: Error, fallback: string): string =>
  isNetworkFailure(error) ? fallback : error.message || fallback
