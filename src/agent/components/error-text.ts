import { keyOfValue } from '#kit/core/state/key-of-value.ts'

/** What went wrong, as a text; nothing when nothing did. */
export function errorText(error: unknown): string | undefined {
  if (error === null || error === undefined) return undefined
  if (typeof error !== 'object') return keyOfValue(error)
  const { message, reason }: { message?: unknown; reason?: unknown } = error
  if (typeof message === 'string' && message) return message
  // Where a component has several actions, the error says of which it is.
  if (reason !== undefined) return errorText(reason)
  return error instanceof Error ? error.name : (JSON.stringify(error) ?? '')
}
