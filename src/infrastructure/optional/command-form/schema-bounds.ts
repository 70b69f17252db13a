import { byteLength } from '../../views/format/view-fields.ts'
import { SchemaRefusal } from './command-schema.ts'

const MAX_VALUES = 2000
const MAX_DEPTH = 20
const MAX_BYTES = 300_000

/** Refuses schemas that would take long to read, before anything else reads them. */
export function checkSchemaBounds(schema: unknown): void {
  const queue: { readonly value: unknown; readonly depth: number }[] = [{ value: schema, depth: 0 }]
  for (const { value, depth } of queue) {
    if (queue.length > MAX_VALUES || depth > MAX_DEPTH) {
      throw new SchemaRefusal(
        'This schema exceeds the supported form size or depth. Use a specialized configuration tool.',
      )
    }
    if (typeof value !== 'object' || value === null) continue
    for (const inside of Object.values(value)) queue.push({ value: inside, depth: depth + 1 })
  }
  if (byteLength(JSON.stringify(schema) ?? '') > MAX_BYTES) {
    throw new SchemaRefusal('This schema exceeds the supported form size. Use a specialized configuration tool.')
  }
}
