/** What the error says, or what is said when it says nothing. */
export const errorText = (error: unknown, otherwise: string): string =>
  (error instanceof Error && error.message) || otherwise
