import { SettingsGroup } from '#src/forms/setting-rows/settings-group.tsx'
import { SettingsChoiceRow, SettingsSwitchRow } from '#src/forms/setting-rows/settings-rows.tsx'
import { savePreferences, usePreferences } from '#src/host/preferences/preferences.ts'
import { hasDiscord } from './has-discord.ts'

const updateChannels = [
  { value: 'release', label: 'Release' },
  { value: 'latest', label: 'Latest' },
] as const

export function DesktopPage() {
  const { openAtLogin, closeToTray, updateChannel, discordActivity, discordInvite } = usePreferences()
  return (
    <>
      <SettingsGroup>
        <SettingsSwitchRow
          id="open-at-login"
          label="Open at login"
          checked={openAtLogin}
          onCheckedChange={checked => savePreferences({ openAtLogin: checked })}
        />
        <SettingsSwitchRow
          id="close-to-tray"
          label="Keep running when closed"
          hint="Closing the window keeps voice and notifications going in the tray."
          checked={closeToTray}
          onCheckedChange={checked => savePreferences({ closeToTray: checked })}
        />
        <SettingsChoiceRow
          id="update-channel"
          label="Updates"
          hint="Latest picks up merged UI updates in place with a quick reload, and gets desktop app builds early."
          value={updateChannel}
          options={updateChannels}
          onValueChange={chosen => savePreferences({ updateChannel: chosen })}
        />
      </SettingsGroup>
      {hasDiscord && (
        <SettingsGroup title="Discord">
          <SettingsSwitchRow
            id="discord-activity"
            label="Show what you're doing"
            hint="When Discord is open on this computer, your friends there see where you are in harborloom. Private channels and DMs show without names."
            checked={discordActivity}
            onCheckedChange={checked => savePreferences({ discordActivity: checked })}
          />
          {discordActivity && (
            <SettingsSwitchRow
              id="discord-invite"
              label="Let friends join"
              hint="Adds a Join button with an invite to the server you're in."
              checked={discordInvite}
              onCheckedChange={checked => savePreferences({ discordInvite: checked })}
            />
          )}
        </SettingsGroup>
      )}
    </>
  )
}
