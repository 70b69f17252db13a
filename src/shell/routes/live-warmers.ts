import { askRecords } from '#modules/ask/records.ts'
import { backgroundMessageRecords } from '#modules/background-message/records.ts'
import { capabilityRecords } from '#modules/capability/records.ts'
import { cardRecords } from '#modules/card/records.ts'
import { changeRecords } from '#modules/change/records.ts'
import { channelRecords } from '#modules/channel/records.ts'
import { fileRecords } from '#modules/file/records.ts'
import { healthRecords } from '#modules/health/records.ts'
import { memberRecords } from '#modules/member/records.ts'
import { messageRecords } from '#modules/message/records.ts'
import { projectRecords } from '#modules/project/records.ts'
import { serverRecords } from '#modules/server/records.ts'
import { threadRecords } from '#modules/thread/records.ts'
import { triggerRecords } from '#modules/trigger/records.ts'
import { currentProfileId, serverPlaceId } from '#src/backend/backend.ts'
import { serverRelations } from '#src/places/directory/use-server-view.ts'
import type { RecordsCache } from '#src/records/records-cache.ts'
import { ProjectWorkspace } from './late-screens.ts'
import type { Warmers } from './router-warmers.ts'
import { warmViews } from './warm-once.ts'

/** Read the very views of the screens: each input counts as another view. */
export function liveWarmers(records: RecordsCache): Warmers {
  const warmOnce = warmViews()
  const all = async (...reads: readonly Promise<unknown>[]) => {
    await Promise.all(reads)
  }

  const channelList = (serverId: string) =>
    records.recordsOf(channelRecords).views.list({ serverId, includeArchived: true })
  const projectList = () => records.recordsOf(projectRecords).views.list({})

  const channels = (sid: string) => warmOnce(`channels:${sid}`, channelList(sid))
  const projects = () => warmOnce('projects:list', projectList())
  const cards = (projectId: string) =>
    warmOnce(`cards:${projectId}`, records.recordsOf(cardRecords).views.list({ projectId }))
  const threads = (projectId: string) =>
    warmOnce(`project-threads:${projectId}`, records.recordsOf(threadRecords).views.list({ projectId }))
  const changes = (placeId: string) =>
    warmOnce(`changes:${placeId}`, records.recordsOf(changeRecords).views.listForPlace({ placeId }))
  const conversation = (placeId: string) => [
    warmOnce(`messages:${placeId}`, records.recordsOf(messageRecords).views.list({ placeId, limit: 50 })),
    warmOnce(`pins:${placeId}`, records.recordsOf(channelRecords).views.pins({ placeId })),
  ]

  const warmProject = (placeId: string) => {
    const asks = records.recordsOf(askRecords).views
    return all(
      ProjectWorkspace.preload(),
      warmOnce(`project-files:${placeId}`, records.recordsOf(fileRecords).views.list({ placeId })),
      warmOnce(`project-asks-open:${placeId}`, asks.listForPlace({ placeId })),
      warmOnce(`project-asks-closed:${placeId}`, asks.listForPlace({ placeId, closed: true })),
      warmOnce(
        `project-messages:${placeId}`,
        records.recordsOf(backgroundMessageRecords).views.listForPlace({ placeId }),
      ),
      warmOnce(`project-firings:${placeId}`, records.recordsOf(triggerRecords).views.listFirings({ placeId })),
      cards(placeId),
      threads(placeId),
    )
  }

  /** Projects that are worked on, among the server's channels. */
  function activeProjectIds(sid: string): readonly string[] {
    const listed = channelList(sid).getSnapshot().data?.items ?? []
    const open = new Set(listed.flatMap(({ id, kind, archived }) => (kind === 'text' && !archived ? [id] : [])))
    return (projectList().getSnapshot().data ?? []).flatMap(({ id, state }) =>
      state === 'active' && open.has(id) ? [id] : [],
    )
  }

  return {
    async warmServer(sid) {
      if (!isServer(sid)) return
      const me = currentProfileId()
      const placeId = serverPlaceId(sid)
      const rights = { scopeId: placeId, object: placeId, relations: [...serverRelations] }
      await all(
        warmOnce(`server:${sid}`, records.recordsOf(serverRecords).views.get({ id: sid })),
        channels(sid),
        warmOnce(`members:${sid}`, records.recordsOf(memberRecords).views.list({ serverId: sid, limit: 100 })),
        projects(),
        ...(me
          ? [
              warmOnce(
                `caps:${sid}:${me}`,
                records.recordsOf(capabilityRecords).views.checkMany({ ...rights, actorId: me }),
              ),
            ]
          : []),
      )
    },
    async warmChannel(sid, cid) {
      if (!isServer(sid) || !cid) return
      const known = projectList().getSnapshot().data ?? []
      if (known.some(({ id }) => id === cid)) return warmProject(cid)
      const listThreads = records.recordsOf(channelRecords).views.listThreads
      await all(
        ...conversation(`channel:${cid}`),
        warmOnce(`threads:${sid}:${cid}`, listThreads({ serverId: sid, parentId: cid, includeArchived: true })),
      )
    },
    async warmDm(dmId) {
      if (dmId) await all(...conversation(`dm:${dmId}`))
    },
    async warmCards(sid) {
      if (!isServer(sid)) return
      await all(channels(sid), projects())
      await all(...activeProjectIds(sid).flatMap(id => [cards(id), threads(id)]))
    },
    async warmChanges(sid) {
      if (!isServer(sid)) return
      await all(channels(sid), projects(), changes(serverPlaceId(sid)))
      await all(...activeProjectIds(sid).map(changes))
    },
    async warmHealth(sid) {
      if (!isServer(sid)) return
      const placeId = serverPlaceId(sid)
      const { listPulses, listIncidents } = records.recordsOf(healthRecords).views
      await all(
        warmOnce(`health-pulses:${placeId}`, listPulses({ placeId, limit: 24 })),
        warmOnce(`health-incidents:${placeId}`, listIncidents({ placeId, limit: 50 })),
      )
    },
  }
}

const isServer = (sid: string) => sid !== '' && sid !== 'dms'
