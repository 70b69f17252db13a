import { type ReactNode, useMemo } from 'react'
import { useRouter } from '@tanstack/react-router'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { serverRecords } from '#modules/server/records.ts'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import { customEmojiContext } from '#src/conversation/emoji/custom-emoji-context.ts'
import { SavedRequestContext } from '#src/conversation/message-row/row-contexts.ts'
import { BotSilenceContext, NoBotsContext } from '#src/conversation/text/bot-silence-context.ts'
import { ReferenceContext } from '#src/conversation/text/reference-context.ts'
import { ServerPageContext } from '#src/conversation/text/server-page-context.ts'
import { useSteady } from '#src/lib/use-steady.ts'
import { openSettings } from '#src/navigation/settings-location.ts'
import { MembersContext } from '#src/people/looks/member-look.ts'
import { useProjectsCards } from '#src/places/projects/use-projects-views.ts'
import { toServerEmoji } from '#src/places/directory/server-emoji.ts'
import { lastPlaceRoute } from '../place/last-places.ts'
import { referenceSource } from '../switcher/reference-source.ts'
import { refusedBots } from './chat-only.ts'
import { useWorkspace, type WorkspaceState } from './workspace-state.ts'

/** Tells the screens of a place who and what is around it. */
export function ScreenContexts({ children }: { readonly children: ReactNode }) {
  const workspace = useWorkspace()
  return workspace ? <Around workspace={workspace}>{children}</Around> : children
}

function Around({ workspace, children }: { readonly workspace: WorkspaceState; readonly children: ReactNode }) {
  const { me, server, people, admin, startInvite, setDialog } = workspace
  const { onServerPage } = useSteady({
    onServerPage(page: string) {
      if (!server) return void defaultToaster.error('Open a server first.')
      if (page === 'invite') return startInvite()
      if (page === 'members') return openSettings('server-people')
      if (page === 'bots') return openSettings('server-bots')
      if (page !== 'server-settings') return undefined
      if (admin) return openSettings('server')
      defaultToaster.error("Only the server's owner and admins can open its settings.")
    },
  })
  const savedRequests = useMemo(
    () => ({
      me: me.id,
      open: (dmId: string, name: string, at: number) => setDialog({ kind: 'savedSetup', dmId, name, at }),
    }),
    [me.id, setDialog],
  )
  return (
    <MembersContext value={people}>
      <ServerPageContext value={onServerPage}>
        <SavedRequestContext value={savedRequests}>
          <customEmojiContext.Provider value={useServerEmoji(server?._id)}>
            <BotSilenceContext value={refusedBots(workspace.server, 'can_ask_bots')}>
              <NoBotsContext value={refusedBots(workspace.server, 'can_create_bots')}>
                <ReferenceContext value={useReferences(workspace)}>{children}</ReferenceContext>
              </NoBotsContext>
            </BotSilenceContext>
          </customEmojiContext.Provider>
        </SavedRequestContext>
      </ServerPageContext>
    </MembersContext>
  )
}

function useServerEmoji(serverId: string | undefined) {
  const { data } = useNativeView(serverRecords, 'listEmoji', serverId ? { id: serverId } : undefined)
  return useMemo(() => data?.map(toServerEmoji) ?? NONE, [data])
}

function useReferences({ server, room }: WorkspaceState) {
  const router = useRouter()
  const channels = server?.channels
  const projectIds = useMemo(
    () => channels?.flatMap(({ _id, bot_project, bot_archived }) => (bot_project && !bot_archived ? [_id] : [])) ?? [],
    [channels],
  )
  const cards = useProjectsCards(projectIds).all
  const bots = room?.botIdentities ?? NONE
  return useMemo(() => {
    if (!server) return {}
    const onOpenChannel = (serverId: string, id: string) => void router.navigate(lastPlaceRoute(serverId, id))
    return referenceSource({ server, cards, bots, onOpenChannel })
  }, [server, cards, bots, router])
}

const NONE: readonly never[] = []
