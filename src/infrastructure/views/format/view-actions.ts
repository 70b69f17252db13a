import { z } from '#core/zod.ts'
import { actionName, capabilityRef, viewName } from './view-fields.ts'

/** What a view's controls may run. With none of the last five it reads its source. */
export type ViewAction = z.output<typeof viewAction>
export const viewAction = z
  .strictObject({
    id: viewName,
    sourceId: viewName,
    resultSourceId: viewName.optional(),
    action: actionName.optional(),
    capability: capabilityRef.optional(),
    export: z.literal('json').optional(),
    download: z.literal('cloudflare-image').optional(),
    client: z.enum(['turn-assign', 'turn-clear', 'turn-check']).optional(),
  })
  .refine(
    action =>
      [action.action, action.capability, action.export, action.download, action.client].filter(Boolean).length <= 1,
    'Choose one registered action, capability, export, download or private client action.',
  )
