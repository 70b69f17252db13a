import { safeRecord, z } from '#core/zod.ts'
import { filledText, trimmedText } from '#modules/fields.ts'
import { operationInputSchema } from './operation-input.ts'
import { actionName, capabilityRef, formValue, nodeId, readingPointer, viewName } from './view-fields.ts'

const MAX_PRESENCE_FLAGS = 8
const MAX_PROJECTIONS = 8
const MAX_PROJECTED_FIELDS = 20

const sizeOf = (fields: object) => Object.keys(fields).length

/** When a flag of a reading is true. */
const presenceCondition = z.union([
  readingPointer,
  z.strictObject({ path: readingPointer, equals: formValue }),
  z.strictObject({ path: readingPointer, some: z.strictObject({ path: readingPointer, equals: formValue }) }),
])

const projectedField = z
  .strictObject({
    path: readingPointer.optional(),
    column: filledText(200).optional(),
    format: z.enum(['text', 'datetime', 'datetime-seconds', 'list']).optional(),
    optional: z.literal(true).optional(),
  })
  .refine(
    ({ path, column }) => (path === undefined) !== (column === undefined),
    'Choose a JSON path or a database column.',
  )

/** Named records out of a reading. */
const sourceProjection = z
  .strictObject({
    id: viewName,
    path: readingPointer,
    fields: safeRecord(viewName, projectedField)
      .refine(
        fields => sizeOf(fields) >= 1 && sizeOf(fields) <= MAX_PROJECTED_FIELDS,
        'Project one to 20 named fields.',
      )
      .meta({ minProperties: 1, maxProperties: MAX_PROJECTED_FIELDS }),
    groupCount: z.strictObject({ by: viewName, as: viewName }).optional(),
  })
  .refine(
    ({ fields, groupCount }) =>
      !groupCount || (sizeOf(fields) === 1 && Object.hasOwn(fields, groupCount.by) && groupCount.as !== groupCount.by),
    'Group counts need one projected grouping field and a different count field.',
  )

/** What a view reads of one resource. */
export type ViewSource = z.output<typeof viewSource>
export const viewSource = z
  .strictObject({
    id: viewName,
    nodeId,
    label: trimmedText(80).optional(),
    load: z.literal('on-demand').optional(),
    operation: z.enum(['inspect', 'execute', 'activity', 'releases', 'usage', 'capability', 'action-result']),
    action: actionName.optional(),
    capability: capabilityRef.optional(),
    input: operationInputSchema,
    presence: safeRecord(viewName, presenceCondition)
      .refine(flags => sizeOf(flags) <= MAX_PRESENCE_FLAGS, 'Use up to eight presence flags.')
      .meta({ maxProperties: MAX_PRESENCE_FLAGS })
      .optional(),
    projections: z
      .array(sourceProjection)
      .max(MAX_PROJECTIONS)
      .refine(
        projections => new Set(projections.map(({ id }) => id)).size === projections.length,
        'Projection IDs must be unique.',
      )
      .optional(),
  })
  .refine(
    ({ operation, action, capability }) =>
      (action !== undefined) === (operation === 'execute') &&
      (capability !== undefined) === (operation === 'capability'),
    'Use an action for execute or a versioned capability for capability sources.',
  )
