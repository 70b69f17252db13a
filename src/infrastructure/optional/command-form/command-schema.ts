import { Validator } from '@cfworker/json-schema'
import { isRecord } from '#core/json-schema.ts'
import { z } from '#core/zod.ts'

/** A schema that gets no form. Without a message, it isn't a proper schema at all. */
export class SchemaRefusal extends Error {}

const scalar = z.union([z.string(), z.number(), z.boolean(), z.null()])
const words = z.array(z.string())
const object = z.custom<Readonly<Record<string, unknown>>>(isRecord)
const maybeSchema = z.union([z.boolean(), object])

const keywords = z.looseObject({
  $ref: z.string().optional(),
  title: z.string().optional(),
  description: z.string().optional(),
  format: z.string().optional(),
  readOnly: z.boolean().optional(),
  writeOnly: z.boolean().optional(),
  type: z.union([z.string(), words]).optional(),
  enum: z.array(scalar).optional(),
  minimum: z.number().optional(),
  maximum: z.number().optional(),
  minLength: z.number().optional(),
  maxLength: z.number().optional(),
  required: words.optional(),
  properties: object.optional(),
  items: maybeSchema.optional(),
  additionalProperties: maybeSchema.optional(),
  oneOf: z.array(z.unknown()).optional(),
  anyOf: z.array(z.unknown()).optional(),
})

/** The keywords that forms know, with schemas of one kind inside. */
type Keywords<Inner> = {
  readonly $ref?: string
  readonly $defs?: unknown
  readonly definitions?: unknown
  readonly title?: string
  readonly description?: string
  readonly default?: unknown
  readonly const?: unknown
  readonly enum?: readonly (string | number | boolean | null)[]
  readonly type?: string | readonly string[]
  readonly format?: string
  readonly contentMediaType?: unknown
  readonly readOnly?: boolean
  readonly writeOnly?: boolean
  readonly 'x-sensitive'?: unknown
  readonly 'x-zodad-sensitive'?: unknown
  readonly minimum?: number
  readonly maximum?: number
  readonly minLength?: number
  readonly maxLength?: number
  readonly required?: readonly string[]
  readonly properties?: Readonly<Record<string, Inner>>
  readonly items?: boolean | Inner
  readonly additionalProperties?: boolean | Inner
  readonly oneOf?: readonly Inner[]
  readonly anyOf?: readonly Inner[]
}

/** A schema as the provider wrote it. */
export type ReceivedSchema = Keywords<unknown>

/** A schema without references. What is sensitive is `writeOnly`, and has no default. */
export interface CommandSchema extends Keywords<CommandSchema> {}

/** Takes the value itself, since a copy would lose names that forms refuse. */
const isReceivedSchema = (value: unknown): value is ReceivedSchema => keywords.safeParse(value).success

export function readSchema(value: unknown): ReceivedSchema {
  if (!isReceivedSchema(value)) throw new SchemaRefusal()
  return value
}

/** Whether values fit a schema. */
export function schemaCheck(schema: unknown): (value: unknown) => boolean {
  try {
    // A copy, since the validator writes into what it is given.
    const validator = new Validator(structuredClone(schema) as object, '2020-12')
    return value => validator.validate(value).valid
  } catch {
    throw new SchemaRefusal()
  }
}
