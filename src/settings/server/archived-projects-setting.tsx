import { Button, QuietButton, SmallButton } from '#design/button/button.tsx'
import { Text } from '#design/type/text.tsx'
import { SettingsGroup } from '#src/forms/setting-rows/settings-group.tsx'
import { SettingsRow } from '#src/forms/setting-rows/settings-rows.tsx'

type ArchivedProjectsSettingProps = {
  readonly projects: readonly { readonly id: string; readonly name: string; readonly topic?: string }[]
  readonly onOpen: (id: string) => void
  readonly onRestore?: (id: string) => unknown
  readonly onDelete?: (id: string, name: string) => void
}

export const ArchivedProjectsSetting = ({ projects, onOpen, onRestore, onDelete }: ArchivedProjectsSettingProps) => (
  <SettingsGroup
    id="server-archived"
    description="Projects set aside to keep the sidebar tidy. Open one to read its history, or bring it back to Projects."
  >
    {projects.length === 0 && <Text>No archived projects.</Text>}
    {projects.map(({ id, name, topic }) => (
      <SettingsRow key={id} label={name} hint={topic}>
        <QuietButton aria-label={`Open ${name}`} onClick={() => onOpen(id)}>
          Open
        </QuietButton>
        {onRestore && (
          <SmallButton aria-label={`Bring ${name} back`} onClick={() => onRestore(id)}>
            Bring back
          </SmallButton>
        )}
        {onDelete && (
          <Button
            variant="destructive"
            size="small"
            aria-label={`Delete ${name}`}
            data-agent-confirm={`Deletes ${name} with its chat, threads, tickets, memory, files and code. This can't be undone.`}
            onClick={() => onDelete(id, name)}
          >
            Delete
          </Button>
        )}
      </SettingsRow>
    ))}
  </SettingsGroup>
)
