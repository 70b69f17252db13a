import { z } from '#core/zod.ts'
import { textUpTo, trimmedText } from '#modules/fields.ts'
import { isPartName, type PartName, partsCatalog } from '#src/agent/surfaces/catalog/parts-catalog.ts'
import { catalogFailures } from './catalog-failures.ts'
import { nodeId, viewName } from './view-fields.ts'

const partNames = Object.keys(partsCatalog).filter(isPartName)

/** One part of a view's layout. Its catalog entry decides what else it holds. */
export type ViewComponent = { readonly id: string; readonly component: PartName; readonly [property: string]: unknown }
export const viewComponent = z
  .looseObject({
    id: viewName,
    component: z.enum(partNames, 'Choose a component from the Marrowind catalog.'),
  })
  .check(context => {
    const { component } = context.value
    const failures = catalogFailures(context.value)
    if (failures.length === 0) return
    const texts = failures.map(({ path, message }) => `${path}: ${message}`)
    context.issues.push({
      code: 'custom',
      message: `Check the ${component} component against the Marrowind catalog: ${texts.join('; ')}`,
      params: { component, failures: failures.map(({ keyword, schemaPath }) => ({ keyword, schemaPath })) },
      input: context.value,
    })
  })

const nodeIds = z
  .array(nodeId)
  .max(200)
  .refine(ids => new Set(ids).size === ids.length, 'Resource IDs must be unique.')
const names = z.array(z.string().min(1).max(200)).max(200)

/** What a graph sends. It leads somewhere, and runs nothing. */
const graphEvents = ['graph_select', 'graph_open'] as const
type GraphEvent = (typeof graphEvents)[number]
export const isGraphEvent = (name: string): name is GraphEvent => graphEvents.some(known => known === name)

const eventOf = (name: GraphEvent) => z.strictObject({ event: z.strictObject({ name: z.literal(name) }) })

/** Which part of the project's graph a component shows. */
export type GraphComponent = z.output<typeof graphComponentSchema>
export const graphComponentSchema = z.strictObject({
  nodeIds: nodeIds.optional(),
  filter: z
    .strictObject({
      search: textUpTo(200).optional(),
      kinds: names.optional(),
      appIds: names.optional(),
      environmentIds: names.optional(),
      evidence: z
        .array(z.enum(['configured', 'inferred', 'draft']))
        .max(3)
        .optional(),
    })
    .optional(),
  neighborhood: z
    .strictObject({
      nodeId,
      direction: z.enum(['incoming', 'outgoing', 'both']),
      hops: z.int().min(0).max(4),
    })
    .optional(),
  groupBy: z.enum(['none', 'kind', 'app', 'environment']).optional(),
  highlightNodeIds: nodeIds.optional(),
  id: viewName,
  component: z.literal('Graph'),
  label: trimmedText(100),
  visible: z.union([z.boolean(), z.strictObject({ '@path': z.string() })]).optional(),
  onSelect: eventOf('graph_select').optional(),
  onOpen: eventOf('graph_open').optional(),
})
