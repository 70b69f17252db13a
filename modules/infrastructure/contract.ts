import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { count, Erased, id } from '../fields.ts'
import { offeredAs, offeredOnApproval } from '../offered.ts'
import { ProjectInfrastructure } from './data.ts'
import { DesignGraph } from './design-graph.ts'
import { nodeId, viewId } from './fields.ts'
import { inventoryCommands } from './inventory-commands.ts'
import { operationCommands } from './operation-commands.ts'
import { OperationAudit, OperationOutcome, Verification } from './operation-data.ts'
import { conflict, examples, invalid, keptWrites, notFound } from './parts.ts'
import { turnCommands } from './turn-commands.ts'
import { TurnAssignment } from './turn.ts'
import { WorkspaceView, WorkspaceViews } from './workspace-views.ts'

const ByPlace = z.object({ placeId: id })
const ViewChange = z.object({ placeId: z.string(), viewId, revision: count })

const reads = { effect: 'read', input: ByPlace, errors: {}, capability: 'infrastructure.read' } as const
const writes = { effect: 'write', capability: 'infrastructure.write' } as const
const example = examples.place
const topic = 'places:{placeId}:infrastructure'

export const infrastructure = defineContract({
  name: 'infrastructure',
  description: 'What a project runs on: its design, its views and what really runs beside it.',
  data: { ProjectInfrastructure, TurnAssignment, OperationAudit },
  requestIds: { keepHours: 24 },
  commands: {
    get: {
      ...reads,
      ...offeredAs('Read infrastructure', 'Reading infrastructure'),
      description: 'Read a place’s design and what was learnt about it.',
      output: ProjectInfrastructure,
      example,
    },
    save: {
      ...writes,
      ...offeredAs('Saved infrastructure', 'Saving infrastructure'),
      description: 'Save a design over the version that it was made from.',
      consequence: null,
      input: z.object({ placeId: id, version: count, graph: DesignGraph }),
      output: ProjectInfrastructure,
      errors: conflict,
      emits: ['saved'],
      example: { ...example, version: 0, graph: { nodes: [examples.resource], edges: [] } },
    },
    ...inventoryCommands,
    views: {
      ...reads,
      ...offeredAs('Read workspace views', 'Reading workspace views'),
      description: 'Read a place’s saved views.',
      output: WorkspaceViews,
      example,
    },
    saveView: {
      ...writes,
      ...offeredAs('Saved workspace view', 'Saving workspace view'),
      description: 'Save a view over the revision that it was made from.',
      consequence: null,
      input: z.object({ placeId: id, revision: count, view: WorkspaceView, graphVersion: count.optional() }),
      output: WorkspaceViews,
      errors: { ...conflict, ...invalid },
      emits: ['viewSaved'],
      example: { ...example, revision: 0, view: { id: 'costs', title: 'Costs', sources: [] } },
    },
    deleteView: {
      ...writes,
      ...offeredOnApproval('Deleted workspace view', 'Deleting workspace view'),
      description: 'Delete a view.',
      consequence: 'Deletes this view',
      effect: 'destructive',
      input: z.object({ placeId: id, revision: count, id: viewId }),
      output: WorkspaceViews,
      errors: { ...conflict, ...notFound },
      emits: ['viewDeleted'],
      example: { ...example, revision: 1, id: 'costs' },
    },
    ...operationCommands,
    ...turnCommands,
    remove: {
      ...keptWrites,
      description: 'Erase all that is kept about a place’s infrastructure.',
      consequence: 'Erases all that is known of this infrastructure',
      effect: 'destructive',
      input: ByPlace,
      output: Erased,
      errors: {},
      emits: ['removed'],
      example,
    },
  },
  events: {
    saved: { description: 'A design was saved.', topic, payload: ProjectInfrastructure },
    scanFinished: {
      description: 'A scan of the repository ended.',
      topic,
      payload: z.object({ placeId: z.string(), status: z.enum(['ready', 'error']), checkedAt: z.number() }),
    },
    cloudflareInventoryUpdated: {
      description: 'What was found in the provider’s account changed.',
      topic,
      payload: z.object({ placeId: z.string(), version: count }),
    },
    viewSaved: { description: 'A view was saved.', topic, payload: ViewChange },
    viewDeleted: { description: 'A view was deleted.', topic, payload: ViewChange },
    operationFinished: {
      description: 'An operation’s receipt was completed.',
      topic,
      payload: z.object({
        placeId: z.string(),
        nodeId,
        receiptId: z.string(),
        outcome: OperationOutcome,
        verification: Verification,
      }),
    },
    removed: {
      description: 'All that was kept about a place’s infrastructure was erased.',
      topic,
      payload: z.object({ placeId: z.string(), removed: count }),
    },
  },
})
