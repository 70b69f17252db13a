import { infrastructure } from '#modules/infrastructure/contract.ts'
import type { ProjectInfrastructure } from '#modules/infrastructure/data.ts'
import type { WorkspaceViews } from '#modules/infrastructure/workspace-views.ts'
import { checkScope, type Right } from '../places/scopes.ts'
import { defineHandlers, type Caller } from '../server/handlers.ts'
import type { Store } from '../server/store.ts'
import { feedOnly } from './feed-only.ts'

const records = (store: Store) => store.table<ProjectInfrastructure>('infrastructure')

const MAX_VIEWS = 212

// No provider's account is connected here, so nothing is scanned, discovered or operated.
export const infrastructureModule = defineHandlers(infrastructure, {
  get: ({ placeId }, context) => recordOf(context, placeId, 'read'),

  save({ placeId, version, graph }, context) {
    const known = recordOf(context, placeId, 'write')
    if (version !== known.version) throw context.refuse('CONFLICT')
    const { now, userId: updatedBy } = context
    const saved = { ...known, graph, version: version + 1, updatedAt: Date.parse(now), updatedBy }
    records(context.store).put(placeId, saved)
    context.emit('saved', saved)
    return saved
  },

  views: ({ placeId }, context) => viewsOf(recordOf(context, placeId, 'read')),

  saveView({ placeId, revision, view, graphVersion }, context) {
    const known = recordOf(context, placeId, 'write')
    const { views, ...rest } = viewsOf(known)
    const isLate = revision !== rest.revision || (graphVersion !== undefined && graphVersion !== known.version)
    if (isLate) throw context.refuse('CONFLICT')
    const isNew = views.every(({ id }) => id !== view.id)
    if (isNew && views.length >= MAX_VIEWS) throw context.refuse('INVALID')
    const next = isNew ? [...views, view] : views.map(other => (other.id === view.id ? view : other))
    const saved = putViews(context, known, { ...rest, views: next })
    context.emit('viewSaved', { placeId, viewId: view.id, revision: saved.revision })
    return saved
  },

  deleteView({ placeId, revision, id }, context) {
    const known = recordOf(context, placeId, 'write')
    const { views, ...rest } = viewsOf(known)
    if (revision !== rest.revision) throw context.refuse('CONFLICT')
    const left = views.filter(view => view.id !== id)
    if (left.length === views.length) throw context.refuse('NOT_FOUND')
    const saved = putViews(context, known, { ...rest, views: left })
    context.emit('viewDeleted', { placeId, viewId: id, revision: saved.revision })
    return saved
  },

  operationReceipts({ placeId }, context) {
    recordOf(context, placeId, 'read')
    return { records: [], more: false }
  },

  remove({ placeId }, context) {
    recordOf(context, placeId, 'write')
    const removed = records(context.store).get(placeId) ? 1 : 0
    records(context.store).remove(placeId)
    if (removed > 0) context.emit('removed', { placeId, removed })
    return { removed }
  },

  scanBegin: feedOnly,
  scanFinish: feedOnly,
  saveCloudflareInventory: feedOnly,
  saveCreatedResource: feedOnly,
  saveRelationshipRefresh: feedOnly,
  savePresenceRefresh: feedOnly,
  saveCache: feedOnly,
  previewOperation: feedOnly,
  startOperation: feedOnly,
  finishOperation: feedOnly,
  recordOperationReference: feedOnly,
  recordOperationObservation: feedOnly,
  turnStatus: feedOnly,
  turnAssign: feedOnly,
  turnLease: feedOnly,
})

/** A place that has no design yet has an empty one. */
function recordOf(context: Caller<never>, placeId: string, right: Right): ProjectInfrastructure {
  checkScope(context, placeId, right)
  const empty = { placeId, graph: { nodes: [], edges: [] }, version: 0, updatedAt: 0, updatedBy: '' }
  return records(context.store).get(placeId) ?? empty
}

const viewsOf = ({ surfaces }: ProjectInfrastructure): WorkspaceViews => surfaces ?? { revision: 0, views: [] }

function putViews({ store }: Caller<never>, known: ProjectInfrastructure, views: WorkspaceViews): WorkspaceViews {
  const surfaces = { ...views, revision: views.revision + 1 }
  records(store).put(known.placeId, { ...known, surfaces })
  return surfaces
}
