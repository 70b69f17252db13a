import { lateScreen } from '#design/states/late-screen.tsx'

// Every screen whose code comes late, with what the shell hands it. docs/screens.md tells how to put one in.

// In the workspace

export const ScreenContexts = lateScreen(async () => (await import('../workspace/screen-contexts.tsx')).ScreenContexts)
export const ConversationScreen = lateScreen(
  async () => (await import('../workspace/conversation-screen.tsx')).ConversationScreen,
)
export const FriendsPane = lateScreen(async () => (await import('../home/friends-home.tsx')).FriendsHome)
export const FirstRunWelcome = lateScreen(async () => (await import('../home/first-run-welcome.tsx')).FirstRunWelcome)
export const ServerCards = lateScreen(
  async () => (await import('#src/projects/server-board/server-cards.tsx')).ServerCards,
)
export const ServerChanges = lateScreen(
  async () => (await import('#src/changes/screen/server-changes.tsx')).ServerChanges,
)
export const ServerHealth = lateScreen(async () => (await import('#src/changes/health/server-health.tsx')).ServerHealth)

export const ProjectWorkspace = lateScreen(
  async () => (await import('#src/projects/workspace/project-workspace.tsx')).ProjectWorkspace,
)
export const ProjectInfrastructure = lateScreen(
  async () => (await import('#src/infrastructure/designer/project-infrastructure-pane.tsx')).ProjectInfrastructurePane,
)

// Over the workspace. They read the rest from `useWorkspace()`.

export const AppDialogs = lateScreen(async () => (await import('../dialogs/app-dialogs.tsx')).AppDialogs)
export const AppSettingsDialog = lateScreen(
  async () => (await import('../settings/app-settings-dialog.tsx')).AppSettingsDialog,
)
export const LostDraft = lateScreen(async () => (await import('../dialogs/lost-draft.tsx')).LostDraft)
export const DevToolsDialog = lateScreen(
  async () => (await import('../developer/workspace-dev-tools.tsx')).WorkspaceDevTools,
)
export const CallAnswering = lateScreen(async () => (await import('../workspace/call-answering.tsx')).CallAnswering)
export const VoiceDock = lateScreen(async () => (await import('#src/voice/screens/dock/voice-dock.tsx')).VoiceDock)
export const CallCover = lateScreen(async () => (await import('../workspace/call-cover.tsx')).CallCover)
export const CallStageSwitch = lateScreen(
  async () => (await import('#src/voice/screens/live/stage-switches.tsx')).CallStageSwitch,
)
export const CallRowSwitch = lateScreen(
  async () => (await import('#src/voice/screens/live/stage-switches.tsx')).CallRowSwitch,
)
export const VoiceSettings = lateScreen(
  async () => (await import('#src/voice/settings/voice-settings.tsx')).VoiceSettings,
)

// Beside the conversation

export const ThreadScreen = lateScreen(async () => (await import('../workspace/thread-screen.tsx')).ThreadScreen)

// In a project's settings

export const WalletPanel = lateScreen(async () => (await import('#src/settings/wallet/wallet-panel.tsx')).WalletPanel)

// By themselves. Those without properties read their address.

export const ProjectBoard = lateScreen(
  async () => (await import('#src/projects/board/project-board-pane.tsx')).ProjectBoardPane,
)
export const JoinInvite = lateScreen(async () => (await import('../joining/join-invite.tsx')).JoinInvite)
export const JoinPublic = lateScreen(async () => (await import('../joining/join-public.tsx')).JoinPublic)
export const FindServers = lateScreen(async () => (await import('../joining/find-servers.tsx')).FindServers)
export const AddBot = lateScreen(async () => (await import('../joining/add-bot.tsx')).AddBot)
export const ModuleThread = lateScreen(async () => (await import('./module-links.tsx')).ModuleThread)
export const ModuleBoard = lateScreen(async () => (await import('./module-links.tsx')).ModuleBoard)
export const DirectProject = lateScreen(async () => (await import('./module-links.tsx')).DirectProject)
export const DevWindow = lateScreen(async () => (await import('../developer/dev-window.tsx')).DevWindow)
export const OpsConsole = lateScreen(async () => (await import('#src/ops/console/ops-console.tsx')).OpsConsole)
