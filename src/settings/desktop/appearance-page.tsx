import { SettingsGroup } from '#src/forms/setting-rows/settings-group.tsx'
import { SettingsChoiceRow, SettingsSwitchRow } from '#src/forms/setting-rows/settings-rows.tsx'
import { getHost } from '#src/host/host.ts'
import { savePreferences, usePreferences } from '#src/host/preferences/preferences.ts'

const themes = [
  { value: 'system', label: 'System' },
  { value: 'light', label: 'Light' },
  { value: 'dark', label: 'Dark' },
] as const

export function AppearancePage() {
  const { theme, reduceMotion, showMembers } = usePreferences()
  return (
    <SettingsGroup>
      {getHost() && (
        <SettingsChoiceRow
          id="theme"
          label="Theme"
          hint="System follows your computer."
          value={theme}
          options={themes}
          onValueChange={chosen => savePreferences({ theme: chosen })}
        />
      )}
      <SettingsSwitchRow
        id="reduce-motion"
        label="Reduce motion"
        hint="Things appear and move without animating. On by itself when your system asks for less motion."
        checked={reduceMotion}
        onCheckedChange={checked => savePreferences({ reduceMotion: checked })}
      />
      <SettingsSwitchRow
        id="show-members"
        label="Show member list"
        hint="The people in a server, beside the chat."
        checked={showMembers}
        onCheckedChange={checked => savePreferences({ showMembers: checked })}
      />
    </SettingsGroup>
  )
}
