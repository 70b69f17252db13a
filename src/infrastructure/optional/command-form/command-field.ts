import { MAX_TEXT } from '../../views/format/view-fields.ts'
import { sensitiveWordPattern } from '../../views/runtime/looks-secret.ts'
import { type CommandSchema, schemaCheck, SchemaRefusal } from './command-schema.ts'
import { isScalar, type Scalar } from './schema-alternatives.ts'

const MOST_CHOICES = 100

const fieldTypes = {
  string: 'string',
  number: 'number',
  integer: 'integer',
  boolean: 'boolean',
  array: 'json',
  object: 'json',
} as const

export type CommandField = {
  readonly key: string
  /** The names that lead from the input to the value. */
  readonly path: readonly string[]
  readonly label: string
  readonly description?: string
  readonly type: (typeof fieldTypes)[keyof typeof fieldTypes]
  readonly required: boolean
  readonly secret: boolean
  readonly multiline: boolean
  /** The text that it starts with. */
  readonly initial?: string
  readonly choices?: readonly Scalar[]
  readonly minimum?: number
  readonly maximum?: number
  readonly minLength?: number
  readonly maxLength?: number
  readonly schema: CommandSchema
}

export const hasSensitiveName = (path: readonly string[]) => path.some(name => sensitiveWordPattern.test(name))

/** The field that takes one value of a command's input. */
export function commandField(schema: CommandSchema, path: readonly string[], required: boolean): CommandField {
  const type = typeof schema.type === 'string' && isFieldType(schema.type) ? fieldTypes[schema.type] : undefined
  if (!type || path.length === 0) {
    throw new SchemaRefusal('This schema has an ambiguous input type. Its command cannot be edited here safely.')
  }
  const { title, minimum, maximum, minLength, maxLength, default: _, ...withoutDefault } = schema
  const secret = schema.writeOnly === true || schema.format === 'password' || hasSensitiveName(path)
  const isValid = schemaCheck(schema)
  const hasDefault = !secret && Object.hasOwn(schema, 'default')
  if (hasDefault && !isValid(schema.default)) {
    throw new SchemaRefusal('A schema default does not satisfy its constraints. Use a specialized configuration tool.')
  }
  const initial = hasDefault ? initialText(schema, type) : undefined
  return {
    key: JSON.stringify(path),
    path,
    label: title || path.join(' / '),
    description: schema.description ?? alternativesText(schema),
    type,
    required,
    secret,
    multiline:
      type === 'string' &&
      schema.contentMediaType === 'text/plain' &&
      schema.format !== 'password' &&
      !hasSensitiveName([...path, title ?? '']),
    initial,
    choices: secret || !schema.enum ? undefined : validChoices(schema.enum, isValid),
    minimum,
    maximum,
    minLength,
    maxLength,
    schema: initial === undefined ? { title, minimum, maximum, minLength, maxLength, ...withoutDefault } : schema,
  }
}

const isFieldType = (type: string): type is keyof typeof fieldTypes => Object.hasOwn(fieldTypes, type)

function validChoices(values: readonly unknown[], isValid: (value: unknown) => boolean): readonly Scalar[] {
  const choices = values.filter(isScalar).filter(isValid)
  if (choices.length > 0 && choices.length <= MOST_CHOICES) return choices
  throw new SchemaRefusal('This schema needs one to 100 valid choices for a safe selection field.')
}

function initialText(schema: CommandSchema, type: CommandField['type']): string | undefined {
  const { default: value } = schema
  if (type === 'json' && !isShowable(schema)) return undefined
  const text = type === 'string' ? value : JSON.stringify(value)
  if (typeof text !== 'string' || text.length > MAX_TEXT) throw new SchemaRefusal()
  return text
}

const PLAIN_TYPES: ReadonlySet<unknown> = new Set(['string', 'number', 'integer', 'boolean', 'null'])

/** Whether nothing sensitive or unlisted can hide in a value. */
function isShowable({
  type,
  writeOnly,
  readOnly,
  format,
  items,
  properties,
  additionalProperties,
}: CommandSchema): boolean {
  if (writeOnly || readOnly || format === 'password') return false
  if (type === 'array') return typeof items === 'object' && isShowable(items)
  if (type !== 'object') return PLAIN_TYPES.has(type)
  return (
    additionalProperties === false &&
    properties !== undefined &&
    !hasSensitiveName(Object.keys(properties)) &&
    Object.values(properties).every(isShowable)
  )
}

/** Says which fields the alternatives of an object need. */
const alternativesText = ({ oneOf, anyOf }: CommandSchema): string | undefined =>
  (oneOf ?? anyOf)
    ?.map(({ description, required = [] }) =>
      [description, `Required fields: ${required.join(', ')}.`].filter(Boolean).join(' '),
    )
    .join(' Or: ')
