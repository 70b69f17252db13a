import { safeRecord, z } from '#core/zod.ts'
import { count, filledText } from '../fields.ts'
import { nodeId, viewId } from './fields.ts'

/** A saved view of the workspace. What the designer adds to it is kept. */
export type WorkspaceView = z.output<typeof WorkspaceView>
export const WorkspaceView = z.looseObject({
  id: viewId,
  title: filledText(200),
  nodeId: nodeId.optional().describe('The resource that it belongs to'),
  workspace: z.boolean().optional(),
  sources: z.array(z.looseObject({ id: viewId, nodeId })).max(40),
  actions: z
    .array(z.looseObject({ id: viewId }))
    .max(40)
    .optional(),
  definition: z.unknown().optional(),
})

export type WorkspaceViews = z.output<typeof WorkspaceViews>
export const WorkspaceViews = z.object({
  revision: count.describe('What the next change names'),
  views: z.array(WorkspaceView).max(212),
  contracts: safeRecord(z.string(), safeRecord(z.string(), z.unknown())).optional(),
  status: safeRecord(z.string(), z.object({ reason: z.string().optional() })).optional(),
})
