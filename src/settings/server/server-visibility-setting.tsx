import { useState } from 'react'
import { Button, OutlineButton } from '#design/button/button.tsx'
import { AlertDialogClose } from '#kit/overlays/dialog/dialog-parts.tsx'
import { Meta } from '#design/type/text.tsx'
import { QuestionDialog } from '#src/forms/question-dialog.tsx'
import { SettingsGroup } from '#src/forms/setting-rows/settings-group.tsx'
import { SettingsActionRow, SettingsRow } from '#src/forms/setting-rows/settings-rows.tsx'
import { RolesChangeSummary } from '../permissions/roles-change-summary.tsx'
import { otherVisibility, type Visibility, type VisibilityChange } from '../permissions/visibility-change.ts'

type ServerVisibilitySettingProps = {
  readonly visibility?: Visibility
  /** A business server stays private. */
  readonly fixed?: boolean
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
  const { visibility = 'private', fixed = false, onPreview, onConfirm } = props
  const [change, setChange] = useState<VisibilityChange>()
  const next = otherVisibility(visibility)
  const { label, hint } = texts[visibility]
  return (
    <>
      <SettingsGroup title="Who can join">
        {fixed ? (
          <SettingsRow id="server-visibility" label={label} hint={hint} />
        ) : (
          <SettingsActionRow
            id="server-visibility"
            label={label}
            hint={hint}
            action={`Make ${next}`}
            onClick={() => setChange(onPreview(next))}
          />
        )}
      </SettingsGroup>
      {change && (
        <QuestionDialog
          title={`Make this server ${next}?`}
          description={texts[next].consequence}
          details={
            <>
              <RolesChangeSummary change={change} />
              <Meta as="p">
                Permissions you gave to one person stay. An admin can turn any of these back on in Roles and
                permissions.
              </Meta>
            </>
          }
          onClose={() => setChange(undefined)}
        >
          <AlertDialogClose render={<OutlineButton />}>Cancel</AlertDialogClose>
          <AlertDialogClose
            render={<Button data-agent-confirm={`Makes this server ${next}`} />}
            onClick={() => onConfirm(next)}
          >
            Make {next}
          </AlertDialogClose>
        </QuestionDialog>
      )}
    </>
  )
}
