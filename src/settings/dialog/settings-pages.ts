import type { IconName } from '#design/icons/icon.tsx'

/** One page of the settings, as the navigation and the search know it. */
export type SettingsPageEntry = {
  readonly id: string
  readonly label: string
  readonly icon: IconName
  /** The heading it stands under. */
  readonly group?: string
  /** The group is one thing, such as a server, whose pages fold under its name. */
  readonly owned?: boolean
  readonly wide?: boolean
  readonly fullWidth?: boolean
  /** Other words that find it. */
  readonly keywords?: string
}

/** The person's own pages. */
export const userSettingsPages = (desktop: boolean): readonly SettingsPageEntry[] => [
  { id: 'profile', label: 'Profile', icon: 'person', group: 'You', keywords: 'account' },
  { id: 'notifications', label: 'Notifications', icon: 'bell', group: 'You' },
  { id: 'voice', label: 'Voice and video', icon: 'microphone', group: 'You', keywords: 'audio call mic' },
  { id: 'shortcuts', label: 'Shortcuts', icon: 'keyboard', group: 'You', keywords: 'keybinds hotkeys' },
  { id: 'appearance', label: 'Appearance', icon: 'palette', group: 'You' },
  ...(desktop ? ([{ id: 'desktop', label: 'Desktop app', icon: 'monitor', group: 'You' }] as const) : []),
  {
    id: 'plan',
    label: 'Plan & usage',
    icon: 'gauge',
    group: 'You',
    keywords: 'plan and usage billing upgrade allowance credits',
  },
  { id: 'bots', label: 'Your bots', icon: 'bot', group: 'Bots' },
  { id: 'models', label: 'Models', icon: 'model', group: 'Bots', wide: true },
]

/** What the person may do on the server that is open. */
export type ServerSettingsRights = {
  readonly admin: boolean
  readonly auditLog: boolean
  readonly roles: boolean
  readonly timeout: boolean
  readonly business: boolean
}

const WALLET_WORDS =
  'wallet server credits balance add buy move limit billing money seats budget project budgets use by member next bill what came in'

export function serverSettingsPages(name: string, rights: ServerSettingsRights): readonly SettingsPageEntry[] {
  const { admin, auditLog, roles, timeout, business } = rights
  const pages: readonly (Omit<SettingsPageEntry, 'group' | 'owned'> & { readonly shown?: boolean })[] = [
    { id: 'server', label: 'Overview', icon: 'settings', shown: admin },
    { id: 'server-people', label: 'People', icon: 'members' },
    { id: 'server-roles', label: 'Roles and permissions', icon: 'key', shown: roles },
    { id: 'server-bots', label: 'Bots here', icon: 'bot' },
    { id: 'server-archived', label: 'Archived projects', icon: 'archive' },
    { id: 'server-wallet', label: business ? 'Billing' : 'Credits', icon: 'wallet', keywords: WALLET_WORDS },
    { id: 'server-emoji', label: 'Emoji', icon: 'emoji', keywords: 'custom emoji upload add', shown: admin },
    { id: 'server-connections', label: 'Connections', icon: 'link', shown: admin },
    { id: 'server-reports', label: 'Reports', icon: 'flag', shown: timeout },
    { id: 'server-audit', label: 'Audit log', icon: 'log', shown: auditLog },
  ]
  return pages.flatMap(({ shown = true, ...page }) => (shown ? { ...page, group: name, owned: true } : []))
}

/** The page to show. Who may not change the server lands on its people. */
export function activeSettingsPage(pages: readonly SettingsPageEntry[], asked: string): string {
  const isListed = (id: string) => pages.some(page => page.id === id)
  if (isListed(asked)) return asked
  return asked === 'server' && isListed('server-people') ? 'server-people' : 'profile'
}

export type SettingsPageGroup = {
  readonly name?: string
  readonly owned: boolean
  readonly pages: readonly SettingsPageEntry[]
}

/** In the order in which they first appear. A server may be called like one of the person's own groups. */
export const settingsPageGroups = (pages: readonly SettingsPageEntry[]): readonly SettingsPageGroup[] =>
  Array.from(Map.groupBy(pages, ({ group, owned = false }) => JSON.stringify([owned, group])).values(), grouped => ({
    name: grouped[0]?.group,
    owned: grouped[0]?.owned ?? false,
    pages: grouped,
  }))
