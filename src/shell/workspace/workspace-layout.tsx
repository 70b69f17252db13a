import * as stylex from '@stylexjs/stylex'
import { Suspense, useEffect, useMemo } from 'react'
import { Outlet } from '@tanstack/react-router'
import { useShortcut } from '#kit/core/react/use-shortcut.ts'
import { BotSetupContext } from '#src/channels/room/bot-setup-context.ts'
import { TimeoutContext } from '#src/conversation/composer/timeout.ts'
import { DialogRequestContext } from '#src/navigation/dialog-request.ts'
import { useMountEffect } from '#src/lib/use-effects.ts'
import { openSettings, useSettingsLocation } from '#src/navigation/settings-location.ts'
import { WorkspacePanesContext } from '#src/navigation/workspace-panes.ts'
import { ActivityReporter } from '#src/host/activity-reporter.tsx'
import { getHost } from '#src/host/host.ts'
import { isLost } from '#src/host/drafts/lost-drafts.ts'
import { useTexts } from '#src/host/drafts/use-text.ts'
import { useVoiceSettingsOpen } from '#src/host/voice-settings.ts'
import { UnsentDocuments } from '#src/projects/documents/unsent-documents.tsx'
import { AppLoadingScreen } from '../frame/app-loading-screen.tsx'
import { FollowSync } from '../follow/follow-sync.tsx'
import { NewProjectDialog } from '../dialogs/late-parts.ts'
import { MembersList } from '../people/late-people.ts'
import { usePlace } from '../place/use-place.ts'
import { windowTitle } from '../place/window-title.ts'
import {
  AppDialogs,
  AppSettingsDialog,
  CallAnswering,
  CallCover,
  DevToolsDialog,
  FriendsPane,
  LostDraft,
  ProjectWorkspace,
  ScreenContexts,
  ServerCards,
  ThreadScreen,
  VoiceSettings,
} from '../routes/late-screens.ts'
import { activityPlaceOf } from '../place-menus/activity-place.ts'
import { useJoinBlockers } from '../signing-in/use-join-blockers.tsx'
import { WorkspaceBanners } from './workspace-banners.tsx'
import { InboxButton, SearchScreen } from './late-parts.ts'
import { useProjectPanes } from './panes.ts'
import { useSame } from './use-same.ts'
import { type KnownPlace, useWorkspaceState } from './use-workspace-state.ts'
import { WorkspaceSwitcher } from '../switcher/workspace-switcher.tsx'
import { VoicePanel } from '../sidebar/voice-panel.tsx'
import { WorkspaceFrame } from '../sidebar/workspace-frame.tsx'
import { type HeaderSlots, isUnderCall, WorkspaceContext, type WorkspaceState } from './workspace-state.ts'

/** Everything around the screens of whoever is signed in. */
export function WorkspaceLayout() {
  const place = usePlace()
  const { me, servers } = place
  return me && servers ? <Workspace place={{ ...place, me, servers }} /> : <AppLoadingScreen />
}

