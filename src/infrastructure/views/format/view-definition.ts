import { safeRecord, z } from '#core/zod.ts'
import { trimmedText } from '#modules/fields.ts'
import { viewComponentIssues } from './data-issues.ts'
import { viewAction } from './view-actions.ts'
import { viewComponent } from './view-components.ts'
import { byteLength, MAX_FORM_FIELDS, nodeId, readingPointer, viewFormSchema, viewName } from './view-fields.ts'
import { viewIssues } from './view-issues.ts'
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

const MAX_BYTES = 48_000

/** Reads a view, or says all that is wrong with it. */
export const viewDefinitionSchema = z
  .unknown()
  .superRefine((value, context) => {
    const message = outsideProblem(value)
    if (message) context.addIssue({ code: 'custom', message })
  })
  .pipe(viewStructure)
  .pipe(
    z.custom<ViewDefinition>().superRefine((view, context) => {
      for (const { message, path = [] } of viewIssues(view))
        context.addIssue({ code: 'custom', message, path: [...path] })
    }),
  )

/** The same, and all bindings must read something. */
export const checkedViewSchema = viewDefinitionSchema.superRefine((view, context) => {
  for (const { componentId, message } of viewComponentIssues(view)) {
    const index = view.components.findIndex(({ id }) => id === componentId)
    context.addIssue({ code: 'custom', message, path: ['components', index] })
  }
})

/** What makes a value no view at all, before its form is looked at. */
function outsideProblem(value: unknown): string | undefined {
  if (value === undefined || value === null) {
    return 'A view definition is required. Read the view catalog, then pass the definition as the compose action’s first argument: args: [view].'
  }
  const text = JSON.stringify(value) ?? ''
  if (byteLength(text) > MAX_BYTES) {
    return 'Keep the view definition under 48 KB. Bind live readings instead of copying them into the definition.'
  }
  return /"(__proto__|prototype|constructor)"\s*:/.test(text)
    ? 'Remove unsafe object keys: __proto__, prototype and constructor.'
    : undefined
}
