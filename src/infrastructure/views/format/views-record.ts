import {
  type WorkspaceViews as StoredViews,
  WorkspaceView as StoredView,
} from '#modules/infrastructure/workspace-views.ts'
import { type ViewDefinition, viewDefinitionSchema } from './view-definition.ts'

/** A project's saved views, as this application can show them. */
export type ViewsRecord = Omit<StoredViews, 'views'> & { readonly views: readonly ViewDefinition[] }

/** Leaves out the views that this application can't read. */
export function normalizeViewsRecord(stored: StoredViews | undefined): ViewsRecord {
  if (!stored) return { revision: 0, views: [] }
  const { revision, contracts, status } = stored
  return {
    revision,
    views: stored.views.flatMap(view => viewDefinitionSchema.safeParse(view).data ?? []),
    ...(contracts && { contracts }),
    ...(status && { status }),
  }
}

/** Brings a view into the form in which it is saved, with all that it holds. */
export const parseStoredView = (view: ViewDefinition): StoredView => StoredView.parse(view)
