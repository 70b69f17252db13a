import { isRecord } from '#core/json-schema.ts'
import { z } from '#core/zod.ts'
import { type OperationInput, operationInputSchema } from '../../views/format/operation-input.ts'
import type { CommandField } from './command-field.ts'
import { type CommandSchema, schemaCheck } from './command-schema.ts'
import { fieldId } from './command-surface.ts'
import type { CommandForm } from './compile-command-form.ts'

const submission = z.strictObject({
  values: z.record(z.string(), z.union([z.string(), z.number(), z.boolean(), z.null()])),
  included: z.record(z.string(), z.boolean()),
})

/** The input that a sent form stands for; none when anything in it doesn't fit the command's schema. */
export function readCommandSubmission(
  form: CommandForm,
  context: unknown,
  inputSchema: unknown,
): OperationInput | undefined {
  const { data: sent } = submission.safeParse(context)
  if (!sent) return undefined
  try {
    const input = operationInputSchema.parse(buildCommandInput(form, sent))
    return schemaCheck(inputSchema)(input) ? input : undefined
  } catch {
    return undefined
  }
}

function buildCommandInput({ fields, constants }: CommandForm, { values, included }: z.output<typeof submission>) {
  const input: Record<string, unknown> = {}
  for (const [index, field] of fields.entries()) {
    const id = fieldId(index)
    if (!field.required && !included[id]) continue
    const value = Object.hasOwn(values, id) ? (values[id] ?? '') : (field.initial ?? '')
    put(input, field.path, parseFieldText(field, String(value)))
  }
  for (const { path, value } of constants) put(input, path, value)
  return input
}

/** The names are those that a form accepts, so none leads to a prototype. */
function put(target: Record<string, unknown>, [name = '', ...rest]: readonly string[], value: unknown): void {
  if (rest.length === 0) {
    target[name] = value
    return
  }
  const inside = target[name]
  const next = isRecord(inside) ? inside : {}
  target[name] = next
  put(next, rest, value)
}

function parseFieldText({ type, schema }: CommandField, text: string): unknown {
  if (type === 'string') return text
  if (type === 'json') return parseJson(schema, text)
  if (type === 'boolean') {
    if (text === 'true') return true
    if (text === 'false' || text === '') return false
    throw new Error('This is neither true nor false.')
  }
  if (text.trim() === '') throw new Error('A number is missing.')
  return Number(text)
}

function parseJson(schema: CommandSchema, text: string): unknown {
  const { value } = operationInputSchema.parse({ value: JSON.parse(text) as unknown })
  if (reachesReadOnly(schema, value)) throw new Error('A read-only value can’t be sent.')
  return value
}

/** Whether a value says something that only the provider may. */
function reachesReadOnly(schema: CommandSchema, value: unknown): boolean {
  const { readOnly, oneOf = [], anyOf = [], items, properties = {}, additionalProperties } = schema
  if (readOnly) return true
  if ([...oneOf, ...anyOf].some(one => schemaCheck(one)(value) && reachesReadOnly(one, value))) return true
  if (Array.isArray(value)) return typeof items === 'object' && value.some(entry => reachesReadOnly(items, entry))
  if (!isRecord(value)) return false
  return Object.entries(value).some(([name, inside]) => {
    const own = Object.hasOwn(properties, name) ? properties[name] : additionalProperties
    return typeof own === 'object' && reachesReadOnly(own, inside)
  })
}
