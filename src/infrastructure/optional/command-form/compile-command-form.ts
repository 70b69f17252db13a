import { isRecord } from '#core/json-schema.ts'
import { UNSAFE_KEYS } from '../../views/format/view-fields.ts'
import { type CommandField, commandField, hasSensitiveName } from './command-field.ts'
import { type CommandSchema, SchemaRefusal } from './command-schema.ts'
import { resolveCommandSchema } from './resolve-command-schema.ts'
import { isScalar, type Scalar } from './schema-alternatives.ts'
import { checkSchemaBounds } from './schema-bounds.ts'

const MAX_PATH = 6
const MAX_FIELDS = 100

/** A value that the schema fixes. It is part of every input, and nobody is asked for it. */
type CommandConstant = { readonly path: readonly string[]; readonly value: Scalar }

export type CommandForm = {
  readonly fields: readonly CommandField[]
  readonly constants: readonly CommandConstant[]
}

/** Turns the schema of a command's input into fields; refuses what they could misrepresent. */
export function compileCommandForm(inputSchema: unknown): CommandForm {
  checkSchemaBounds(inputSchema)
  const fields: CommandField[] = []
  const constants: CommandConstant[] = []

  const visit = (received: CommandSchema, path: readonly string[], required: boolean, isInSecret: boolean) => {
    checkFieldPlacement(received, path, required, fields.length)
    if (received.readOnly) return
    const isSensitive = isInSecret || received.writeOnly === true
    const schema = isSensitive ? { ...received, writeOnly: true } : received
    if (Object.hasOwn(schema, 'const')) {
      const value = constantOf(schema, path)
      if (required) constants.push({ path, value })
      else fields.push(commandField(choiceOf(schema, value), path, false))
      return
    }
    const { type, properties, required: names = [], default: whole } = schema
    const isSpreadOut = path.length === 0 || (required && names.length > 0)
    if (type !== 'object' || !properties || !isSpreadOut) {
      fields.push(commandField(schema, path, required))
      return
    }
    for (const [name, property] of Object.entries(properties)) {
      const isInherited = !Object.hasOwn(property, 'default') && isRecord(whole) && Object.hasOwn(whole, name)
      const own = isInherited ? { ...property, default: whole[name] } : property
      visit(own, [...path, name], required && names.includes(name), isSensitive)
    }
  }

  visit(resolveCommandSchema(inputSchema), [], true, false)
  return { fields, constants }
}

const choiceOf = (schema: CommandSchema, value: Scalar): CommandSchema => ({
  ...schema,
  type: schema.type ?? typeof value,
  enum: [value],
  default: value,
})

const LEFTOVERS = ['$ref', 'allOf', 'if', 'then', 'else', 'not', 'dependentSchemas', 'patternProperties']

function checkFieldPlacement(schema: CommandSchema, path: readonly string[], required: boolean, fieldCount: number) {
  if (schema.readOnly && required) {
    throw new SchemaRefusal('This schema requires a read-only value that this form cannot supply.')
  }
  const isTooMuch = path.length > MAX_PATH || fieldCount >= MAX_FIELDS
  if (isTooMuch || LEFTOVERS.some(keyword => Object.hasOwn(schema, keyword))) {
    throw new SchemaRefusal(
      'This schema needs a specialized form. Its references or conditional fields cannot be edited here safely.',
    )
  }
  if (!path.every(name => /^[a-zA-Z][a-zA-Z0-9_]{0,79}$/.test(name) && !UNSAFE_KEYS.has(name))) {
    throw new SchemaRefusal('This schema uses an unsupported input field name.')
  }
}

function constantOf(schema: CommandSchema, path: readonly string[]): Scalar {
  if (path.length === 0 || schema.writeOnly || hasSensitiveName(path)) {
    throw new SchemaRefusal('This constant cannot be copied into a safe command form.')
  }
  if (!isScalar(schema.const)) throw new SchemaRefusal()
  return schema.const
}
