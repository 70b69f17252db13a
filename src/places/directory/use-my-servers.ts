import type { Server } from '#modules/server/data.ts'
import { serverRecords } from '#modules/server/records.ts'
import { currentProfileId } from '#src/backend/backend.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { type Pages, usePages } from './follow-views.ts'
import { useTopicNews } from './use-topic-news.ts'

const MINE = { limit: 100 }

/** The servers that the signed-in person is in, as they are now. */
export function useMyServers(enabled = true): Pages<Server> {
  const { views } = useRecords(serverRecords)
  const servers = usePages(views.mine, enabled ? MINE : undefined)
  const me = currentProfileId()
  // Who joins or leaves, and a server that gets another name, aren't news of the list itself.
  const topics =
    enabled && me ? [`members:${me}:servers`, ...(servers.items ?? []).map(({ id }) => `servers:${id}`)] : []
  useTopicNews(topics, ['joined', 'left', 'removed', 'changed'], () => void servers.refresh())
  return servers
}
