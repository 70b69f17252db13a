import { lateScreen } from '#design/states/late-screen.tsx'

// Dialogs of the screens.

export const NewForumPostDialog = lateScreen(
  async () => (await import('#src/channels/forum/new-forum-post-dialog.tsx')).NewForumPostDialog,
)
export const ForumTagsDialog = lateScreen(
  async () => (await import('#src/channels/forum/forum-tags-dialog.tsx')).ForumTagsDialog,
)
export const GitHubConnectionDialog = lateScreen(
  async () => (await import('#src/projects/repository-picker/github-connection-dialog.tsx')).ServerGitHubDialog,
)
export const NewProjectDialog = lateScreen(
  async () => (await import('#src/projects/new-project/new-project-dialog.tsx')).NewProjectDialog,
)

export const AppSetupDialog = lateScreen(
  async () => (await import('#src/bots/setup/app-setup-dialog.tsx')).AppSetupDialog,
)

export const SavedSetup = lateScreen(async () => (await import('./saved-setup.tsx')).SavedSetup)

export const BotComputer = lateScreen(async () => (await import('./bot-computer.tsx')).BotComputer)
