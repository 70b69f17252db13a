import type { ReceivedSchema } from './command-schema.ts'

/** Keywords that say something of a value without bounding it. */
export const schemaAnnotations = [
  'title',
  'description',
  'default',
  'readOnly',
  'writeOnly',
  'x-sensitive',
  'x-zodad-sensitive',
] as const

/**
 * A schema with what stands beside a reference to it. Neither can make the other less private, and what is private has
 * no default, which would be shown.
 */
export function mergeSchemaAnnotations(target: ReceivedSchema, beside: ReceivedSchema = {}): ReceivedSchema {
  const merged = { ...target, ...beside, ...(target.readOnly && { readOnly: true }) }
  if (!isSensitive(target) && !isSensitive(beside)) return merged
  const { default: _, ...rest } = merged
  return { ...rest, writeOnly: true }
}

const isSensitive = (schema: ReceivedSchema) =>
  schema.writeOnly === true ||
  schema['x-sensitive'] === true ||
  schema['x-zodad-sensitive'] === true ||
  schema.format === 'password'
