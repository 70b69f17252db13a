import { useMemo } from 'react'
import { message } from '#modules/message/contract.ts'
import { infrastructure } from '#modules/infrastructure/contract.ts'
import { callContract } from '#frontend/live/contract-call.ts'
import { createModulesClient } from '#src/backend/modules/modules-post.ts'
import { getDraft, setDraft } from '#src/host/drafts/drafts.ts'
import { toPlaceId } from '#src/places/directory/place-id.ts'
import type { ResourceRuntime } from '../design/design-graph.ts'
import { normalizeViewsRecord } from '../views/format/views-record.ts'
import { requestResourceDashboard } from '../views/resource-state/request-resource-dashboard.ts'
import { appendToChatDraft } from './chat-draft.ts'
import { connectInfrastructureDesigner } from './connect-infrastructure-designer.ts'
import { InfrastructureDesigner } from './infrastructure-designer.tsx'
import { readDesign, syncDesignDraft } from './share-design-draft.ts'
import { InfrastructureWorkspace } from './use-infrastructure-workspace.ts'

type ProjectInfrastructurePaneProps = {
  readonly groupId: string
  readonly viewerId?: string
  readonly name: string
  /** It shows, and its project is known. */
  readonly active: boolean
  /** The project has the whole width. */
  readonly focused: boolean
  /** The person may have the project's bot work. */
  readonly canRunWork: boolean
  readonly paused: boolean
  /** Goes on in the project's chat. */
  readonly onDiscuss: (text: string) => void
}

/** A project's infrastructure, for the person who looks at it. */
export function ProjectInfrastructurePane(props: ProjectInfrastructurePaneProps) {
  const { groupId, viewerId, name, active, focused, canRunWork, paused } = props
  const client = useMemo(() => createModulesClient(), [])

  async function onGenerateView(nodeId: string, _name: string, requestId: string, expectedBinding: ResourceRuntime) {
    const request = { groupId, channelId: groupId, nodeId, requestId, expectedBinding, canRun: canRunWork, paused }
    const sent = await requestResourceDashboard(request, {
      sync: () => syncDesignDraft(client, groupId, viewerId),
      read: () => readDesign(client, groupId),
      views: async () =>
        normalizeViewsRecord(await callContract(client, infrastructure, 'views', { placeId: groupId })).views,
      // Nothing reads live resources yet.
      catalog: async () => ({ revision: 0, nodes: [] }),
      async send({ channelId, text, key }) {
        const placeId = toPlaceId(channelId)
        return (await callContract(client, message, 'send', { placeId, text, clientKey: key })).id
      },
    })
    return sent === undefined ? 'existing' : 'requested'
  }
  function onDiscuss(text: string) {
    setDraft(groupId, appendToChatDraft(getDraft(groupId), text))
    props.onDiscuss(text)
  }
  const workspace = InfrastructureWorkspace({ groupId, viewerId, name, active, focused, onGenerateView, onDiscuss })
  // Another person or project starts afresh.
  return <InfrastructureDesigner key={`${viewerId} ${groupId}`} {...connectInfrastructureDesigner(workspace)} />
}
