import { useCallback, useMemo, useState } from 'react'
import { useRouter } from '@tanstack/react-router'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { directChatRecords } from '#modules/direct-chat/records.ts'
import { toastFailure, useMediaQuery } from '#src/backend/backend.ts'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { useChatOutbox } from '#src/channels/send-queue/use-chat-outbox.ts'
import type { BotSetup, ContinueSource, DialogRequest } from '#src/navigation/dialog-request.ts'
import type { ChatNativePerson } from '#src/people/looks/chat-person.ts'
import { openBotChat } from '#src/places/directory/bot-chats.ts'
import type { ServerRelation } from '#src/places/directory/use-server-view.ts'
import { useNotifyPrefs } from '#src/places/unread/use-notify-prefs.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { continueSource } from '../place-menus/continue-source.ts'
import type { PlaceState } from '../place/place-state.ts'
import type { RunJoin } from '../signing-in/use-join-blockers.tsx'
import { useQuickSwitcherToggle } from '../switcher/use-quick-switcher-toggle.ts'
import { refusedBots } from './chat-only.ts'
import { mayModerate } from './moderation.ts'
import { COMPACT } from './panel-widths.ts'
import { saveEdit } from './save-edit.ts'
import { useFollowWays } from '../follow/use-follow-ways.ts'
import { useAudience } from './use-audience.ts'
import { useBlocks } from './use-blocks.ts'
import { useCallPlace } from './use-call-place.ts'
import { useFirstServer } from './use-first-server.ts'
import { useMessageWays } from './use-message-ways.ts'
import { useOpenRoom } from './use-open-room.ts'
import { useOpenThread } from './use-open-thread.ts'
import { useSame } from './use-same.ts'
import { useSearch } from './use-search.ts'
import { useSteady } from '#src/lib/use-steady.ts'
import { arriveAt } from '#src/host/arrival.ts'
import { waitHere } from '#src/lib/wait-here.ts'
import { useWelcomeSteps } from './welcome-steps.ts'
import { useWindowCall } from './window-call.tsx'
import { isUnderCall, type OpenComputer, type WorkspaceState } from './workspace-state.ts'

export type KnownPlace = PlaceState & Pick<WorkspaceState, 'me' | 'servers'>

