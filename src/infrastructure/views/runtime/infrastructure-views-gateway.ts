import { backendUrl } from '#src/backend/backend.ts'
import { flushDrafts, getRemembered, remember } from '#src/host/remembered.ts'
import { getHost } from '#src/host/host.ts'
import { CloudflareImageId } from '#src/lib/infrastructure-image-transfer.ts'
import { IMAGE_LOOKUP } from '../format/action-issues.ts'
import type { ViewDefinition } from '../format/view-definition.ts'
import type { ViewsRecord } from '../format/views-record.ts'
import { downloadInfrastructureImage } from '../../optional/image-download/download-infrastructure-image.ts'
import { checkTurnRelay } from '../../optional/relay-check/check-turn-relay.ts'
import { assignTurnKey } from '../../optional/relay-check/turn-requests.ts'
import type { ViewRequestDrafts } from '../workspace/view-request-drafts.ts'
import type { LookupSelections, ViewsOperations } from './views-gateway.ts'

type ProjectOfViews = {
  readonly groupId: string
  readonly viewerId: string | undefined
  readonly drafts: ViewRequestDrafts
  readonly saveView: (view: ViewDefinition, revision: number) => Promise<ViewsRecord>
  readonly deleteView: (viewId: string, revision: number) => Promise<ViewsRecord>
  readonly revision: () => number
}

/** What a project's views can do by now: they are saved, but nothing reads live resources yet. */
export function infrastructureViewsGateway(project: ProjectOfViews): ViewsOperations {
  const { groupId, drafts, saveView, deleteView, revision } = project
  return {
    generationDrafts: drafts,
    lookupSelections: lookupSelectionsOf(project),
    onSave: (view, madeAt) => saveView(view, madeAt),
    onDelete: (viewId, madeAt) => deleteView(viewId, madeAt),
    onRead: async () => {
      throw new Error('Live surface readings are not available in this workspace yet.')
    },
    onAction: async () => {
      throw new Error('Live surface actions are not available in this workspace yet.')
    },
    onCatalog: async () => ({ revision: revision(), nodes: [] }),
    async onDownload(request, signal) {
      const host = getHost()
      if (!host) return downloadInfrastructureImage(groupId, request, backendUrl('/'), signal)
      await host.downloadInfrastructureFile({ ...request, groupId }, { signal })
      return 'saved'
    },
    onTurnAssign: (key, secret, signal) => assignTurnKey(backendUrl('/'), groupId, key, secret, signal),
    onTurnCheck: (key, signal, onProgress) => checkTurnRelay(backendUrl('/'), groupId, key, signal, onProgress),
  }
}

function lookupSelectionsOf({ groupId, viewerId }: ProjectOfViews): LookupSelections {
  const keyOf = (view: ViewDefinition) => imageSelectionKey(view, groupId, viewerId)
  return {
    read(view) {
      const key = keyOf(view)
      return key === undefined ? undefined : CloudflareImageId.safeParse(getRemembered(key)).data
    },
    write(view, value) {
      const key = keyOf(view)
      if (key === undefined || (value !== undefined && !CloudflareImageId.safeParse(value).success)) return
      remember(key, value ?? '')
      flushDrafts()
    },
  }
}

/** Where the image that a view has found is remembered. Other lookups aren't. */
function imageSelectionKey({ sources, formSource }: ViewDefinition, groupId: string, viewerId: string | undefined) {
  const source = sources.find(({ id }) => id === formSource?.sourceId)
  if (viewerId === undefined || source?.capability?.id !== IMAGE_LOOKUP) return undefined
  return ['infrastructure-image', 'v1', viewerId, groupId, source.nodeId, source.capability.version].join(':')
}
