import { type ReactNode, useMemo, useState } from 'react'
import { LoadFailed } from '#design/states/load-failed.tsx'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { healthRecords } from '#modules/health/records.ts'
import { serverPlaceId } from '#src/backend/backend.ts'
import { useIsTimedOut } from '#src/conversation/composer/timeout.ts'
import { useNavigateTo } from '#src/navigation/navigation.ts'
import { stringifySearch } from '#src/navigation/route-search.ts'
import { directRequest } from '#src/records/commands/direct-request.ts'
import { useRecords, useRecordsView } from '#src/records/records-binding.tsx'
import { actorsOf, useActorNames } from '../record/use-actor-names.ts'
import { useServerTrunk } from '../record/use-server-trunk.ts'
import { LoadingRows, PaneState } from '../trail/pane-state.tsx'
import { refusalText } from '../trail/refusal-text.ts'
import { useWatchBot } from '../watch-bots/use-watch-bot.ts'
import { MOST_INCIDENTS, openIncidents, toHealthEntry, toPulseRow } from './main-health.ts'
import { MainHealthView } from './main-health-view.tsx'

type ServerHealthProps = {
  readonly serverId: string
  readonly canAddBots?: boolean
  /** Who manages the server says what is over. */
  readonly canManage?: boolean
  readonly leading?: ReactNode
  readonly trailing?: ReactNode
  /** Called before the screen leads somewhere else. */
  readonly onBeforeNavigate: () => void
}

/** How a server's main branch is doing. */
export function ServerHealth(props: ServerHealthProps) {
  const { serverId, canAddBots = true, canManage = true, leading, trailing, onBeforeNavigate } = props
  const isMuted = useIsTimedOut()
  const trunk = useServerTrunk(serverId)
  const health = useHealth(serverId)
  const sre = useWatchBot('sre', serverId, trunk.projectIds)
  const resolve = useResolve(serverId)
  const { refreshing, refresh } = useRefresh([trunk.refetchProjects, health.refresh])
  const navigateTo = useNavigateTo()

  const { changes } = trunk
  const claimers = health.incidents.flatMap(({ claimedBy }) => claimedBy ?? [])
  const nameOf = useActorNames([...actorsOf(changes), ...claimers], sre.nameOf)
  const entries = useMemo(
    () => changes.map(change => toHealthEntry(change, serverId, nameOf)),
    [changes, serverId, nameOf],
  )
  const retry = () => {
    trunk.retry()
    health.retry()
  }
  const hasFailed = trunk.failed || health.failed
  const isLoading = trunk.loading || health.loading
  if (entries.length + health.pulses.length + health.incidents.length === 0 && (hasFailed || isLoading)) {
    return (
      <PaneState leading={leading} title="Main health" trailing={trailing}>
        {hasFailed ? <LoadFailed what="main health" onRetry={retry} /> : <LoadingRows label="Loading main health" />}
      </PaneState>
    )
  }

  const leaveFor = (path: string) => {
    onBeforeNavigate()
    navigateTo(path)
  }
  const bot = sre.botFor()
  const chat = async () => {
    const chatId = bot && (await sre.openChat(bot))
    if (chatId) leaveFor(`/channels/dms/${chatId}`)
  }
  return (
    <MainHealthView
      entries={entries}
      pulses={health.pulses}
      incidents={health.incidents.map(one => ({ ...one, claimedBy: one.claimedBy && nameOf(one.claimedBy) }))}
      projectCount={trunk.projectIds.length}
      missing={hasFailed ? 'failed' : isLoading ? 'loading' : undefined}
      onRetry={retry}
      leading={leading}
      trailing={trailing}
      busy={refreshing}
      watchBotName={bot?.name}
      onOpenSidechat={bot && (() => void chat())}
      onAddWatchBot={canAddBots && sre.canAdd ? () => void sre.add() : undefined}
      addingWatchBot={sre.adding}
      onResolveIncident={canManage && !isMuted ? id => void resolve(id) : undefined}
      onRefresh={() => void refresh()}
      onOpenChange={change => leaveFor(`/channels/${serverId}/changes${stringifySearch({ change, fromHealth: true })}`)}
    />
  )
}

function useHealth(serverId: string) {
  const placeId = serverPlaceId(serverId)
  const { views } = useRecords(healthRecords)
  const pulses = useRecordsView(healthRecords, 'listPulses', { placeId, limit: 24 })
  const incidents = useRecordsView(healthRecords, 'listIncidents', { placeId, limit: MOST_INCIDENTS })
  const reads = [pulses, incidents]
  const failed = reads.some(({ status, data }) => status === 'error' && !data)

  const refresh = async () => {
    const read = [views.listPulses({ placeId, limit: 24 }), views.listIncidents({ placeId, limit: MOST_INCIDENTS })]
    await Promise.all(read.map(view => view.refresh()))
    const error = read.map(view => view.getSnapshot()).find(({ status }) => status === 'error')?.error
    if (error) throw error
  }
  const retry = () => void refresh().catch(() => {}) // the state tells
  return {
    pulses: useMemo(() => (pulses.data?.items ?? []).map(toPulseRow), [pulses.data]),
    incidents: useMemo(() => openIncidents(incidents.data?.items ?? []), [incidents.data]),
    loading: reads.some(({ status, data }) => status === 'loading' && !data),
    failed,
    refresh,
    retry,
  }
}

function useRefresh(reads: readonly (() => Promise<void>)[]) {
  const [refreshing, setRefreshing] = useState(false)
  const refresh = async () => {
    if (refreshing) return
    setRefreshing(true)
    try {
      await Promise.all(reads.map(read => read()))
      defaultToaster.success('Main health refreshed.')
    } catch {
      defaultToaster.error('Couldn’t refresh main health. Try again.')
    }
    setRefreshing(false)
  }
  return { refreshing, refresh }
}

function useResolve(serverId: string) {
  const { commands } = useRecords(healthRecords)
  return async (id: string) => {
    const input = { placeId: serverPlaceId(serverId), id, status: 'resolved' } as const
    const settled = await commands.updateIncident(input, directRequest('health.resolve', id)).result
    if (settled.ok) defaultToaster.success('Incident marked resolved.')
    else defaultToaster.error(refusalText(settled.error, 'Couldn’t resolve incident.'))
  }
}
