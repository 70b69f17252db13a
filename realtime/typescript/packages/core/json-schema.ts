import type { Schema } from './schema.ts'

export type JsonSchema = Readonly<Record<string, unknown>>
export type Direction = 'input' | 'output'

/** What was exported before: one record is the answer of many commands. */
export const exported = { input: new WeakMap<Schema, JsonSchema>(), output: new WeakMap<Schema, JsonSchema>() }

/** The schema's own export for draft 2020-12. Throws when the schema has none, or can't be expressed. */
export function toJsonSchema(schema: Schema, direction: Direction): JsonSchema {
  const known = exported[direction].get(schema)
  if (known) return known
  const { vendor, jsonSchema } = schema['~standard']
  if (!jsonSchema) {
    throw new Error(
      `schema from "${vendor}" does not implement Standard JSON Schema (~standard.jsonSchema). ` +
        'Declare it with zod, or wrap it in z.unknown().refine(…).meta({ … }) with its JSON Schema.',
    )
  }
  const { $schema: _, ...rest } = jsonSchema[direction]({ target: 'draft-2020-12' })
  exported[direction].set(schema, rest)
  return rest
}

export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

export function schemaAt(schema: JsonSchema | null | undefined, keyword: string): JsonSchema | null {
  const value = schema?.[keyword]
  return isRecord(value) ? value : null
}

/** The properties that have a schema of their own, or null when none are declared. */
export function fieldsOf(schema: JsonSchema | null | undefined): ReadonlyMap<string, JsonSchema> | null {
  const properties = schemaAt(schema, 'properties')
  if (!properties) return null
  return new Map(Object.entries(properties).filter((entry): entry is [string, JsonSchema] => isRecord(entry[1])))
}

export function wordsAt(schema: JsonSchema | null | undefined, keyword: string): string[] {
  const value = schema?.[keyword]
  return Array.isArray(value) ? value.map(String) : []
}

export function typeOf(schema: JsonSchema | null | undefined): string | null {
  const type = schema?.type
  if (Array.isArray(type)) return type.join(' or ')
  return typeof type === 'string' ? type : null
}
