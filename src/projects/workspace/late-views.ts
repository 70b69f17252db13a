import type { ComponentType, ReactNode } from 'react'
import { lateScreen } from '#design/states/late-screen.tsx'
import type { ProjectModels } from '#src/models/settings/project-model-settings.tsx'
import type { EnvironmentSetting } from '../data/environment-setting.ts'
import type { ProjectUsageSummary } from '../data/project-usage.ts'

// What the workspace shows in its views and dialogs, with what it hands them. Their code comes when they first show.
// A view that stands takes the place of its line, with `lateScreen` of #design/states/late-screen.tsx:
// export const BoardPane = lateScreen(async () => (await import('../board/board-pane.tsx')).BoardPane)

/** A view that isn't there yet. */
function emptyView<Props extends object>() {
  const Empty: ComponentType<Props> = () => null
  return Object.assign(Empty, { preload: async () => {} })
}

type Named = { readonly id: string; readonly name: string }

// Threads

export const ThreadsList = lateScreen(async () => (await import('../threads/threads-list.tsx')).ThreadsList)

/** The whole pane of an opened thread: its session, its records, its actions. */
export const OpenedThread = lateScreen(async () => (await import('../thread-pane/opened-thread.tsx')).OpenedThread)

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

/** The dialog. It is made anew for each section that it opens on. */
export const ProjectSettingsSections = emptyView<{
  readonly open: boolean
  readonly onOpenChange: (open: boolean) => void
  readonly tab?: SettingsTab
  /** Told of each change of the section. */
  readonly onTab?: (tab: SettingsTab) => void
  readonly canEdit: boolean
  readonly name: string
  readonly onSaveName?: (name: string) => Promise<void>
  readonly icon?: ReactNode
  readonly goal?: string
  readonly onSaveGoal?: (goal: string) => Promise<void>
  readonly instructions: string
  /** `at` is in epoch milliseconds. */
  readonly instructionsBy?: { readonly name: string; readonly at: number }
  readonly onSaveInstructions: (text: string) => Promise<void>
  readonly memory: ReactNode
  readonly repositories: ReactNode
  readonly environment?: EnvironmentSetting
  readonly computer?: ReactNode
  readonly models?: ProjectModels
  /** Shows `ProjectUsage` once the usage is read. */
  readonly usage?: ReactNode
  readonly wallet?: ReactNode
  readonly advanced?: AdvancedSettings
}>()
export type SettingsTab = 'general' | 'memory' | 'environment' | 'usage' | 'advanced'

export type AdvancedSettings = {
  readonly projectName?: string
  readonly paused: boolean
  readonly onPause: (pause: boolean) => Promise<void>
  readonly onRestart: () => Promise<void>
  readonly onSaveTemplate?: (template: { readonly name: string; readonly description: string }) => Promise<void>
  readonly onClone?: (name: string) => Promise<void>
  readonly onExport?: () => Promise<void>
  readonly archive?: { readonly archived: boolean; readonly onArchive: (archive: boolean) => Promise<void> }
  readonly onDelete?: () => void
}

/** The usage section's body; nothing to show while it is read. */
export const ProjectUsage = emptyView<{ readonly usage?: ProjectUsageSummary; readonly models?: ProjectModels }>()

export const ProjectMemoryPane = lateScreen(
  async () => (await import('../memory/project-memory-pane.tsx')).ProjectMemoryPane,
)

export const IssueSyncSettings = lateScreen(
  async () => (await import('../issue-sync/issue-sync-settings.tsx')).IssueSyncSettings,
)

export const LocalComputersPane = emptyView<{ readonly projectId: string; readonly canEdit: boolean }>()