/** All that the workspace's screens share, apart from what the frame around them adds. */
export function useWorkspaceState(place: KnownPlace, runJoin: RunJoin): Omit<WorkspaceState, 'slots'> {
  const { sid, cid, me, server, dm, dms, channel, ownBots } = place
  const router = useRouter()
  const { client } = useModulesConnection()
  const voice = useWindowCall()
  const pendingSends = useChatOutbox()
  const { room, setRoomNews } = useOpenRoom(place)
  const [dialog, setDialog] = useState<DialogRequest | null>(null)
  const [switching, setSwitching] = useQuickSwitcherToggle()
  const [wantsBeside, setChatBeside] = useState(false)
  const [computer, setComputer] = useState<OpenComputer | null>(null)
  const [pinsFor, setPinsFor] = useState<string | null>(null)
  const [threadsFor, setThreadsFor] = useState<string | null>(null)

  const callChat = voice.target?.dm ? voice.target.channelId : undefined
  const beside = wantsBeside && callChat !== undefined && callChat === dm?.id
  useCallPlace(place, voice, wantsBeside)
  const isCovered = isUnderCall({ voice, beside })
  const thread = useOpenThread(channel?.bot_project ? undefined : channel?._id) // projects show theirs themselves
  const { search, setSearch, setSearchPaging, followSearch } = useSearch(`${sid}/${cid}`, isCovered, thread.threadOpen)
  const leave = () => {
    voice.stopWatching()
    setSearch(null)
  }
  const { jump, ...messageWays } = useMessageWays(place, thread, leave)

  const { isBlocked, toggleBlock } = useBlocks()
  const { firstServer, startFirstServer, joinFirstServer } = useFirstServer(me, runJoin)
  const welcomeSteps = useWelcomeSteps(server?._id)

  const guest = me.isGuest === true
  const can = useCallback((right: ServerRelation) => server?.can?.includes(right) ?? false, [server])
  const mine = server?.members.find(({ id }) => id === me.id)
  const moderate = useCallback(
    (memberId: string) =>
      can('can_manage_messages') &&
      mayModerate(
        mine,
        server?.members.find(({ id }) => id === memberId),
      ),
    [can, mine, server],
  )

  const chats = useRecords(directChatRecords).commands
  /** What a guest can do only with an account: it goes on once they have one. */
  const withAccount = (reason: string, then: () => void) =>
    // oxlint-disable-next-line unicorn/no-thenable -- nobody awaits a dialog
    guest ? setDialog({ kind: 'claim', reason, then }) : then()

  const actions = useSteady({
    ...messageWays,
    setThreadOpen: thread.setThreadOpen,
    setSearch,
    setSearchPaging,
    followSearch,
    toggleBlock: (id: string, name: string) => void toggleBlock(id, name),
    startFirstServer: () => void startFirstServer(),
    joinFirstServer: (code: string) => void joinFirstServer(code),
    openCallChat() {
      setChatBeside(true)
      if (callChat) void router.navigate({ to: '/channels/dms/$dmId', params: { dmId: callChat } })
    },
    async startDm(personId: string) {
      const members = [{ id: personId, kind: 'person' as const }]
      const opening = toastFailure(settleCommand(chats.open({ members }, { direct: true })), "Couldn't open the chat.")
      arriveAt(opening.then(chat => chat && `dm:${chat.id}`))
      const { answer: chat, isHere } = await waitHere(opening)
      if (!chat || !isHere) return
      leave()
      await router.navigate({ to: '/channels/dms/$dmId', params: { dmId: chat.id } })
    },
    startInvite() {
      const own = place.servers.find(({ owner_id }) => owner_id === me.id) ?? place.servers[0]
      const to = server ?? own
      if (!to) return
      const servers = place.servers.map(({ _id, name }) => ({ id: _id, name }))
      const fromDms = !server && { fromDms: true, servers }
      withAccount('To invite people', () =>
        setDialog({ kind: 'invite', to: { id: to._id, name: to.name }, ...fromDms }),
      )
    },
    openSetup(from: string, bot?: BotSetup['bot']) {
      const refusal = bot ? undefined : refusedBots(server, 'can_create_bots')
      if (refusal) return void defaultToaster(refusal)
      withAccount('To make a bot', () => setDialog({ kind: 'setupBot', from, ...(bot && { bot }) }))
    },
    async openComputer(id: string) {
      setComputer({ id })
      const dmId = (await toastFailure(openBotChat(client, id))) ?? null
      // Another one may be open by now, or none.
      setComputer(open => (open?.id === id ? { id, dmId } : open))
    },
    closeComputer: () => setComputer(null),
    startProject: (from?: ContinueSource) =>
      withAccount('To start a project', () => setDialog({ kind: 'createProject', ...(from && { from }) })),
    askToDeleteProject: (serverId: string, channelId: string, name: string) =>
      setDialog({ kind: 'deleteChannel', serverId, channelId, name, project: true }),
  })

  const { members } = server ?? {}
  const people = useMemo((): readonly ChatNativePerson[] => {
    if (!dm) return members ?? []
    if (dm.group) return dm.group.members
    return dm.bot ? [me] : [me, dm.user]
  }, [dm, members, me])
  const viewers = useAudience(server, channel)
  const sourcePlaceName = useCallback(
    (placeId: string) => {
      const id = placeId.slice(placeId.indexOf(':') + 1)
      return server?.channels.find(({ _id }) => _id === id)?.name ?? dms?.find(chat => chat.id === id)?.user.name
    },
    [server, dms],
  )

  const continueFrom = useMemo(() => {
    if (guest || !channel || channel.bot_project || channel.type !== 'text') return undefined
    const { _id: channelId, name, private: isPrivate } = channel
    if (dm) return continueSource({ channelId, name, dm: dm.group ? 'group' : 'person' })
    return server && continueSource({ serverId: server._id, serverName: server.name, channelId, name, isPrivate })
  }, [guest, channel, dm, server])

  return useSame({
    ...place,
    ...actions,
    room,
    setRoomNews,
    pendingSends,
    people,
    audience: dm ? people : viewers,
    reachableBots: sid === 'dms' ? ownBots : NONE,
    continueFrom,
    notify: useNotifyPrefs(),
    voice,
    beside,
    setChatBeside,
    can,
    admin: can('can_manage_server'),
    manageChannels: can('can_manage_channels'),
    guest,
    moderate,
    myTimeout: mine?.timeout,
    welcomeSteps,
    firstServer,
    saveEdit,
    isBlocked,
    follow: useFollowWays(),
    sourcePlaceName,
    jump: jump?.channelId === cid ? jump : null,
    pinsFor,
    setPinsFor,
    threadsFor,
    setThreadsFor,
    threadOpen: thread.threadOpen,
    search,
    covers: useMediaQuery(COMPACT),
    computer,
    dialog,
    setDialog,
    switching,
    setSwitching,
  })
}

const NONE: readonly never[] = []
