import type { Token } from './token-value.ts'

/** The kind and the state of a token, for those who don't see its looks. */
export function describeToken({ type, status }: Token): string {
  if (status === 'pending') return `${type}, loading`
  return status === 'unresolved' ? `${type}, unresolved` : type
}
