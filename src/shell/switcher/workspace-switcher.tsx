import { use } from 'react'
import { useRouter } from '@tanstack/react-router'
import { accountRecords } from '#modules/account/records.ts'
import type { Account } from '#modules/account/data.ts'
import { toastFailure, useIsOperator } from '#src/backend/backend.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { BotSetupContext } from '#src/channels/room/bot-setup-context.ts'
import { useSteady } from '#src/lib/use-steady.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { followingState } from '#src/agent/following/follow-stores.ts'
import { followMenuItems } from '../follow/follow-menu-items.ts'
import { followTargets } from '../follow/follow-targets.ts'
import { lastPlaceRoute } from '../place/last-places.ts'
import { useWorkspace, type WorkspaceState } from '../workspace/workspace-state.ts'
import { paletteActions } from './palette-actions.ts'
import { type PlaceTarget, QuickSwitcher } from './quick-switcher.tsx'

type WorkspaceSwitcherProps = { readonly onClose: () => void }

/** The quick switcher of the open workspace. */
export function WorkspaceSwitcher({ onClose }: WorkspaceSwitcherProps) {
  const workspace = useWorkspace()
  return workspace && <Switcher workspace={workspace} onClose={onClose} />
}

function Switcher({ workspace, onClose }: WorkspaceSwitcherProps & { readonly workspace: WorkspaceState }) {
  const { me, server, servers, dms = NONE, cid, unreadChannels, unreadRooms, voice, startDm } = workspace
  const router = useRouter()
  const { commands } = useRecords(accountRecords)
  const openBotSetup = use(BotSetupContext)
  const ways = useSteady({
    async onGo(target: PlaceTarget) {
      if (target.kind === 'person') return startDm(target.id)
      if (target.kind === 'channel' && target.channel.type === 'voice') {
        const { _id: channelId, name: channelName, server_id: serverId, server_name: serverName } = target.channel
        void voice.join({ serverId, serverName, channelId, channelName })
        if (serverId !== server?._id) await router.navigate(lastPlaceRoute(serverId))
        return
      }
      voice.stopWatching()
      await router.navigate(routeTo(target))
    },
    onPreload: (target: PlaceTarget) => void router.preloadRoute(routeTo(target)),
  })
  const actions = paletteActions({
    ...workspace,
    isOperator: useIsOperator(),
    onStatus: (status: Account['status']) =>
      void toastFailure(
        settleCommand(commands.setProfile({ id: me.id, status }, { direct: true })),
        "Couldn't change your status.",
      ),
    openSetup: id => void toastFailure(Promise.resolve(openBotSetup(id)), "Couldn't open bot setup."),
    onOpenOps: () => void router.navigate({ to: '/ops' }),
    onFindServers: () => void router.navigate({ to: '/servers' }),
    followItems: followMenuItems(followingState.get(), followTargets(workspace)),
  })
  return (
    <QuickSwitcher
      servers={servers}
      dms={dms}
      unread={{ channels: unreadChannels, rooms: unreadRooms }}
      here={cid}
      actions={actions}
      onGo={target => void ways.onGo(target)}
      onPreload={ways.onPreload}
      onClose={onClose}
    />
  )
}

const routeTo = (target: PlaceTarget) => {
  if (target.kind === 'channel') return lastPlaceRoute(target.channel.server_id, target.channel._id)
  if (target.kind === 'server') return lastPlaceRoute(target.id)
  return { to: '/channels/dms/$dmId', params: { dmId: target.id } } as const
}

const NONE: readonly never[] = []
