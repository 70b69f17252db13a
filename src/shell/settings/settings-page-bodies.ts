import { lateScreen } from '#design/states/late-screen.tsx'

// Each page's body by the page's id; their code comes late.

export const userPageBodies = {
  profile: lateScreen(async () => (await import('./pages/profile-page.tsx')).ProfilePage),
  notifications: lateScreen(async () => (await import('./pages/notifications-page.tsx')).NotificationsPage),
  voice: lateScreen(async () => (await import('./pages/voice-page.tsx')).VoicePage),
  shortcuts: lateScreen(async () => (await import('#src/settings/desktop/shortcuts-page.tsx')).ShortcutsPage),
  appearance: lateScreen(async () => (await import('#src/settings/desktop/appearance-page.tsx')).AppearancePage),
  desktop: lateScreen(async () => (await import('#src/settings/desktop/desktop-page.tsx')).DesktopPage),
  plan: lateScreen(async () => (await import('./pages/plan-page.tsx')).PlanPage),
  bots: lateScreen(async () => (await import('./pages/own-bots-page.tsx')).OwnBotsPage),
  models: lateScreen(async () => (await import('#src/settings/models/models-page.tsx')).ModelsPage),
} as const

export const serverPageBodies = {
  server: lateScreen(async () => (await import('./pages/server-overview-page.tsx')).ServerOverviewPage),
  'server-people': lateScreen(async () => (await import('./pages/server-people-page.tsx')).ServerPeoplePage),
  'server-roles': lateScreen(async () => (await import('./pages/server-roles-page.tsx')).ServerRolesPage),
  'server-bots': lateScreen(async () => (await import('./pages/server-bots-page.tsx')).ServerBotsPage),
  'server-archived': lateScreen(async () => (await import('./pages/server-archived-page.tsx')).ServerArchivedPage),
  'server-wallet': lateScreen(async () => (await import('./pages/server-wallet-page.tsx')).ServerWalletPage),
  'server-emoji': lateScreen(async () => (await import('./pages/server-emoji-page.tsx')).ServerEmojiPage),
  'server-connections': lateScreen(
    async () => (await import('./pages/server-connections-page.tsx')).ServerConnectionsPage,
  ),
  'server-reports': lateScreen(async () => (await import('./pages/server-reports-page.tsx')).ServerReportsPage),
  'server-audit': lateScreen(async () => (await import('./pages/server-audit-page.tsx')).ServerAuditPage),
} as const

/** Later moves between pages then wait for no code. */
export const preloadSettingsPages = (): void => {
  for (const { preload } of [...Object.values(userPageBodies), ...Object.values(serverPageBodies)]) void preload()
}
