import type { Contract } from '#core/contract.ts'
import { fieldsOf, typeOf, type JsonSchema } from '#core/json-schema.ts'
import type { RecordBinding } from '#core/records-spec.ts'
import { stableJson } from '#core/stable-json.ts'
import { conditionsOf, type Where } from '../rows/where.ts'

/** One call of a read command. */
export type Read = {
  readonly command: string
  readonly input: Readonly<Record<string, unknown>>
  readonly id: string
  /** What is known of the rows by the query: the input, and what else it asks for. */
  readonly known: Readonly<Record<string, unknown>>
}

type Field = { readonly input: string; readonly row: string; readonly needed: boolean }
export type ReadPlan = { readonly command: string; readonly fields: readonly Field[] }

/** How each read command of a record can be asked. */
export const readPlans = (contract: Contract, reads: RecordBinding['reads']): ReadPlan[] =>
  Object.entries(reads).map(([command, fields]) => {
    const isNeeded = neededFields(contract.json.commands[command]?.input)
    return {
      command,
      fields: Object.entries(fields).map(([input, row]) => ({ input, row, needed: isNeeded(input) })),
    }
  })

/** The calls that answer a query: the read that uses most of its conditions, once for every combination of values. */
export function readsForQuery(collection: string, plans: readonly ReadPlan[], where: Where): Read[] {
  const conditions = conditionsOf(where)
  let best: ReadPlan | undefined
  let most = 0
  for (const plan of plans) {
    const matched = plan.fields.filter(({ row }) => conditions.has(row)).length
    if (matched <= most || plan.fields.some(({ row, needed }) => needed && !conditions.has(row))) continue
    best = plan
    most = matched
  }
  if (!best) {
    const fields = [...conditions.keys()].join(', ') || 'nothing'
    throw new Error(`${collection}: no read matches a query on ${fields}; list one in reads`)
  }

  let inputs: Read['input'][] = [{}]
  for (const { input, row } of best.fields) {
    const values = conditions.get(row)
    if (values) inputs = inputs.flatMap(known => values.map(value => ({ ...known, [input]: value })))
  }
  const { command } = best
  const single = [...conditions].flatMap(([field, values]) => (values.length === 1 ? [[field, values[0]]] : []))
  const known = Object.fromEntries(single)
  return inputs.map(input => ({
    command,
    input,
    id: `${command}:${stableJson(input)}`,
    known: { ...known, ...input },
  }))
}

/** Where the input's schema doesn't tell, every field is needed. */
function neededFields(input: JsonSchema | null | undefined): (field: string) => boolean {
  const required = input?.required ?? []
  if (!input || typeOf(input) !== 'object' || !fieldsOf(input) || !Array.isArray(required)) return () => true
  return field => required.includes(field)
}
