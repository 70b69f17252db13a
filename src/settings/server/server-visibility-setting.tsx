import { useState } from 'react'
import { AlertDialogClose, AlertDialogRoot } from '#kit/overlays/dialog/dialog-parts.tsx'
import { Button } from '#design/button/button.tsx'
import {
  MwAlertDialogContent,
  MwAlertDialogDescription,
  MwAlertDialogFooter,
  MwAlertDialogHeader,
  MwAlertDialogTitle,
} from '#design/overlays/alert-dialog.tsx'
import { Text } from '#design/type/text.tsx'
import { SettingsGroup } from '#src/forms/setting-rows/settings-group.tsx'
import { SettingsActionRow } from '#src/forms/setting-rows/settings-rows.tsx'
import { RolesChangeSummary } from '../permissions/roles-change-summary.tsx'
import { otherVisibility, type Visibility, type VisibilityChange } from '../permissions/visibility-change.ts'

type ServerVisibilitySettingProps = {
  readonly visibility?: Visibility
  /** What the roles get and lose with it. */
  readonly onPreview: (next: Visibility) => VisibilityChange
  readonly onConfirm: (next: Visibility) => void
}

const texts = {
  public: {
    label: 'Public',
    hint: 'Anyone with a verified email can join, no invite needed.',
    consequence:
      'Anyone with a verified email can join. Messages, people, voice and projects stay hidden until they join.',
  },
  private: {
    label: 'Private',
    hint: 'People join with an invite.',
    consequence: 'People who joined stay. New people need an invite again.',
  },
} as const

export function ServerVisibilitySetting(props: ServerVisibilitySettingProps) {
  const { visibility = 'private', onPreview, onConfirm } = props
  const [change, setChange] = useState<VisibilityChange>()
  const next = otherVisibility(visibility)
  const { label, hint } = texts[visibility]
  return (
    <>
      <SettingsGroup title="Who can join">
        <SettingsActionRow
          id="server-visibility"
          label={label}
          hint={hint}
          action={`Make ${next}`}
          onClick={() => setChange(onPreview(next))}
        />
      </SettingsGroup>
      {change && (
        <AlertDialogRoot open onOpenChange={open => !open && setChange(undefined)}>
          <MwAlertDialogContent>
            <MwAlertDialogHeader>
              <MwAlertDialogTitle>Make this server {next}?</MwAlertDialogTitle>
              <MwAlertDialogDescription>{texts[next].consequence}</MwAlertDialogDescription>
            </MwAlertDialogHeader>
            <RolesChangeSummary change={change} />
            <Text as="p" variant="metadata" muted>
              Permissions you gave to one person stay. An admin can turn any of these back on in Roles and permissions.
            </Text>
            <MwAlertDialogFooter>
              <AlertDialogClose render={<Button variant="outline" />}>Cancel</AlertDialogClose>
              <AlertDialogClose
                render={<Button data-agent-confirm={`Makes this server ${next}`} />}
                onClick={() => onConfirm(next)}
              >
                Make {next}
              </AlertDialogClose>
            </MwAlertDialogFooter>
          </MwAlertDialogContent>
        </AlertDialogRoot>
      )}
    </>
  )
}
