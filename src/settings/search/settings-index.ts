import { hasDiscord } from '../desktop/has-discord.ts'

/** A setting that search finds, and where it stands. */
export type SettingsSearchEntry = {
  readonly page: string
  /** The setting to land on. */
  readonly anchor?: string
  readonly label: string
  /** Other words for it. */
  readonly keywords?: string
}

type Row = readonly [anchor: string, label: string, keywords: string, only?: 'desktop']
type Index = Readonly<Record<string, readonly Row[]>>

const DISCORD: readonly Row[] = [
  ['discord-activity', "Show what you're doing on Discord", 'discord presence activity', 'desktop'],
  ['discord-invite', 'Let friends join on Discord', 'discord invite', 'desktop'],
]

const SERVER_SETTINGS: Index = {
  server: [
    ['server-name', 'Server name', 'rename'],
    ['Server icon', 'Server icon', 'image picture logo'],
    ['Banner', 'Banner', 'image picture'],
    ['server-visibility', 'Who can join', 'visibility public private make public make private invite'],
    ['server-kind', 'Server kind', 'business community server seats upgrade plan'],
    ['server-description', 'Public page', 'description page link directory'],
    ['server-listing', 'Ask to be listed', 'public listing directory find a server listed'],
    ['server-email-domains', 'Company email domains', 'business work email domain who can join company'],
    ['server-rules', 'Rules', 'public server accept rules'],
    ['server-transfer', 'Transfer ownership', 'ownership owner hand over give'],
    ['server-delete', 'Delete this server', 'delete remove'],
  ],
  'server-people': [
    ['server-invite', 'Invite people', 'link add members'],
    ['server-joins', 'Pause joins', 'joins raid lock stop new members'],
    ['server-invites', 'Invite links', 'revoke links codes'],
    ['server-seats', 'Seats', 'your seat ask for a seat give seat chat-only business'],
    [
      'server-members',
      'Members and roles',
      'members permissions admin moderator ban unban timeout remove kick reset code',
    ],
  ],
  'server-roles': [
    [
      'server-roles',
      'Roles and permissions',
      'owner moderator member admin permission switch who can manage channels emoji call summaries invite kick ban timeout schedule bot work start projects preview github environments secrets connectors',
    ],
  ],
  'server-bots': [['server-bots', 'Bots here', 'bots in this server make a bot']],
  'server-archived': [['server-archived', 'Archived projects', 'archived projects unarchive restore bring back']],
  'server-wallet': [
    [
      'wallet',
      'Server credits',
      'wallet balance add buy move limit billing money seats budget project budgets use by member next bill what came in',
    ],
    ['wallet-auto-top-up', 'Auto top-up', 'billing card automatic credits reload'],
    ['model-key', 'Your own model key', 'api key anthropic byok bring your own claude server'],
  ],
  'server-emoji': [['server-emoji', 'Custom emoji', 'upload add']],
  'server-reports': [['server-reports', 'Reports', 'flag reported messages people moderation']],
  'server-audit': [
    ['server-audit', 'Audit log', 'history moderation who changed roles permissions publish'],
    ['server-audit-export', 'Export the audit log', 'download csv spreadsheet records'],
  ],
  'server-connections': [
    ['server-connectors', 'Connectors', 'mcp a2a agent linear sentry notion tools bots'],
    ['server-github', 'GitHub', 'organization repositories projects connect'],
  ],
}

