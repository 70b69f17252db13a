import { exported, isRecord, type Direction } from './json-schema.ts'
import type { Schema } from './schema.ts'
import { z } from './zod.ts'

/** Exports the schemas of a contract at once, at half the cost: they share most of their fields. */
export function exportTogether(schemas: Iterable<Schema | undefined>, direction: Direction): void {
  const fresh = [...new Set(schemas)]
    .filter(schema => schema instanceof z.ZodType)
    .filter(schema => !exported[direction].has(schema))
  const together = z.object(Object.fromEntries(fresh.map((schema, index) => [index, schema])))
  try {
    const { properties, $defs } = together['~standard'].jsonSchema[direction]({ target: 'draft-2020-12' })
    // Definitions belong to the schema that refers to them, which then exports itself.
    if ($defs || !isRecord(properties)) return
    for (const [index, schema] of fresh.entries()) {
      const json = properties[index]
      if (isRecord(json)) exported[direction].set(schema, json)
    }
  } catch {
    // One of them can't be expressed, and says so itself when its turn comes.
  }
}
