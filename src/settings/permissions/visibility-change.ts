import type { Server } from '#modules/server/data.ts'
import type { GrantedRole } from './grants.ts'
import type { Permission } from './permission-labels.ts'

type Preset = Readonly<Record<GrantedRole, readonly Permission[]>>

const MODERATORS = [
  'can_manage_messages',
  'can_kick',
  'can_ban',
  'can_timeout',
  'can_moderate_voice',
  'can_manage_invites',
] as const

/** What the backend gives to the roles of a server that is private or public. */
const presets = {
  private: {
    member: [
      'can_create_projects',
      'can_invite',
      'can_preview_apps',
      'can_publish_apps',
      'can_ask_bots',
      'can_create_bots',
      'can_stop_bots',
    ],
    moderator: MODERATORS,
  },
  public: { member: ['can_ask_bots', 'can_preview_apps'], moderator: [...MODERATORS, 'can_stop_bots'] },
} as const satisfies Record<string, Preset>

export type Visibility = NonNullable<Server['visibility']>
export type VisibilityChange = Readonly<
  Record<GrantedRole, { readonly on: readonly Permission[]; readonly off: readonly Permission[] }>
>

export const otherVisibility = (visibility: Visibility): Visibility => (visibility === 'public' ? 'private' : 'public')

/** What each role gets and loses when a server becomes public or private. */
export function visibilityPermissionChange(next: Visibility): VisibilityChange {
  const after: Preset = presets[next]
  const before: Preset = presets[otherVisibility(next)]
  const changeOf = (role: GrantedRole) => ({
    on: after[role].filter(permission => !before[role].includes(permission)),
    off: before[role].filter(permission => !after[role].includes(permission)),
  })
  return { member: changeOf('member'), moderator: changeOf('moderator') }
}
