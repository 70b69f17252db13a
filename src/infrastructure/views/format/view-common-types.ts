import type { JsonSchema } from '#core/json-schema.ts'
import { commonTypesId } from '#src/agent/surfaces/catalog/part-schema.ts'

/** What bindings, child lists and actions are in a view. They stand in the place of the protocol's common types. */
export const viewCommonTypes: JsonSchema = {
  $id: commonTypesId,
  $defs: {
    DataBinding: {
      type: 'object',
      properties: { '@path': { type: 'string', pattern: '^(/sources/|/form/|[A-Za-z0-9_])' } },
      required: ['@path'],
      additionalProperties: false,
    },
    DynamicString: { anyOf: [{ type: 'string' }, { $ref: '#/$defs/DataBinding' }] },
    DynamicNumber: { anyOf: [{ type: 'number' }, { $ref: '#/$defs/DataBinding' }] },
    DynamicBoolean: { anyOf: [{ type: 'boolean' }, { $ref: '#/$defs/DataBinding' }] },
    ChildList: { type: 'array', items: { type: 'string' }, maxItems: 60 },
    Action: {
      type: 'object',
      properties: {
        event: {
          type: 'object',
          properties: { name: { type: 'string' }, context: { type: 'object' } },
          required: ['name'],
          additionalProperties: false,
        },
      },
      required: ['event'],
      additionalProperties: false,
    },
  },
}
