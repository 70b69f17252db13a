import { validateNow, type OutputOf, type Schema } from '#core/schema.ts'

/** Gives the value as the schema wants it, or throws all that is wrong with it. */
export function checked<S extends Schema>(schema: S, value: unknown): OutputOf<S> {
  const validation = validateNow(schema, value)
  if (validation.ok) return validation.value
  throw new Error(validation.issues.map(({ path, message }) => (path ? `${path}: ${message}` : message)).join('; '))
}
