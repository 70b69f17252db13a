import { lateScreen } from '#design/states/late-screen.tsx'

// The workspace's code comes beside the first script, while the session is restored.

export const WorkspaceLayout = lateScreen(
  async () => (await import('../workspace/workspace-layout.tsx')).WorkspaceLayout,
)
export const WindowCall = lateScreen(async () => (await import('../workspace/window-call.tsx')).WindowCall)
export const ChannelScreen = lateScreen(async () => (await import('../workspace/channel-screen.tsx')).ChannelScreen)
export const ServerHome = lateScreen(async () => (await import('../workspace/server-home.tsx')).ServerHome)
export const DmHome = lateScreen(async () => (await import('../workspace/dm-home.tsx')).DmHome)
export const ServerCardsScreen = lateScreen(
  async () => (await import('../workspace/server-pages.tsx')).ServerCardsScreen,
)
export const ServerChangesScreen = lateScreen(
  async () => (await import('../workspace/server-pages.tsx')).ServerChangesScreen,
)
export const ServerHealthScreen = lateScreen(
  async () => (await import('../workspace/server-pages.tsx')).ServerHealthScreen,
)

// Nearly every start leads to a channel.
for (const screen of [WindowCall, WorkspaceLayout, ServerHome, ChannelScreen]) void screen.preload()
