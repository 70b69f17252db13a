import type { ReactNode } from 'react'
import { IconButton } from '#design/button/icon-button.tsx'
import { MenuRoot } from '#kit/menus/menu/menu-root.tsx'
import { MenuSubmenuRoot, MenuTrigger } from '#kit/menus/menu/menu-parts.tsx'
import {
  MwMenuContent,
  MwMenuItem,
  MwMenuSeparator,
  MwMenuSubmenuContent,
  MwMenuSubmenuTrigger,
} from '#design/menus/menu.tsx'
import { roleConfirm } from '../permissions/member-access.tsx'
import type { memberRights } from './member-rights.ts'
import type { MemberListRow, MemberListWays } from './server-member-list.tsx'

const timeoutChoices = [
  { label: '5 minutes', minutes: 5 },
  { label: '1 hour', minutes: 60 },
  { label: '1 day', minutes: 1440 },
  { label: '1 week', minutes: 10_080 },
] as const

export type MemberMenuProps = {
  readonly row: MemberListRow
  readonly rights: ReturnType<typeof memberRights>
  /** The viewer makes and removes admins. */
  readonly owner: boolean
  readonly isTimedOut: boolean
  /** They can be given a reset code, and be reported. */
  readonly resets: boolean
  readonly reports: boolean
  readonly on: Required<MemberListWays>
}

/** What the viewer may do about somebody else in the server. */
export const MemberMenu = (props: MemberMenuProps) => (
  <MoreMenu label={`Moderate ${props.row.member.name}`}>
    <MemberItems {...props} />
  </MoreMenu>
)

function MemberItems({ row, rights, owner, isTimedOut, resets, reports, on }: MemberMenuProps) {
  const { id, role, roles, guest, member } = row
  const { name } = member
  const setRole = (given: SetRole, isOn: boolean) => on.onRole(id, given, isOn)
  return (
    <>
      {rights.changesRoles && (
        <>
          {owner && <RoleItem name={name} role="admin" isOn={role === 'admin'} onRole={setRole} />}
          <RoleItem name={name} role="moderator" isOn={roles.includes('moderator')} onRole={setRole} />
          <MwMenuSeparator />
        </>
      )}
      {resets && !guest && (
        <MwMenuItem
          data-agent-confirm={`Makes a code that lets ${name} reset their password`}
          onSelect={() => on.onResetCode(row)}
        >
          Make a reset code
        </MwMenuItem>
      )}
      {rights.timesOut && (
        <TimeoutItem name={name} isOn={isTimedOut} onTimeout={minutes => on.onTimeout(id, minutes)} />
      )}
      {(rights.removes || rights.bans) && <MwMenuSeparator />}
      {rights.removes && (
        <MwMenuItem
          destructive
          data-agent-confirm={`Removes ${name} from this server`}
          onSelect={() => on.onRemove(row)}
        >
          Remove
        </MwMenuItem>
      )}
      {rights.bans && (
        <MwMenuItem destructive data-agent-confirm={`Bans ${name} from this server`} onSelect={() => on.onBan(row)}>
          Ban
        </MwMenuItem>
      )}
      {reports && (
        <>
          {rights.moderates && <MwMenuSeparator />}
          <MwMenuItem onSelect={() => on.onReport(row)}>Report</MwMenuItem>
        </>
      )}
    </>
  )
}

type SetRole = 'admin' | 'moderator'
type RoleItemProps = {
  readonly name: string
  readonly role: SetRole
  readonly isOn: boolean
  readonly onRole: (role: SetRole, on: boolean) => void
}

const RoleItem = ({ name, role, isOn, onRole }: RoleItemProps) => (
  <MwMenuItem data-agent-confirm={roleConfirm(role, name, !isOn)} onSelect={() => onRole(role, !isOn)}>
    {isOn ? 'Remove' : 'Make'} {role}
  </MwMenuItem>
)

type TimeoutItemProps = {
  readonly name: string
  readonly isOn: boolean
  readonly onTimeout: (minutes: number) => void
}

const TimeoutItem = ({ name, isOn, onTimeout }: TimeoutItemProps) =>
  isOn ? (
    <MwMenuItem data-agent-confirm={`Lets ${name} talk again`} onSelect={() => onTimeout(0)}>
      Remove timeout
    </MwMenuItem>
  ) : (
    <MenuSubmenuRoot>
      <MwMenuSubmenuTrigger>Time out</MwMenuSubmenuTrigger>
      <MwMenuSubmenuContent data-agent-confirm={`Stops ${name} from talking for a while`}>
        {timeoutChoices.map(({ label, minutes }) => (
          <MwMenuItem key={minutes} onSelect={() => onTimeout(minutes)}>
            {label}
          </MwMenuItem>
        ))}
      </MwMenuSubmenuContent>
    </MenuSubmenuRoot>
  )

type MoreMenuProps = { readonly label: string; readonly children: ReactNode }

export const MoreMenu = ({ label, children }: MoreMenuProps) => (
  <MenuRoot>
    <MenuTrigger render={<IconButton icon="more" aria-label={label} />} />
    <MwMenuContent align="end">{children}</MwMenuContent>
  </MenuRoot>
)
