import { validateNow, type OutputOf, type Schema } from '#core/schema.ts'
import { BUILD } from '#src/store/build.ts'

const MISMATCH = "doesn't match the contract"

/** The value as its schema gives it back. `label` names it in the error. */
export function checkShape<S extends Schema>(schema: S, value: unknown, label: string): OutputOf<S> {
  const checked = validateNow(schema, value)
  if (checked.ok) return checked.value
  const issues = checked.issues.map(({ path, message }) => `${path} ${message}`).join('; ')
  throw new Error(`${label} ${MISMATCH}: ${issues}`)
}

/** Whether this build can show what the store has. What it has stored itself was checked when it came. */
export const isReadable = (schema: Schema | null | undefined, value: unknown, build: string | undefined): boolean =>
  build === BUILD || !schema || validateNow(schema, value).ok

export const isShapeError = (error: unknown): boolean => error instanceof Error && error.message.includes(MISMATCH)
