import { safeRecord, z } from '#core/zod.ts'
import { trimmedText } from '#modules/fields.ts'
import { viewAction } from './view-actions.ts'
import { viewComponent } from './view-components.ts'
import { MAX_FORM_FIELDS, nodeId, readingPointer, viewFormSchema, viewName } from './view-fields.ts'
import { viewSource } from './view-sources.ts'

const formSource = z.strictObject({
  sourceId: viewName,
  lookup: z.strictObject({ field: viewName, path: readingPointer }).optional(),
  fields: safeRecord(viewName, z.strictObject({ path: readingPointer, readOnly: z.boolean().optional() }))
    .refine(
      fields => Object.keys(fields).length >= 1 && Object.keys(fields).length <= MAX_FORM_FIELDS,
      'Map one to 100 live form fields, or omit formSource when no live form mapping is needed.',
    )
    .meta({ maxProperties: MAX_FORM_FIELDS }),
})

/** The form of a view; whether its parts fit together is checked apart. */
export const viewStructure = z.strictObject({
  schemaVersion: z.literal(1),
  id: viewName,
  title: trimmedText(100),
  nodeId: nodeId.optional(),
  workspace: z.literal(true).optional(),
  form: viewFormSchema.optional(),
  formSource: formSource.optional(),
  components: z.array(viewComponent).min(1).max(60),
  sources: z.array(viewSource).max(12),
  actions: z.array(viewAction).max(24),
})

/** A saved screen about resources of a project: its layout, what it reads, and what its controls run. */
export type ViewDefinition = z.output<typeof viewStructure>
