import type { Schema } from './schema.ts'

export type JsonSchema = Readonly<Record<string, unknown>>
export type Direction = 'input' | 'output'

/** The schema's own export for draft 2020-12. Throws when the schema has none, or can't be expressed. */
export function toJsonSchema(schema: Schema, direction: Direction): JsonSchema {
  const { vendor, jsonSchema } = schema['~standard']
  if (!jsonSchema) {
    throw new Error(
      `schema from "${vendor}" does not implement Standard JSON Schema (~standard.jsonSchema). ` +
        'Use zod 4.2 or newer, or wrap the schema in a z.custom() with .meta() that describes it.',
    )
  }
  const { $schema: _, ...rest } = jsonSchema[direction]({ target: 'draft-2020-12' })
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
