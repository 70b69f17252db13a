import { MutedText } from '#design/type/text.tsx'
import { SettingsGroup } from '#src/forms/setting-rows/settings-group.tsx'
import { SettingsActionRow, SettingsSwitchRow } from '#src/forms/setting-rows/settings-rows.tsx'
import type { BlockedPerson } from './blocked-people.ts'

type PrivacySettingsProps = {
  readonly dmPublic: boolean
  readonly onDmPublic: (allowed: boolean) => void
  readonly blocked: readonly BlockedPerson[]
  readonly onUnblock: (id: string, name: string) => unknown
}

/** Who may reach the person. */
export const PrivacySettings = ({ dmPublic, onDmPublic, blocked, onUnblock }: PrivacySettingsProps) => (
  <>
    <SettingsGroup title="Public servers">
      <SettingsSwitchRow
        id="dm-public"
        label="Let people from public servers message me"
        hint="With this off, people you share only a public server with can't start a DM with you or see when you're online."
        checked={dmPublic}
        onCheckedChange={onDmPublic}
      />
    </SettingsGroup>
    <SettingsGroup
      id="blocked"
      title="Blocked people"
      description="They can't DM you, add you to a group DM or call you, and their mentions don't notify you. They aren't told."
    >
      {blocked.length === 0 && <MutedText>Nobody. Block someone from their card or your DM with them.</MutedText>}
      {blocked.map(({ id, name, display }) => (
        <SettingsActionRow
          key={id}
          id={`blocked-${id}`}
          label={display ?? name}
          hint={`@${name}`}
          action="Unblock"
          onClick={() => onUnblock(id, name)}
        />
      ))}
    </SettingsGroup>
  </>
)
