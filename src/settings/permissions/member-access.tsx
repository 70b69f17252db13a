import { createContext, use, type ReactNode } from 'react'
import { SmallButton } from '#design/button/button.tsx'
import { Badge } from '#design/indicators/badge.tsx'
import { Text } from '#design/type/text.tsx'
import { SettingsGroup } from '#src/forms/setting-rows/settings-group.tsx'
import { SettingsRow, SettingsSwitchRow } from '#src/forms/setting-rows/settings-rows.tsx'
import { useConfirmDialog } from '../dialog/use-confirm-dialog.tsx'
import type { AccessTarget } from './access-target.ts'
import { GivePermission } from './give-permission.tsx'
import { grantsOf, type PermissionGrant, permissionSources } from './grants.ts'
import { isGrave, type Permission, permissionDeed, permissionLabel } from './permission-labels.ts'

type GivenRole = 'admin' | 'moderator' | 'billing_admin'
type Askers = readonly { readonly id: string; readonly name: string }[]

type MemberAccessProps = {
  readonly serverId: string
  readonly target: AccessTarget
  readonly permissions: readonly Permission[]
  readonly grants: readonly PermissionGrant[]
  /** The target is the viewer. */
  readonly self: boolean
  /** The roles that the viewer may give and take back; absent when the viewer may not change the target. */
  readonly roles?: { readonly admin: boolean; readonly moderator: boolean; readonly billingAdmin: boolean }
  readonly editable?: (permission: Permission) => boolean
  readonly onRole: (role: GivenRole, on: boolean) => void
  readonly onGrant: (permission: Permission, on: boolean) => void
  /** Who may ask the bot. Absent until they are known. */
  readonly askers?: Askers
}

/** What one member or bot may do in a server, and why. */
export function MemberAccess(props: MemberAccessProps) {
  const { serverId, target, permissions, self, roles, editable = () => false, onRole, onGrant, askers } = props
  const { id, name, role, moderator, billingAdmin, bot } = target
  const [question, ask] = useConfirmDialog()
  const grants = grantsOf(serverId, props.grants)
  const subject = self ? 'You' : name
  const held = permissions.flatMap(permission => {
    const sources = permissionSources(permission, target, grants, self)
    return sources.length > 0 ? { permission, sources } : []
  })
  const isAlone = (permission: Permission) => grants.givenAlone(permission, id) !== undefined
  const givable = permissions.filter(permission => !isAlone(permission) && editable(permission))

  const consequence = bot ? (
    <BotConsequence name={name} />
  ) : (
    `${name} can do this once it's given. You can take it back here.`
  )
  const setRole = (given: GivenRole, on: boolean) => {
    const run = () => onRole(given, on)
    if (!on || (given === 'moderator' && !bot)) return run()
    const words = ROLE_WORDS[given]
    ask({ title: `Make ${name} ${words.a}?`, body: consequence, action: `Make ${words.role}`, run })
  }
  const give = (permission: Permission, onGiven: () => void) => {
    const run = () => {
      onGrant(permission, true)
      onGiven()
    }
    if (!bot && !isGrave(permission)) return run()
    ask({ title: `Let ${name} ${permissionDeed(permission)}?`, body: consequence, action: 'Give', run })
  }
  const roleRow = (given: GivenRole, label: string, isOn: boolean) => (
    <div data-agent-confirm={roleConfirm(given, name, !isOn)}>
      <SettingsSwitchRow label={label} checked={isOn} onCheckedChange={on => setRole(given, on)} />
    </div>
  )

  return (
    <AskersContext value={askers}>
      <SettingsGroup id="member-access" title="Roles">
        <SettingsRow label={roleWord(target)} hint={roleHint(target)}>
          {bot && !self && <Badge variant="outline">Bot</Badge>}
        </SettingsRow>
        {role !== 'owner' && roles?.admin && roleRow('admin', 'Admin', role === 'admin')}
        {role === 'member' && roles?.moderator && roleRow('moderator', 'Moderator', moderator)}
        {role !== 'owner' && !bot && roles?.billingAdmin && roleRow('billing_admin', 'Billing admin', billingAdmin)}
      </SettingsGroup>
      <SettingsGroup title={`What ${self ? 'you' : name} can do`}>
        {held.length === 0 && <Text>{subject} can read and talk here, and nothing more.</Text>}
        {held.map(({ permission, sources }) => (
          <SettingsRow key={permission} label={permissionLabel(permission)} hint={sources.join(' · ')}>
            {isAlone(permission) && editable(permission) && (
              <SmallButton
                aria-label={`Take ${permissionDeed(permission)} from ${name}`}
                data-agent-confirm={`Takes ${permissionDeed(permission)} from ${name}`}
                onClick={() => onGrant(permission, false)}
              >
                Take away
              </SmallButton>
            )}
          </SettingsRow>
        ))}
      </SettingsGroup>
      {givable.length > 0 && <GivePermission name={name} permissions={givable} onGive={give} />}
      {question}
    </AskersContext>
  )
}

const ROLE_WORDS = {
  admin: { a: 'an admin', role: 'admin' },
  moderator: { a: 'a moderator', role: 'moderator' },
  billing_admin: { a: 'a billing admin', role: 'billing admin' },
} as const

/** What an agent's press on the switch of a role does. */
export const roleConfirm = (role: GivenRole, name: string, on: boolean): string =>
  on ? `Makes ${name} ${ROLE_WORDS[role].a} of this server` : `Takes ${ROLE_WORDS[role].role} away from ${name}`

function roleWord({ role, moderator }: AccessTarget) {
  if (role !== 'member') return role === 'owner' ? 'Owner' : 'Admin'
  return moderator ? 'Moderator' : 'Member'
}

function roleHint({ role, moderator }: AccessTarget) {
  if (role === 'owner') return "The owner can do everything here. That can't be changed."
  if (role === 'admin') return 'Admins can do everything here except delete the server.'
  return moderator
    ? 'Moderators get what members get, and what the moderator column on the Roles page turns on.'
    : 'What the members column on the Roles page turns on.'
}

/** The question may be open before the answer is there. */
const AskersContext = createContext<Askers | undefined>(undefined)

function BotConsequence({ name }: { readonly name: string }): ReactNode {
  const askers = use(AskersContext)
  const whoAsks = `People who can ask ${name} can use what it holds.`
  if (!askers) return `${whoAsks} Checking who that is…`
  if (askers.length === 0) return `${whoAsks} Nobody but its maker can ask it now.`
  return `${whoAsks} They are: ${askers.map(asker => asker.name).join(', ')}.`
}