function Workspace({ place }: { readonly place: KnownPlace }) {
  const gate = useJoinBlockers(place.server?.name)
  const state = useWorkspaceState(place, gate.run)
  const { me, sid, cid, server, channel, dm, dialog, switching, setDialog, openSetup, computer, flags, voice } = state
  const { pinsFor, setPinsFor, threadsFor, setThreadsFor } = state
  const settings = useSettingsLocation()
  // The application menu has these keys, too. By the time that it has asked for them, the next ones are in a message.
  useShortcut('mod+,', () => openSettings())
  useShortcut('mod+shift+, mod+shift+<', () => openSettings('server'))
  const isVoiceSettingsOpen = useVoiceSettingsOpen()
  const title = windowTitle({
    sid,
    cid,
    serverName: server?.name,
    channelName: dm ? undefined : channel?.name,
    project: channel?.bot_project,
    dmName: dm && (dm.group ? dm.user.name : `@${dm.user.name}`),
  })
  useEffect(() => {
    document.title = title
    return () => void (document.title = windowTitle({}))
  }, [title])

  useEffect(
    () => getHost()?.onCommand(({ type }) => type === 'guest-sign-out' && setDialog({ kind: 'guestSignIn' })),
    [setDialog],
  )
  useMountEffect(() => {
    const idle = requestIdleCallback(() => ANYWHERE.forEach(part => void part.preload()))
    return () => cancelIdleCallback(idle)
  })

  const workspace = useMemo(() => ({ ...state, slots: {} }), [state])
  return (
    <WorkspaceContext value={workspace}>
      <DialogRequestContext value={setDialog}>
        <BotSetupContext value={openSetup}>
          <TimeoutContext value={state.myTimeout ?? undefined}>
            <WorkspacePanesContext value={useProjectPanes()}>
              <ActivityReporter
                place={activityPlaceOf({
                  server,
                  channel,
                  dm: dm !== undefined,
                  call: voice.connected && voice.target ? voice.target : undefined,
                })}
              />
              <UnsentDocuments />
              <FollowSync meId={me.id} {...{ pinsFor, setPinsFor, threadsFor, setThreadsFor, dialog, setDialog }} />
              <WorkspaceFrame
                banner={<WorkspaceBanners />}
                voicePanel={<VoicePanel voice={voice} />}
                aside={asideOf(workspace)}
                inbox={close => (
                  <Suspense>
                    <InboxButton key={`${me.id} ${sid}/${cid}`} workspace={workspace} onLeave={close} />
                  </Suspense>
                )}
              >
                {slots => <Screen state={state} slots={slots} />}
              </WorkspaceFrame>
              <Suspense>
                <CallAnswering voice={voice} me={me} dms={state.dms} />
              </Suspense>
              {/* It takes the very next key. */}
              {switching && <WorkspaceSwitcher onClose={() => state.setSwitching(false)} />}
              {/* Each by itself: while one's code comes, the others stay. */}
              <Suspense>{isVoiceSettingsOpen && <VoiceSettings voice={voice} />}</Suspense>
              <Suspense>
                {(dialog || computer || gate.element) && <AppDialogs dialog={dialog} gate={gate.element} />}
              </Suspense>
              <Suspense>{useTexts(isLost).length > 0 && <LostDraft />}</Suspense>
              <Suspense>{settings && <AppSettingsDialog {...settings} />}</Suspense>
              <Suspense>
                {flags.devToolsOpen && <DevToolsDialog onClose={() => flags.setDevToolsOpen(false)} />}
              </Suspense>
            </WorkspacePanesContext>
          </TimeoutContext>
        </BotSetupContext>
      </DialogRequestContext>
    </WorkspaceContext>
  )
}

/** What one step leads to from every place, also when the connection is gone by then. */
const ANYWHERE = [
  ProjectWorkspace,
  FriendsPane,
  ServerCards,
  NewProjectDialog,
  VoiceSettings,
  LostDraft,
  MembersList,
  InboxButton,
  AppDialogs,
  AppSettingsDialog,
  SearchScreen,
  ThreadScreen,
]

/** What stands beside the screen. */
function asideOf(state: WorkspaceState) {
  const { threadOpen, search, voice, beside } = state
  const isCovered = voice.callOpen && !beside
  const isSearching = search !== null && !search.shut
  if (isCovered || (!threadOpen && !isSearching)) return undefined
  return (
    <Suspense>
      <ScreenContexts>
        {isSearching ? (
          <SearchScreen workspace={state} />
        ) : (
          threadOpen && <ThreadScreen thread={threadOpen} workspace={state} />
        )}
      </ScreenContexts>
    </Suspense>
  )
}

type ScreenProps = { readonly state: Omit<WorkspaceState, 'slots'>; readonly slots: HeaderSlots }

/** The route's screen, with the sidebar's parts for its header. */
function Screen({ state, slots }: ScreenProps) {
  const given = useSame(slots)
  const workspace = useMemo(() => ({ ...state, slots: given }), [state, given])
  const isCovered = isUnderCall(state)
  return (
    <WorkspaceContext value={workspace}>
      <Suspense>{isCovered && <CallCover workspace={workspace} />}</Suspense>
      {/* It stays as it was below a call. */}
      <div {...stylex.props(isCovered ? styles.covered : styles.open)}>
        <Suspense fallback={null}>
          <Outlet />
        </Suspense>
      </div>
    </WorkspaceContext>
  )
}

const styles = stylex.create({
  // While the call's code comes, nothing stands before the conversation yet, and it stays to be seen.
  covered: { display: { default: 'none', ':first-child': 'contents' } },
  open: { display: 'contents' },
})
