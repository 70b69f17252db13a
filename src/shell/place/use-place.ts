import { useEffect, useMemo, useReducer, useRef } from 'react'
import { useRouter } from '@tanstack/react-router'
import { tell } from '#kit/collections/announcer.ts'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { botRecords } from '#modules/bot/records.ts'
import { currentProfileId } from '#src/backend/backend.ts'
import { useFeatureFlags } from '#src/backend/flags/feature-flags.ts'
import { isDeletedHere, showLostDrafts } from '#src/host/drafts/lost-drafts.ts'
import { useNavigateTo, usePathname, useRouteIds } from '#src/navigation/navigation.ts'
import { isServerPage, type ServerPage } from '#src/navigation/place-ref.ts'
import { keepSettings } from '#src/navigation/settings-location.ts'
import { toChatNativeBot } from '#src/places/directory/chat-bot.ts'
import { toChatNativeServer } from '#src/places/directory/chat-server.ts'
import { isChannelJustCreated, JUST_CREATED_MS } from '#src/places/directory/created-channels.ts'
import type { ChatNativeDm } from '#src/places/directory/direct-chat.ts'
import { MAX_DIRECT_CHATS, useDirectChats } from '#src/places/directory/use-direct-chats.ts'
import { useMe } from '#src/places/directory/use-me.ts'
import { useMyServers } from '#src/places/directory/use-my-servers.ts'
import { type ServerView, useServerView } from '#src/places/directory/use-server-view.ts'
import { useDmNotices } from '#src/places/unread/use-dm-notices.ts'
import { useRecordsView } from '#src/records/records-binding.tsx'
import { useGoneFrom } from '#src/lib/use-effects.ts'
import { useSteady } from '#src/lib/use-steady.ts'
import { isInWorkspace } from './is-in-workspace.ts'
import { forgetLastPlace, lastPlaceOf, lastPlaceRoute, rememberLastPlace } from './last-places.ts'
import type { OpenChannel, PlaceState } from './place-state.ts'
import { channelGone, type PlaceMemory, placeSteps } from './place-steps.ts'
import { useArrivals } from './use-arrivals.ts'
import { useOpenChat } from './use-open-chat.ts'

const NONE: readonly never[] = []

/** The place that the address names. Addresses that lead nowhere are put right. */
export function usePlace(): PlaceState {
  useArrivals()
  const { sid, cid } = useRouteIds()
  const isDms = sid === 'dms'
  const serverId = isDms ? undefined : sid
  const router = useRouter()
  const navigate = useNavigateTo()
  const me = useMe()

  const myServers = useMyServers().items
  const servers = useMemo(() => myServers?.map(toChatNativeServer), [myServers])
  const server = useServerView(serverId)

  const { data: dms } = useDirectChats()
  const dm = useOpenChat(isDms ? cid : undefined, dms)
  const bots = useRecordsView(botRecords, 'list', { limit: 100 }).data?.items
  const ownBots = useMemo(() => bots?.map(bot => toChatNativeBot(bot, currentProfileId())) ?? NONE, [bots])
  const notices = useDmNotices().data

  const channel = useMemo(() => (dm ? chatAsChannel(dm) : findChannel(server.data, cid)), [dm, server.data, cid])
  const projectId = channel?.bot_project && channel._id
  const flags = useFeatureFlags({ serverId, ...(projectId && { projectId }) })
  const isPageOn = (page: ServerPage) => page === 'cards' || (flags.known ? flags.enabled[page] : undefined)
  usePlaceSteps({
    sid,
    cid,
    server: server.data,
    closed: server.closed,
    serverIds: servers?.map(({ _id }) => _id),
    isPageOn,
  })
  useGoneFrom('servers', servers, nameOf, (id, name) => showLostDrafts(`You're no longer in ${name}`, [id]))
  useGoneFrom(`channels:${sid}`, server.data?.channels, nameOf, (id, name) => showLostDrafts(channelGone(name), [id]))
  // One that a full list leaves out is still there.
  const allChats = dms && dms.length < MAX_DIRECT_CHATS ? dms : undefined
  useGoneFrom('chats', allChats, chatNameOf, (id, name) => showLostDrafts(`You're no longer in ${name}`, [`dm:${id}`]))

  const isChatGone = dm === null
  useEffect(() => {
    if (!isChatGone) return
    showLostDrafts("You're no longer in this chat", [`dm:${cid}`])
    void router.navigate({ to: '/channels/dms', search: keepSettings, replace: true })
  }, [isChatGone, cid, router])

  const retries = useSteady({ retryServer: () => void server.refetch() })

  return {
    sid,
    cid,
    navigate,
    me,
    servers,
    server: server.data ?? undefined,
    serverClosed: server.closed,
    serverError: server.error,
    serverRetrying: server.error !== undefined && server.fetching,
    ...retries,
    dms,
    ownBots,
    dm: dm ?? undefined,
    channel,
    openRoom: dm ? `dm:${dm.id}` : sid,
    unreadRooms: notices?.rooms ?? NONE,
    unreadChannels: notices?.channels ?? NONE,
    flags,
  }
}

const nameOf = ({ _id, name }: { readonly _id: string; readonly name: string }) => [_id, name] as const
const chatNameOf = ({ id, user }: ChatNativeDm) => [id, user.display || user.name] as const

const findChannel = (server: ServerView | null | undefined, cid: string | undefined): OpenChannel | undefined =>
  server?.channels.find(({ _id, type }) => _id === cid && type !== 'voice')

const chatAsChannel = ({ id, user, archived }: ChatNativeDm): OpenChannel => ({
  _id: id,
  server_id: '',
  name: user.display || user.name,
  type: 'text',
  ...(archived && { topic: 'Archived. Sending a message brings it back.' }),
})

type View = Omit<Parameters<typeof placeSteps>[1], 'isJustCreated' | 'lastPlaceOf'>

/** Does what the address calls for, whenever that changes. */
function usePlaceSteps(view: View): void {
  const router = useRouter()
  const memory = useRef<PlaceMemory>({ unavailable: new Set() })
  const [graceEnds, endGrace] = useReducer((count: number) => count + 1, 0)
  const { sid, cid, server, closed, serverIds } = view
  const isOn = isServerPage(cid) ? view.isPageOn(cid) : undefined
  const listed = serverIds?.join(' ')
  // Until the next screen is loaded, this one sees its address.
  const isLeft = !isInWorkspace(router, usePathname())

  useEffect(() => {
    if (isLeft) return
    const steps = placeSteps(memory.current, { ...view, isJustCreated: isChannelJustCreated, lastPlaceOf })
    memory.current = steps.memory
    if (steps.forget) forgetLastPlace(steps.forget)
    if (steps.remember) rememberLastPlace(...steps.remember)
    if (steps.notice && steps.lost && !isDeletedHere(steps.lost)) {
      // Why a server was closed stands on the screen already.
      const say = closed === undefined ? defaultToaster : tell
      if (!showLostDrafts(steps.notice, [steps.lost])) say(steps.notice)
    }
    const { redirect } = steps
    if (redirect === undefined) return
    const goal = typeof redirect === 'string' ? { to: redirect } : lastPlaceRoute(...redirect)
    void router.navigate({ ...goal, search: keepSettings, replace: true })
    // oxlint-disable-next-line react/exhaustive-deps -- the rest of the view is new each time
  }, [router, isLeft, sid, cid, server, closed, listed, isOn, graceEnds])

  useEffect(() => {
    if (!isChannelJustCreated(cid)) return undefined
    const timer = setTimeout(endGrace, JUST_CREATED_MS + 1)
    return () => clearTimeout(timer)
  }, [cid])
}