const USER_SETTINGS: Index = {
  profile: [
    ['profile-photo', 'Profile photo', 'avatar picture upload image'],
    ['profile-display', 'Display name', 'username nickname'],
    ['profile-custom', 'Custom status', 'emoji clear after'],
    ['dm-public', 'Public servers', 'let people from public servers message me dm online privacy'],
    ['account', 'Sign out', 'email verify log out account'],
    ['delete-account', 'Delete account', 'remove close account privacy'],
    ['blocked', 'Blocked people', 'block unblock dm call privacy'],
  ],
  notifications: [
    ['notifications', 'Desktop notifications', 'alerts', 'desktop'],
    ['notification-text', 'Show message text', 'preview privacy', 'desktop'],
    ['notify-changes', 'What you changed', 'muted and turned down mute unmute mentions channel server dm'],
  ],
  voice: [
    ['voice-devices', 'Microphone and speaker', 'devices input output audio'],
    ['voice-input-mode', 'Input mode', 'push to talk voice activity keybind release delay sensitivity'],
    ['voice-auto-sensitivity', 'Automatic sensitivity', 'input sensitivity voice activity mic'],
    ['voice-noise-suppression', 'Noise suppression', 'voice processing fan background'],
    ['voice-enhanced-noise', 'Enhanced noise suppression', 'voice processing typing clicks chatter'],
    ['voice-echo-cancellation', 'Echo cancellation', 'voice processing speakers'],
    ['voice-auto-gain', 'Automatic gain control', 'voice processing volume level'],
    ['voice-sound-effects', 'Sound effects', 'sounds join leave mute deafen'],
    ['voice-sound-volume', 'Sound volume', 'sounds audio level'],
  ],
  shortcuts: [
    ['mute', 'Toggle mute', 'voice from any app shortcut shortcuts keybind', 'desktop'],
    ['deafen', 'Toggle deafen', 'voice from any app shortcut shortcuts keybind', 'desktop'],
    ['camera', 'Toggle camera', 'voice from any app shortcut shortcuts keybind', 'desktop'],
    ['disconnect', 'Disconnect', 'voice from any app shortcut shortcuts keybind leave', 'desktop'],
    [
      'push-to-talk',
      'Push to talk',
      'voice from any app shortcut shortcuts keybind hold allow in the background accessibility',
      'desktop',
    ],
    ['push-to-mute', 'Push to mute', 'voice from any app shortcut shortcuts keybind hold', 'desktop'],
    ['shortcuts-app', 'In harborloom', 'shortcut shortcuts keybind'],
    ['shortcut-quick-switcher', 'Quick switcher', 'in harborloom shortcut shortcuts keybind'],
    ['shortcut-search', 'Search', 'in harborloom shortcut shortcuts keybind'],
    ['shortcut-settings', 'Settings', 'in harborloom shortcut shortcuts keybind'],
    ['shortcut-server-settings', 'Server settings', 'in harborloom shortcut shortcuts keybind'],
    ['shortcut-channel-nav', 'Previous or next channel', 'in harborloom shortcut shortcuts keybind'],
    ['shortcuts-project', 'In a project', 'ticket pull request attention item shortcut shortcuts keybind'],
    [
      'shortcut-project-next',
      'Next or previous item',
      'in a project ticket pull request attention shortcut shortcuts keybind',
    ],
    ['shortcut-project-select', 'Select a ticket or card', 'in a project shortcut shortcuts keybind'],
    ['shortcut-project-range', 'Select a range of tickets', 'in a project shortcut shortcuts keybind'],
    ['shortcut-project-assign', 'Assign a ticket', 'in a project shortcut shortcuts keybind'],
    ['shortcut-project-status', 'Set a ticket’s status', 'in a project shortcut shortcuts keybind'],
    ['shortcut-project-seen', 'Mark an attention item seen', 'in a project shortcut shortcuts keybind'],
  ],
  appearance: [
    ['theme', 'Theme', 'dark light system mode color', 'desktop'],
    ['reduce-motion', 'Reduce motion', 'animation'],
    ['show-members', 'Show member list', 'people sidebar'],
  ],
  desktop: [
    ['open-at-login', 'Open at login', 'startup', 'desktop'],
    ['close-to-tray', 'Keep running when closed', 'tray background', 'desktop'],
    ['update-channel', 'Updates', 'update channel release latest beta version', 'desktop'],
    ...(hasDiscord ? DISCORD : []),
  ],
  plan: [
    ['plan', 'Credits and usage', 'plan balance allowance meter where it went upgrade manage plan invoices stripe'],
    ['auto-top-up', 'Auto top-up', 'add credits card automatic billing reload'],
  ],
  bots: [['bots', 'Your bots', 'model face job pause resume']],
  models: [
    ['project-defaults', 'Defaults for new projects', 'coordinator threads model llm effort default projects'],
    ['model-key', 'Your own model key', 'api key anthropic byok bring your own claude'],
    [
      'models',
      'Available models',
      'ai provider gateway cloudflare vercel anthropic openai deepseek turn off hide search',
    ],
  ],
}

const entriesOf = (index: Index, desktop: boolean): readonly SettingsSearchEntry[] =>
  Object.entries(index).flatMap(([page, rows]) =>
    rows
      .filter(([, , , only]) => desktop || only === undefined)
      .map(([anchor, label, keywords]) => ({ page, anchor, label, keywords })),
  )

export const serverSettingsIndex = entriesOf(SERVER_SETTINGS, true)

/** A browser lacks what only the desktop application can do. */
export const userSettingsIndex = (desktop: boolean): readonly SettingsSearchEntry[] => entriesOf(USER_SETTINGS, desktop)
