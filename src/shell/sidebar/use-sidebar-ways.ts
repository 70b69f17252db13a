import { useRouter } from '@tanstack/react-router'
import { lastPlaceRoute } from '../place/last-places.ts'
import { usePlaceWays } from '../workspace/use-place-ways.ts'
import type { WorkspaceState } from '../workspace/workspace-state.ts'

export type SidebarWays = ReturnType<typeof useSidebarWays>

/** The ways between places, also to the channels of other servers. */
export function useSidebarWays(workspace: WorkspaceState) {
  const router = useRouter()
  return {
    ...usePlaceWays(workspace),
    onOpenChannel: (serverId: string, channelId: string) => {
      workspace.voice.stopWatching()
      void router.navigate(lastPlaceRoute(serverId, channelId))
    },
    hrefOfDm: (dmId: string) => router.buildLocation({ to: '/channels/dms/$dmId', params: { dmId } }).publicHref,
  }
}
