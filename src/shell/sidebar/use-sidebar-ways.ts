import { useCallback } from 'react'
import { useRouter } from '@tanstack/react-router'
import { channelRecords } from '#modules/channel/records.ts'
import { toastFailure } from '#src/backend/backend.ts'
import { arriveAt } from '#src/host/arrival.ts'
import { isServerPage } from '#src/navigation/place-ref.ts'
import { moveInOrder } from '#src/places/directory/move-in-order.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { lastPlaceRoute } from '../place/last-places.ts'
import { useSteady } from '#src/lib/use-steady.ts'
import { waitHere } from '#src/lib/wait-here.ts'
import type { WorkspaceState } from '../workspace/workspace-state.ts'

export type SidebarWays = ReturnType<typeof useSidebarWays>

/** The ways between places, and what is likely next is fetched by. */
export function useSidebarWays(workspace: WorkspaceState) {
  const { server, voice, guest, can, manageChannels, startProject, setDialog } = workspace
  const router = useRouter()
  const { move } = useRecords(channelRecords).commands
  const findChannel = (id: string) => server?.channels.find(({ _id }) => _id === id)

  const ways = useSteady({
    onServer(serverId: string) {
      voice.stopWatching()
      void router.navigate(lastPlaceRoute(serverId))
    },
    onPreloadServer: (serverId: string) => void router.preloadRoute(lastPlaceRoute(serverId)),
    onDm(dmId: string) {
      voice.stopWatching()
      void router.navigate({ to: '/channels/dms/$dmId', params: { dmId } })
      arriveAt(`dm:${dmId}`)
    },
    onPreloadDm: (dmId: string) => void router.preloadRoute({ to: '/channels/dms/$dmId', params: { dmId } }),
    async onChannel(id: string) {
      if (!server) return
      voice.stopWatching()
      const channel = findChannel(id)
      if (channel?.type !== 'voice') {
        void router.navigate(lastPlaceRoute(server._id, id))
        if (channel?.type === 'text') arriveAt(id) // also where it is open already
        return
      }
      const isThere = voice.connected && voice.target?.channelId === id
      const target = { serverId: server._id, serverName: server.name, channelId: id, channelName: channel.name }
      if (isThere) return voice.openCall()
      const { answer: isJoined, isHere } = await waitHere(voice.join(target))
      if (isJoined && isHere) voice.openCall()
    },
    /** Of any server. */
    onOpenChannel(serverId: string, channelId: string) {
      voice.stopWatching()
      void router.navigate(lastPlaceRoute(serverId, channelId))
    },
    onPreloadChannel(id: string) {
      if (!server || (!isServerPage(id) && findChannel(id)?.type === 'voice')) return
      void router.preloadRoute(lastPlaceRoute(server._id, id))
    },
    /** Answers whether the channels stand in this order now. */
    async onReorder(ids: readonly string[]): Promise<boolean> {
      if (!server) return false
      const moved = toastFailure(moveInOrder(move, server._id, ids).then(() => true))
      return (await moved) ?? false
    },
    onCreateProject: () => startProject(),
    onCreateChannel: (type: 'text' | 'voice') => setDialog({ kind: 'createChannel', type }),
    onCreateServer: () => setDialog({ kind: 'addServer', tab: 'create' }),
  })

  const { onReorder, onCreateProject, onCreateChannel, ...others } = ways
  return {
    ...others,
    ...(manageChannels && { onReorder, onCreateChannel }),
    ...((can('can_create_projects') || guest) && { onCreateProject }),
    /** An address that can be opened elsewhere, too. */
    hrefOf: useCallback(
      (serverId: string, place?: string) => router.buildLocation(lastPlaceRoute(serverId, place)).publicHref,
      [router],
    ),
    hrefOfDm: (dmId: string) => router.buildLocation({ to: '/channels/dms/$dmId', params: { dmId } }).publicHref,
  }
}
