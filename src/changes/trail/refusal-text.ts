import { isNetworkFailure } from '#src/backend/failure-message.ts'
import { errorText } from '#src/lib/error-text.ts'

/** What the backend said, or our own words where no answer came. */
export const refusalText = (error: Error, fallback: string): string =>
  isNetworkFailure(error) ? fallback : errorText(error, fallback)
