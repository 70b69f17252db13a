import type { ReactNode } from 'react'
import { MwFieldDescription, MwFieldset, MwFieldsetLegend } from '#design/fields/field.tsx'
import { SettingsGroup } from '#src/forms/setting-rows/settings-group.tsx'
import { SettingsActionRow } from '#src/forms/setting-rows/settings-rows.tsx'

type ServerConnectionsSettingProps = {
  /** Whose repositories the projects reach, or why that isn't known. Nothing without a connection. */
  readonly githubOrganization?: string
  readonly onGithub: () => void
  /** The connectors. */
  readonly children?: ReactNode
}

/** The outside accounts and tools of a server. */
export const ServerConnectionsSetting = (props: ServerConnectionsSettingProps) => {
  const { githubOrganization, onGithub, children } = props
  return (
    <>
      <SettingsGroup description="Outside accounts this server uses.">
        <SettingsActionRow
          id="server-github"
          label="GitHub"
          hint={githubOrganization ?? 'Connect an organization for your Projects.'}
          action={githubOrganization === undefined ? 'Connect' : 'Manage'}
          onClick={onGithub}
        />
      </SettingsGroup>
      {children && (
        <MwFieldset>
          <MwFieldsetLegend>Connectors</MwFieldsetLegend>
          <MwFieldDescription>
            Connectors here reach the threads in every project in this server. A thread can switch one off for itself.
          </MwFieldDescription>
          {children}
        </MwFieldset>
      )}
    </>
  )
}
