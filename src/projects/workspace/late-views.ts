import { lateScreen } from '#design/states/late-screen.tsx'

// What the workspace shows in its views and dialogs. Their code comes when they first show.

// Threads

export const ThreadsList = lateScreen(async () => (await import('../threads/threads-list.tsx')).ThreadsList)

/** The whole pane of an opened thread: its session, its records, its actions. */
export const OpenedThreadPane = lateScreen(
  async () => (await import('../thread-pane/opened-thread-pane.tsx')).OpenedThreadPane,
)

export const SetAsideDialog = lateScreen(async () => (await import('../set-aside/set-aside-dialog.tsx')).SetAsideDialog)

// Work of the project

export const PullRequestsList = lateScreen(
  async () => (await import('../pull-requests/pull-requests-list.tsx')).PullRequestsList,
)

export const ScheduledTasksList = lateScreen(
  async () => (await import('../scheduled-tasks/scheduled-tasks-list.tsx')).ScheduledTasksList,
)

export const ProjectBoardPane = lateScreen(
  async () => (await import('../board/project-board-pane.tsx')).ProjectBoardPane,
)
/** Each new `n` opens the card again. */
export type OpenCardRequest = { readonly id: string; readonly n: number }

export const ProjectOutputsPane = lateScreen(
  async () => (await import('../library/project-outputs-pane.tsx')).ProjectOutputsPane,
)

// Settings of the project

/** The dialog with everything in it. */
export const ProjectSettings = lateScreen(
  async () => (await import('../workspace-actions/project-settings.tsx')).ProjectSettings,
)

export const RepositoryLinking = lateScreen(
  async () => (await import('../workspace-actions/repository-linking.tsx')).RepositoryLinking,
)

/** The dialog. It is made anew for each section that it opens on. */
export const ProjectSettingsSections = lateScreen(
  async () => (await import('../settings/project-settings-sections.tsx')).ProjectSettingsSections,
)

/** The usage section's body; nothing to show while it is read. */
export const ProjectUsage = lateScreen(async () => (await import('../settings/project-usage-view.tsx')).ProjectUsage)

export const ProjectMemoryPane = lateScreen(
  async () => (await import('../memory/project-memory-pane.tsx')).ProjectMemoryPane,
)

export const IssueSyncSettings = lateScreen(
  async () => (await import('../issue-sync/issue-sync-settings.tsx')).IssueSyncSettings,
)

export const LocalComputersPane = lateScreen(
  async () => (await import('../computers/local-computers-pane.tsx')).LocalComputersPane,
)
