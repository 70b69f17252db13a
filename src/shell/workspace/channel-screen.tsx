import { Suspense, useMemo } from 'react'
import { MwPanelHeaderTitle } from '#design/frame/panel-header.tsx'
import { MessageSkeleton } from '#src/conversation/message-row/message-skeleton.tsx'
import type { OpenChannel } from '../place/place-state.ts'
import {
  CallRowSwitch,
  CallStageSwitch,
  ConversationScreen,
  ProjectWorkspace,
  ScreenContexts,
} from '../routes/late-screens.ts'
import { CallAsideLayout } from './call-aside-layout.tsx'
import { PaneHeader } from './pane.tsx'
import { useProjectScreen } from './project-screen.ts'
import { ServerHome } from './server-home.tsx'
import { useWorkspace, type WorkspaceState } from './workspace-state.ts'

// Nearly every start ends in a conversation.
void ConversationScreen.preload()
void ScreenContexts.preload()

/** The open channel: a project's workspace, or the conversation of any other channel and of a direct chat. */
export function ChannelScreen() {
  const workspace = useWorkspace()
  if (!workspace) return null
  return <OpenPlace workspace={workspace} />
}

function OpenPlace({ workspace }: { readonly workspace: WorkspaceState }) {
  const { channel, voice, beside, slots, setChatBeside } = workspace
  const isWithCall = beside && voice.callOpen
  const hasCall = isWithCall || (voice.connected && !voice.callOpen && voice.watching === null)
  // The sidebar's button stands at the top, where the call is then.
  const below = useMemo(
    () => (hasCall ? { ...workspace, slots: { trailing: workspace.slots.trailing } } : workspace),
    [hasCall, workspace],
  )
  if (!channel) return <ServerHome />
  const Screen = channel.bot_project ? ProjectScreen : ConversationScreen
  const { leading } = slots
  return (
    <CallAsideLayout
      call={
        isWithCall && (
          <Suspense>
            <CallStageSwitch voice={voice} leading={leading} chatOpen onChat={() => setChatBeside(false)} />
          </Suspense>
        )
      }
      row={
        hasCall && (
          <Suspense>
            <CallRowSwitch voice={voice} leading={leading} onOpen={isWithCall ? undefined : voice.openCall} />
          </Suspense>
        )
      }
    >
      <Suspense fallback={<ScreenOnItsWay name={channel.name} />}>
        <ScreenContexts>
          <Screen channel={channel} workspace={below} />
        </ScreenContexts>
      </Suspense>
    </CallAsideLayout>
  )
}

type ProjectScreenProps = { readonly channel: OpenChannel; readonly workspace: WorkspaceState }
const ProjectScreen = ({ channel, workspace }: ProjectScreenProps) => (
  <ProjectWorkspace key={channel._id} {...workspace.slots} {...useProjectScreen(channel, workspace)} />
)

const ScreenOnItsWay = ({ name }: { readonly name: string }) => (
  <>
    <PaneHeader>
      <MwPanelHeaderTitle>{name}</MwPanelHeaderTitle>
    </PaneHeader>
    <MessageSkeleton />
  </>
)
