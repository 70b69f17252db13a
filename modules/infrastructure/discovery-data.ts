import { z } from '#core/zod.ts'
import { filledText, textUpTo } from '../fields.ts'
import { fingerprint, time } from './fields.ts'

/** The account that something was read from. */
export const DiscoveryContext = z.strictObject({
  environmentId: filledText(100),
  principal: filledText(200),
  accountId: filledText(1024),
  catalogSignature: filledText(200),
  contextSignature: fingerprint,
})

export const DiscoveryPlan = z.strictObject({
  ...DiscoveryContext.shape,
  queries: z.array(filledText(200)).min(1).max(32),
})

const looked = {
  retrievedAt: z.number(),
  source: z.object({ cli: z.string(), version: z.string(), endpoint: z.string() }),
}

const OperationDocumentation = z.discriminatedUnion('status', [
  z.object({
    status: z.literal('available'),
    ...looked,
    references: z.array(z.object({ title: z.string(), description: z.string(), url: z.string() })).max(10),
  }),
  z.object({
    status: z.literal('unavailable'),
    ...looked,
    references: z.array(z.never()).length(0),
    reason: z.enum(['operation_unavailable', 'parameter_unavailable', 'lookup_unavailable']),
  }),
])

export const InventoryIdentity = z.object({
  context: DiscoveryContext,
  keyHash: fingerprint,
  identityPath: z.array(filledText(200)).min(1).max(8),
  documentation: OperationDocumentation.optional(),
  expiresAt: time,
})

export const RelationshipPlan = z.object({ context: DiscoveryContext, plan: z.unknown(), expiresAt: time })

const graphqlName = z.string().regex(/^[_A-Za-z][_0-9A-Za-z]{0,149}$/)
/** A name, or a list of it, either of which may be required. */
const graphqlType = z
  .string()
  .check(z.maxLength(200), z.regex(/^(?:[_A-Za-z][_0-9A-Za-z]*|\[[_A-Za-z][_0-9A-Za-z]*!?\])!?$/))
/** One to four names. */
const fieldPath = z
  .string()
  .check(z.maxLength(500), z.regex(/^[_A-Za-z][_0-9A-Za-z]*(?:\.[_A-Za-z][_0-9A-Za-z]*){0,3}$/))
const upTo500 = <Item extends z.ZodType>(item: Item) => z.array(item).max(500)

const AnalyticsDataset = z.strictObject({
  name: graphqlName,
  rootFilterType: graphqlType,
  filterType: graphqlType,
  limitType: graphqlType,
  orderByType: graphqlType.optional(),
  fields: upTo500(z.strictObject({ path: fieldPath, type: graphqlName, description: textUpTo(4000).optional() })).min(
    1,
  ),
  filters: upTo500(
    z.strictObject({
      name: graphqlName,
      type: graphqlName,
      kind: z.enum(['SCALAR', 'ENUM', 'INPUT_OBJECT']),
      list: z.boolean(),
      required: z.boolean(),
      values: upTo500(graphqlName).optional(),
    }),
  ),
  ordering: upTo500(graphqlName),
  time: z.strictObject({ from: graphqlName, to: graphqlName, kind: z.enum(['Date', 'Time']) }),
  settings: z.strictObject({
    enabled: z.literal(true),
    availableFields: z.array(textUpTo(500)).max(1000),
    maxPageSize: z.int().positive(),
    maxNumberOfFields: z.int().positive(),
    notOlderThan: z.number().positive(),
    maxDuration: z.number().positive(),
  }),
})

/** What the provider's analytics can tell about a binding. */
export const AnalyticsMetadata = z.object({
  bindingHash: fingerprint,
  environmentId: z.string(),
  principal: z.string(),
  accountId: z.string(),
  catalogSignature: z.string(),
  schemaFingerprint: fingerprint,
  expiresAt: time,
  metadata: z.strictObject({
    provider: z.literal('cloudflare-graphql-analytics'),
    policyVersion: z.literal(1),
    datasets: z.array(AnalyticsDataset).max(10),
  }),
})
