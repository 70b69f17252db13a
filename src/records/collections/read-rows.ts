import type { Contract } from '#core/contract.ts'
import { isRecord, schemaAt, typeOf, type JsonSchema } from '#core/json-schema.ts'
import type { Row } from '#core/records-spec.ts'
import { stableJson } from '#core/stable-json.ts'
import { checkShape } from '../check-shape.ts'

export type RowReader = (value: unknown, checked: JsonSchema | null | undefined) => Row[]

/**
 * Takes a record's rows, one or a list, out of a value that has passed `checked`. Rows whose shape that schema has
 * settled already aren't checked again.
 */
export function rowReader(contract: Contract, record: string): RowReader {
  const schema = contract.data[record]
  if (!schema) throw new Error(`${contract.name} has no record "${record}"`)
  const label = `${contract.name}.${record}`
  const settles = new Map<JsonSchema, boolean>()

  const hasSettled = (checked: JsonSchema) => {
    const known = settles.get(checked)
    if (known !== undefined) return known
    const item = typeOf(checked) === 'array' ? schemaAt(checked, 'items') : checked
    const same = stableJson(item) === stableJson(contract.json.data[record])
    settles.set(checked, same)
    return same
  }

  return (value, checked) => {
    const items: unknown[] = Array.isArray(value) ? value : value === null ? [] : [value]
    const rows = checked && hasSettled(checked) ? items : items.map(item => checkShape(schema, item, label))
    return rows.filter(isRecord)
  }
}
