import { askRecords } from '#modules/ask/records.ts'
import { backgroundMessageRecords } from '#modules/background-message/records.ts'
import { capabilityRecords } from '#modules/capability/records.ts'
import { ownerRelations } from '#modules/capability/relations.ts'
import { cardRecords } from '#modules/card/records.ts'
import { changeRecords } from '#modules/change/records.ts'
import { channelRecords } from '#modules/channel/records.ts'
import type { ChatPlaceId } from '#modules/fields.ts'
import { fileRecords } from '#modules/file/records.ts'
import { healthRecords } from '#modules/health/records.ts'
import { memberRecords } from '#modules/member/records.ts'
import { messageRecords } from '#modules/message/records.ts'
import { projectRecords } from '#modules/project/records.ts'
import { serverRecords } from '#modules/server/records.ts'
import { threadRecords } from '#modules/thread/records.ts'
import { triggerRecords } from '#modules/trigger/records.ts'
import { currentProfileId, serverPlaceId } from '#src/backend/backend.ts'
import type { RecordsCache } from '#src/records/records-cache.ts'
import { ProjectWorkspace } from './late-screens.ts'
import type { Warmers } from './router-warmers.ts'
import { warmOnce, type WarmMemory } from './warm-once.ts'

const channelList = (records: RecordsCache, serverId: string) =>
  records.recordsOf(channelRecords).views.list({ serverId, includeArchived: true })
const projectList = (records: RecordsCache) => records.recordsOf(projectRecords).views.list({})

/** The projects that are worked on, among the server's channels. */
export function activeProjectIds(records: RecordsCache, serverId: string): readonly string[] {
  const listed = channelList(records, serverId).getSnapshot().data?.items ?? []
  const open = new Set(listed.flatMap(({ id, kind, archived }) => (kind === 'text' && !archived ? [id] : [])))
  return (projectList(records).getSnapshot().data ?? []).flatMap(({ id, state }) =>
    state === 'active' && open.has(id) ? [id] : [],
  )
}

/** Read the very views of the screens: each input counts as another view. */
export function liveWarmers(records: RecordsCache): Warmers {
  const memory: WarmMemory = new Map()
  const warm = (key: string, view: Parameters<typeof warmOnce>[2]) => warmOnce(memory, key, view)
  const all = async (...reads: readonly Promise<unknown>[]) => {
    await Promise.all(reads)
  }

  const channels = (sid: string) => warm(`channels:${sid}`, channelList(records, sid))
  const projects = () => warm('projects:list', projectList(records))
  const cards = (projectId: string) =>
    warm(`cards:${projectId}`, records.recordsOf(cardRecords).views.list({ projectId }))
  const threads = (projectId: string) =>
    warm(`project-threads:${projectId}`, records.recordsOf(threadRecords).views.list({ projectId }))
  const changes = (placeId: string) =>
    warm(`changes:${placeId}`, records.recordsOf(changeRecords).views.listForPlace({ placeId }))
  const conversation = (placeId: ChatPlaceId) => [
    warm(`messages:${placeId}`, records.recordsOf(messageRecords).views.list({ placeId, limit: 50 })),
    warm(`pins:${placeId}`, records.recordsOf(channelRecords).views.pins({ placeId })),
  ]

  const warmProject = (placeId: string) => {
    const asks = records.recordsOf(askRecords).views
    return all(
      ProjectWorkspace.preload(),
      warm(`project-files:${placeId}`, records.recordsOf(fileRecords).views.list({ placeId })),
      warm(`project-asks-open:${placeId}`, asks.listForPlace({ placeId })),
      warm(`project-asks-closed:${placeId}`, asks.listForPlace({ placeId, closed: true })),
      warm(`project-messages:${placeId}`, records.recordsOf(backgroundMessageRecords).views.listForPlace({ placeId })),
      warm(`project-firings:${placeId}`, records.recordsOf(triggerRecords).views.listFirings({ placeId })),
      cards(placeId),
      threads(placeId),
    )
  }

  return {
    async warmServer(sid) {
      if (!isServer(sid)) return
      const me = currentProfileId()
      const placeId = serverPlaceId(sid)
      const rights = { scopeId: placeId, object: placeId, relations: [...ownerRelations] }
      await all(
        warm(`server:${sid}`, records.recordsOf(serverRecords).views.get({ id: sid })),
        channels(sid),
        warm(`members:${sid}`, records.recordsOf(memberRecords).views.list({ serverId: sid, limit: 100 })),
        projects(),
        ...(me
          ? [
              warm(
                `caps:${sid}:${me}`,
                records.recordsOf(capabilityRecords).views.checkMany({ ...rights, actorId: me }),
              ),
            ]
          : []),
      )
    },
    async warmChannel(sid, cid) {
      if (!isServer(sid) || !cid) return
      const known = projectList(records).getSnapshot().data ?? []
      if (known.some(({ id }) => id === cid)) return warmProject(cid)
      const listThreads = records.recordsOf(channelRecords).views.listThreads
      await all(
        ...conversation(`channel:${cid}`),
        warm(`threads:${sid}:${cid}`, listThreads({ serverId: sid, parentId: cid, includeArchived: true })),
      )
    },
    async warmDm(dmId) {
      if (dmId) await all(...conversation(`dm:${dmId}`))
    },
    async warmCards(sid) {
      if (!isServer(sid)) return
      await all(channels(sid), projects())
      await all(...activeProjectIds(records, sid).flatMap(id => [cards(id), threads(id)]))
    },
    async warmChanges(sid) {
      if (!isServer(sid)) return
      await all(channels(sid), projects(), changes(serverPlaceId(sid)))
      await all(...activeProjectIds(records, sid).map(changes))
    },
    async warmHealth(sid) {
      if (!isServer(sid)) return
      const placeId = serverPlaceId(sid)
      const { listPulses, listIncidents } = records.recordsOf(healthRecords).views
      await all(
        warm(`health-pulses:${placeId}`, listPulses({ placeId, limit: 24 })),
        warm(`health-incidents:${placeId}`, listIncidents({ placeId, limit: 50 })),
      )
    },
  }
}

const isServer = (sid: string) => sid !== '' && sid !== 'dms'
