import * as stylex from '@stylexjs/stylex'
import { useId } from 'react'
import { MwSwitchThumb, Switch } from '#design/choices/switch.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { MwTableBody, MwTableCell, MwTableHead, MwTableRow, Table, TableHeadings } from '#design/table/table.tsx'
import { MwHeading } from '#design/type/heading.tsx'
import { Note } from '#design/type/text.tsx'
import { useConfirmDialog } from '../dialog/use-confirm-dialog.tsx'
import { type GrantedRole, grantsOf, type PermissionGrant } from './grants.ts'
import { groupPermissions, isGrave, type Permission, permissionDeed, permissionLabel } from './permission-labels.ts'

type ServerRolesGridProps = {
  readonly serverId: string
  readonly permissions: readonly Permission[]
  /** Nothing while they are read. */
  readonly grants: readonly PermissionGrant[] | undefined
  readonly editable: (permission: Permission, role: GrantedRole) => boolean
  readonly onChange: (permission: Permission, role: GrantedRole, on: boolean) => void
}

/** What each role of a server may do. A switch shows what is stored, and moves when that has changed. */
export function ServerRolesGrid({ serverId, permissions, grants, editable, onChange }: ServerRolesGridProps) {
  const [question, ask] = useConfirmDialog()
  const { hasRole } = grantsOf(serverId, grants ?? [])
  const change = (permission: Permission, role: GrantedRole, on: boolean) => {
    const run = () => onChange(permission, role, on)
    if (!on || !isGrave(permission)) return run()
    ask({
      title: `Let ${role}s ${permissionDeed(permission)}?`,
      body: "Each of them can do this once it's on. You can turn it off again here.",
      action: 'Turn on',
      run,
    })
  }
  const row = (permission: Permission) => {
    const [label, deed] = [permissionLabel(permission), permissionDeed(permission)]
    const isMembers = hasRole(permission, 'member')
    const cell = (role: GrantedRole, isOn: boolean, isLocked = false) => (
      <SwitchCell
        label={`${label} for ${role}s`}
        confirm={isOn ? `Takes ${deed} from ${role}s` : `Lets ${role}s ${deed}`}
        checked={isOn}
        disabled={isLocked || !editable(permission, role)}
        onChange={on => change(permission, role, on)}
      />
    )
    return (
      <MwTableRow key={permission}>
        <MwTableHead scope="row">{label}</MwTableHead>
        <SwitchCell label={`${label} for the owner, can't change`} checked disabled />
        <SwitchCell label={`${label} for admins, can't change`} checked disabled />
        {cell('moderator', isMembers || hasRole(permission, 'moderator'), isMembers)}
        {cell('member', isMembers)}
      </MwTableRow>
    )
  }

  return (
    <MwStack gap={6} data-setting="server-roles" data-follow-ignore="">
      <Note>
        What each role can do here. The owner and admins can do it all. To give one person or bot a permission, open
        them on the People page.
      </Note>
      {grants &&
        groupPermissions(permissions).map(group => (
          <PermissionGroup key={group.name} name={group.name}>
            {group.permissions.map(row)}
          </PermissionGroup>
        ))}
      {question}
    </MwStack>
  )
}

const ROLES = ['Owner', 'Admins', 'Moderators', 'Members']

function PermissionGroup({ name, children }: { readonly name: string; readonly children: React.ReactNode }) {
  const headingId = useId()
  return (
    <MwStack as="section" gap={2} aria-labelledby={headingId}>
      <MwHeading id={headingId}>{name}</MwHeading>
      <Table aria-labelledby={headingId} striped={false} {...stylex.props(styles.table)}>
        <TableHeadings>
          <MwTableHead>Permission</MwTableHead>
          {ROLES.map(role => (
            <MwTableHead key={role} align="center" {...stylex.props(styles.role)}>
              {role}
            </MwTableHead>
          ))}
        </TableHeadings>
        <MwTableBody>{children}</MwTableBody>
      </Table>
    </MwStack>
  )
}

type SwitchCellProps = {
  readonly label: string
  readonly confirm?: string
  readonly checked: boolean
  readonly disabled: boolean
  readonly onChange?: (on: boolean) => void
}

const SwitchCell = ({ label, confirm, checked, disabled, onChange }: SwitchCellProps) => (
  <MwTableCell align="center">
    <Switch
      aria-label={label}
      data-agent-confirm={confirm}
      checked={checked}
      disabled={disabled}
      onCheckedChange={on => onChange?.(on)}
    >
      <MwSwitchThumb />
    </Switch>
  </MwTableCell>
)

const styles = stylex.create({
  table: { tableLayout: 'fixed', width: '100%', minWidth: '32rem' },
  role: { width: '6rem' },
})
