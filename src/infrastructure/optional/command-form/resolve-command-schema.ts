import { isRecord } from '#core/json-schema.ts'
import { type CommandSchema, readSchema, type ReceivedSchema, SchemaRefusal } from './command-schema.ts'
import { hasOnlyKeys, isObjectAlternatives, valueAlternativesToChoice } from './schema-alternatives.ts'
import { resolveLocalReference } from './local-reference.ts'
import { mergeSchemaAnnotations, schemaAnnotations } from './schema-annotations.ts'

const MAX_COMPILATIONS = 500
const MAX_LEVEL = 12

/** What these mean, a form could only guess. */
const REFUSED_KEYWORDS = [
  'allOf',
  'if',
  'then',
  'else',
  'not',
  'dependentSchemas',
  'patternProperties',
  '$dynamicRef',
  '$recursiveRef',
  '$id',
  'prefixItems',
  'additionalItems',
  'contains',
  'dependencies',
  'unevaluatedProperties',
]

const besideReference = new Set(['$ref', ...schemaAnnotations])
const besideAlternatives = new Set(['type', '$defs', 'definitions', ...besideReference])

/** Puts what references name in their place, and brings alternatives into a form that fields can take. */
export function resolveCommandSchema(root: unknown): CommandSchema {
  let compilations = 0

  const compile = (value: unknown, level: number, following: readonly string[]): CommandSchema => {
    compilations += 1
    if (compilations > MAX_COMPILATIONS || level > MAX_LEVEL) {
      throw new SchemaRefusal('This schema exceeds the supported form size or reference depth.')
    }
    const inside = (child: unknown) => compile(child, level + 1, following)

    const follow = (schema: ReceivedSchema): ReceivedSchema => {
      const { $ref, ...beside } = schema
      if ($ref === undefined) return schema
      if (!$ref.startsWith('#/') || following.includes($ref) || !hasOnlyKeys(schema, besideReference)) {
        throw new SchemaRefusal(
          'Only bounded local schema references without cycles or extra constraints can be edited here.',
        )
      }
      const target = compile(resolveLocalReference(root, $ref), level + 1, [...following, $ref])
      return mergeSchemaAnnotations(target, beside)
    }

    const schema = follow(mergeSchemaAnnotations(readSchema(value)))
    if (REFUSED_KEYWORDS.some(keyword => Object.hasOwn(schema, keyword))) {
      throw new SchemaRefusal(
        'Conditional fields need a specialized configuration tool; this form will not guess their meaning.',
      )
    }
    const keyword = schema.oneOf ? 'oneOf' : 'anyOf'
    const alternatives = schema[keyword]
    if (!alternatives) return withChildren(schema, inside)
    if (!isObjectAlternatives(alternatives)) return withChildren(valueAlternativesToChoice(schema), inside)

    const isCombined = schema.oneOf && schema.anyOf
    const isOtherType = schema.type !== undefined && schema.type !== 'object'
    if (isCombined || isOtherType || !hasOnlyKeys(schema, new Set([keyword, ...besideAlternatives]))) {
      throw new SchemaRefusal('Combined object alternatives need a specialized configuration tool.')
    }
    const { [keyword]: _, $defs: _defs, definitions: _definitions, ...beside } = schema
    const [first, ...others] = alternatives.map(inside)
    if (first && others.length === 0) return withChildren(mergeSchemaAnnotations(first, beside), inside)
    return { ...withChildren(beside, inside), type: 'object', [keyword]: [first, ...others] }
  }

  return compile(root, 0, [])
}

function withChildren(schema: ReceivedSchema, compile: (child: unknown) => CommandSchema): CommandSchema {
  const { properties, items, additionalProperties, oneOf, anyOf, $defs: _, definitions: _definitions, ...own } = schema
  const compileSchema = (child: unknown) => (isRecord(child) ? compile(child) : child === true)
  return {
    ...own,
    ...(oneOf && { oneOf: oneOf.map(compile) }),
    ...(anyOf && { anyOf: anyOf.map(compile) }),
    ...(properties && {
      properties: Object.fromEntries(Object.entries(properties).map(([name, child]) => [name, compile(child)])),
    }),
    ...(items !== undefined && { items: compileSchema(items) }),
    ...(additionalProperties !== undefined && { additionalProperties: compileSchema(additionalProperties) }),
  }
}
