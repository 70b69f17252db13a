/** A refusal without words of the backend's. */
const BARE_STATUS = /^HTTP \d{3}(: the answer wasn't valid JSON)?$/

/** What the error says, or what is said when it says nothing to people. */
export const errorText = (error: unknown, otherwise: string): string =>
  (error instanceof Error && !BARE_STATUS.test(error.message) && error.message) || otherwise
