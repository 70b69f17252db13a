import { SmallButton } from '#design/button/button.tsx'
import { MwSegmentedControlItem, SegmentedControl } from '#design/choices/segmented-control.tsx'
import {
  MwSettingRowControl,
  MwSettingRowDescription,
  MwSettingRowLabel,
  MwSettingRowMedia,
  SettingRow,
} from '#design/fields/setting-row.tsx'
import { type IconName, MwIcon } from '#design/icons/icon.tsx'
import { MutedText } from '#design/type/text.tsx'
import { SettingsGroup } from '#src/forms/setting-rows/settings-group.tsx'
import type { NotifyLevel } from '#src/places/unread/use-notify-prefs.ts'
import { isTurnedDown, type NotifyChange, notifyChangeLine } from './notify-changes.ts'

const notifyKindIcons: Readonly<Record<NotifyChange['kind'], IconName>> = {
  server: 'server',
  channel: 'hash',
  voice: 'speaker',
  dm: 'message',
}

const levels = [
  { value: 'all', label: 'All' },
  { value: 'mentions', label: 'Mentions' },
  { value: 'none', label: 'Nothing' },
] as const satisfies readonly { readonly value: NotifyLevel; readonly label: string }[]

type NotifyChangesListProps = {
  readonly changes: readonly NotifyChange[]
  readonly onUnmute: (target: string) => void
  readonly onLevel: (target: string, level: NotifyLevel) => void
}

export const NotifyChangesList = ({ changes, onUnmute, onLevel }: NotifyChangesListProps) => (
  <SettingsGroup
    id="notify-changes"
    title="What you changed"
    description="Servers, channels and chats you muted or turned down. The rest notify you about all messages."
  >
    {changes.length === 0 && (
      <MutedText>Nothing yet. Mute a server or channel from its menu and it shows here.</MutedText>
    )}
    {changes.map(change => (
      <ChangeRow key={change.id} change={change} onUnmute={onUnmute} onLevel={onLevel} />
    ))}
  </SettingsGroup>
)

type ChangeRowProps = Omit<NotifyChangesListProps, 'changes'> & { readonly change: NotifyChange }

function ChangeRow({ change, onUnmute, onLevel }: ChangeRowProps) {
  const { id, kind, name, mutedUntil, level } = change
  const choose = (next: unknown) => {
    const chosen = levels.find(({ value }) => value === next)
    if (chosen) onLevel(id, chosen.value)
  }
  return (
    <SettingRow data-setting={`notify-${id}`} data-follow-ignore="">
      <MwSettingRowMedia>
        <MwIcon name={notifyKindIcons[kind]} />
      </MwSettingRowMedia>
      <MwSettingRowLabel onClick={event => event.preventDefault()}>{name}</MwSettingRowLabel>
      <MwSettingRowDescription>{notifyChangeLine(change)}</MwSettingRowDescription>
      <MwSettingRowControl>
        {isTurnedDown(level) && (
          <SegmentedControl aria-label={`Notifications for ${name}`} value={level} onValueChange={choose}>
            {levels.map(({ value, label }) => (
              <MwSegmentedControlItem key={value} value={value}>
                {label}
              </MwSegmentedControlItem>
            ))}
          </SegmentedControl>
        )}
        {mutedUntil !== undefined && (
          <SmallButton aria-label={`Unmute ${name}`} onClick={() => onUnmute(id)}>
            Unmute
          </SmallButton>
        )}
      </MwSettingRowControl>
    </SettingRow>
  )
}
