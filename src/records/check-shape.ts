import { validateNow, type OutputOf, type Schema } from '#core/schema.ts'

const MISMATCH = "doesn't match the contract"

/** The value as its schema gives it back. `label` names it in the error. */
export function checkShape<S extends Schema>(schema: S, value: unknown, label: string): OutputOf<S> {
  const checked = validateNow(schema, value)
  if (checked.ok) return checked.value
  const issues = checked.issues.map(({ path, message }) => `${path} ${message}`).join('; ')
  throw new Error(`${label} ${MISMATCH}: ${issues}`)
}

export const isShapeError = (error: unknown): boolean => error instanceof Error && error.message.includes(MISMATCH)
