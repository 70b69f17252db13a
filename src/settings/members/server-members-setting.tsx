import type { ReactNode } from 'react'
import { SettingsGroup } from '#src/forms/setting-rows/settings-group.tsx'
import { SettingsActionRow } from '#src/forms/setting-rows/settings-rows.tsx'

type ServerMembersSettingProps = {
  readonly onInvite?: () => void
  /** How people get in: the pause of joins and the invite links. */
  readonly invites?: ReactNode
  /** Who is there. */
  readonly children: ReactNode
}

export const ServerMembersSetting = ({ onInvite, invites, children }: ServerMembersSettingProps) => (
  <>
    {onInvite && (
      <SettingsGroup>
        <SettingsActionRow
          id="server-invite"
          label="Invite people"
          hint="Makes a link you can send."
          action="Invite"
          onClick={onInvite}
        />
      </SettingsGroup>
    )}
    {invites}
    <SettingsGroup id="server-members" title="Members">
      {children}
    </SettingsGroup>
  </>
)
