import { isRecord } from '#core/json-schema.ts'
import { type ReceivedSchema, SchemaRefusal } from './command-schema.ts'

const MOST_OBJECTS = 10
const MOST_CHOICES = 100

export type Scalar = string | number | boolean

export const isScalar = (value: unknown): value is Scalar =>
  typeof value === 'string' || typeof value === 'number' || typeof value === 'boolean'

export const hasOnlyKeys = (value: object, keys: ReadonlySet<string>) => Object.keys(value).every(key => keys.has(key))

/** Whether each alternative is an object whose fields are all known. */
export const isObjectAlternatives = (alternatives: readonly unknown[]): boolean =>
  alternatives.length > 0 &&
  alternatives.length <= MOST_OBJECTS &&
  alternatives.every(
    one =>
      isRecord(one) &&
      one.type === 'object' &&
      one.additionalProperties === false &&
      isRecord(one.properties) &&
      Array.isArray(one.required) &&
      one.required.length > 0 &&
      one.required.every(name => typeof name === 'string'),
  )

const inValueAlternative = new Set(['const', 'enum', 'type', 'title', 'description'])

/** Makes one choice of alternatives that are plain values. */
export function valueAlternativesToChoice(schema: ReceivedSchema): ReceivedSchema {
  const { oneOf, anyOf, ...rest } = schema
  const values = (oneOf ?? anyOf ?? []).flatMap(valuesOf)
  const [first] = values
  const distinct = Array.from(new Set(values))
  const isOneChoice =
    isScalar(first) &&
    values.length <= MOST_CHOICES &&
    values.every(value => typeof value === typeof first) &&
    // What two alternatives allow, "one of" refuses.
    (!oneOf || distinct.length === values.length)
  if (!isOneChoice) throw new SchemaRefusal('These alternative values cannot be represented by one safe choice field.')
  return { ...rest, type: rest.type ?? typeof first, enum: distinct }
}

function valuesOf(alternative: unknown): readonly (Scalar | null)[] {
  if (!isRecord(alternative) || !hasOnlyKeys(alternative, inValueAlternative)) {
    throw new SchemaRefusal('Conditional or alternative object shapes need a specialized configuration tool.')
  }
  const values = Object.hasOwn(alternative, 'const') ? [alternative.const] : alternative.enum
  if (!Array.isArray(values)) throw new SchemaRefusal()
  return values.map((value: unknown) => {
    if (value !== null && !isScalar(value)) throw new SchemaRefusal()
    return value
  })
}
