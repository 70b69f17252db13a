import type { Account } from '#modules/account/data.ts'
import { openSettings } from '#src/navigation/settings-location.ts'
import type { SwitcherAction } from '#src/places/finder/quick-switcher-dialog.tsx'
import type { WorkspaceState } from '../workspace/workspace-state.ts'

type PaletteInput = Pick<
  WorkspaceState,
  'server' | 'dm' | 'channel' | 'guest' | 'admin' | 'can' | 'flags' | 'setDialog' | 'startInvite'
> & {
  /** Works for the service. */
  readonly isOperator: boolean
  readonly onStatus: (status: Account['status']) => void
  readonly openSetup: (channelId: string) => void
  readonly onOpenOps: () => void
  readonly onFindServers: () => void
  /** How to look over somebody's shoulder. */
  readonly followItems?: readonly SwitcherAction[]
}

const statuses = [
  { status: 'online', label: 'Online' },
  { status: 'idle', label: 'Idle' },
  { status: 'dnd', label: 'Do not disturb' },
  { status: 'invisible', label: 'Invisible' },
] as const satisfies readonly { readonly status: Account['status']; readonly label: string }[]

/** All that can be done from the palette, here and by this person. */
export function paletteActions(input: PaletteInput): SwitcherAction[] {
  const { server, dm, channel, guest, admin, can, flags, setDialog, startInvite, followItems = [] } = input
  const text = server && channel?.type === 'text' ? channel : undefined
  const managed = admin ? server : undefined
  const actions: (SwitcherAction | false | undefined)[] = [
    ...followItems,
    text &&
      !guest && {
        id: 'bot',
        label: `Make a bot in #${text.name}`,
        icon: 'bot',
        keywords: ['ai', 'create'],
        onRun: () => input.openSetup(text._id),
      },
    server &&
      !dm &&
      !guest &&
      can('can_create_projects') && {
        id: 'project',
        label: 'Start a project',
        icon: 'kanban',
        keywords: ['new', 'create'],
        onRun: () => setDialog({ kind: 'createProject' }),
      },
    {
      id: 'message',
      label: 'New message',
      icon: 'compose',
      keywords: ['dm', 'group', 'chat', 'call'],
      onRun: () => setDialog({ kind: 'newRoom' }),
    },
    managed && {
      id: 'invite',
      label: `Invite people to ${managed.name}`,
      icon: 'invite',
      keywords: ['add', 'link', 'friends'],
      onRun: startInvite,
    },
    managed && {
      id: 'channel',
      label: 'Create a channel',
      icon: 'hash',
      keywords: ['new', 'text', 'voice'],
      onRun: () => setDialog({ kind: 'createChannel' }),
    },
    managed && { id: 'bots', label: 'Manage bots', icon: 'bot', onRun: () => openSettings('server-bots') },
    managed && {
      id: 'server-settings',
      label: 'Server settings',
      icon: 'settings',
      onRun: () => openSettings('server'),
    },
    server && {
      id: 'members',
      label: 'Show members',
      icon: 'members',
      keywords: ['people'],
      onRun: () => openSettings('server-people'),
    },
    {
      id: 'settings',
      label: 'Settings',
      icon: 'settings',
      keywords: ['preferences', 'notifications', 'shortcuts', 'theme', 'voice'],
      onRun: () => openSettings(),
    },
    (input.isOperator || flags.isDev) && {
      id: 'ops-console',
      label: 'Ops console',
      icon: 'tool',
      keywords: ['ops', 'admin', 'support', 'flags', 'errors', 'telemetry'],
      onRun: input.onOpenOps,
    },
    flags.isDev && {
      id: 'dev-tools',
      label: 'Dev tools',
      icon: 'tool',
      keywords: ['flags', 'flagship', 'debug', 'overrides'],
      onRun: () => flags.setDevToolsOpen(true),
    },
    {
      id: 'status',
      label: 'Set status',
      icon: 'circleDot',
      keywords: ['online', 'idle', 'away', 'dnd', 'invisible'],
      items: statuses.map(({ status, label }) => ({
        id: `status-${status}`,
        label,
        onRun: () => input.onStatus(status),
      })),
    },
    {
      id: 'profile',
      label: 'Edit profile',
      icon: 'personEdit',
      keywords: ['name', 'avatar', 'photo'],
      onRun: () => openSettings('profile'),
    },
    {
      id: 'server',
      label: 'Create or join a server',
      icon: 'plus',
      keywords: ['new', 'add'],
      onRun: () => setDialog({ kind: 'addServer', tab: 'create' }),
    },
    {
      id: 'find-server',
      label: 'Find a public server',
      icon: 'search',
      keywords: ['directory', 'public', 'discover', 'join'],
      onRun: input.onFindServers,
    },
  ]
  return actions.filter(action => action !== undefined && action !== false)
}
