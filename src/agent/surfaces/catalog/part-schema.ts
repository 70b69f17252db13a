import type { JsonSchema } from '#core/json-schema.ts'

/** The definitions that all catalogs of the protocol share: its own document names them so. */
export const commonTypesId = 'https://a2ui.org/specification/v1_0/common_types.json'

/** Fields by name. One that may be left out ends in "?". */
type Fields = Readonly<Record<string, JsonSchema>>

/** What agents can put on a surface, and how they are told of it. */
export const part = (description: string, fields: Fields = {}) => ({ description, fields })
export type Part = ReturnType<typeof part>

const VISIBLE =
  'Optional live visibility. When supplied, render only for true; missing or non-boolean values hide the component.'

export function partSchema(name: string, { description, fields }: Part): JsonSchema {
  const own = { component: { const: name }, 'visible?': dynamicBoolean(VISIBLE), ...fields }
  return object(own, description)
}

export const object = (fields: Fields, description?: string): JsonSchema => {
  const required = Object.keys(fields).filter(name => !name.endsWith('?'))
  return {
    ...described({ type: 'object' }, description),
    properties: Object.fromEntries(Object.entries(fields).map(([name, field]) => [name.replace(/\?$/, ''), field])),
    ...(required.length > 0 && { required }),
    additionalProperties: false,
  }
}

type Limits = Readonly<Record<string, number | boolean>>

export const text = (description?: string, limits: Limits = {}): JsonSchema => ({
  ...described({ type: 'string' }, description),
  ...limits,
})
export const number = (description?: string, limits: Limits = {}): JsonSchema => ({
  ...described({ type: 'number' }, description),
  ...limits,
})
export const integer = (limits: Limits): JsonSchema => ({ type: 'integer', ...limits })
export const flag = (description?: string): JsonSchema => described({ type: 'boolean' }, description)

/** One of some texts. */
export const choice = (options: readonly string[], description?: string): JsonSchema => ({
  ...described({ type: 'string' }, description),
  enum: options,
})

export const list = (items: JsonSchema, description?: string, limits: Limits = {}): JsonSchema => ({
  ...described({ type: 'array' }, description),
  items,
  ...limits,
})

/** Where `DataBinding` is one way among others. */
export const orBinding = (schema: JsonSchema, description: string): JsonSchema => ({
  description,
  oneOf: [schema, common('DataBinding')],
})

/** Objects with these fields, or a path to them. */
export const rows = (fields: Fields, description: string): JsonSchema => orBinding(list(object(fields)), description)

export const dynamicString = (description: string): JsonSchema => described(common('DynamicString'), description)
export const dynamicNumber = (description?: string): JsonSchema => described(common('DynamicNumber'), description)
export const dynamicBoolean = (description: string): JsonSchema => described(common('DynamicBoolean'), description)
export const childList = (description: string): JsonSchema => described(common('ChildList'), description)
export const action = (description: string): JsonSchema => described(common('Action'), description)

const common = (name: string): JsonSchema => ({ $ref: `${commonTypesId}#/$defs/${name}` })

const described = (schema: JsonSchema, description?: string): JsonSchema =>
  description === undefined ? schema : { ...schema, description }
