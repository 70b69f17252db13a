import { z } from '#core/zod.ts'
import { byteLength, formFieldName, MAX_TEXT, UNSAFE_KEYS } from './view-fields.ts'

const MAX_VALUES = 256
const MAX_LEVELS = 8
const MAX_ENTRIES = 100
const MAX_TOP_FIELDS = 20
const MAX_FIELDS = 50
const MAX_KEY = 80
const MAX_BYTES = 300_000

/** What an operation is given. Its fields are named like those of a form, and hold any JSON within bounds. */
export type OperationInput = z.output<typeof operationInputSchema>
export const operationInputSchema = z.record(formFieldName, z.unknown()).superRefine((input, context) => {
  const message = inputProblem(input)
  if (message) context.addIssue({ code: 'custom', message })
})

/** The first bound that an input breaks. */
function inputProblem(input: object): string | undefined {
  const queue: { readonly value: unknown; readonly depth: number }[] = [{ value: input, depth: 0 }]
  for (const [position, { value, depth }] of queue.entries()) {
    if (position >= MAX_VALUES || depth > MAX_LEVELS) return 'Keep operation inputs within 8 levels and 256 values.'
    if (Array.isArray(value)) {
      if (value.length > MAX_ENTRIES) return 'Keep operation input arrays within 100 entries.'
    } else if (typeof value === 'object' && value !== null) {
      if (!hasFewFields(value, depth)) return 'Operation inputs contain an unsupported object or too many fields.'
    } else if (!isScalar(value)) {
      return 'Use bounded text, finite numbers, booleans, null, arrays or objects in operation inputs.'
    }
    if (typeof value === 'object' && value !== null) {
      for (const inside of Object.values(value)) queue.push({ value: inside, depth: depth + 1 })
    }
  }
  return byteLength(JSON.stringify(input)) > MAX_BYTES ? 'Keep operation inputs under 300 KB.' : undefined
}

function hasFewFields(value: object, depth: number): boolean {
  const prototype: unknown = Object.getPrototypeOf(value)
  const keys = Object.keys(value)
  return (
    (prototype === Object.prototype || prototype === null) &&
    keys.length <= (depth === 0 ? MAX_TOP_FIELDS : MAX_FIELDS) &&
    keys.every(key => key.length <= MAX_KEY && !UNSAFE_KEYS.has(key))
  )
}

const isScalar = (value: unknown) =>
  value === null ||
  typeof value === 'boolean' ||
  (typeof value === 'string' && value.length <= MAX_TEXT) ||
  (typeof value === 'number' && Number.isFinite(value))
