import { SettingsGroup } from '#src/forms/setting-rows/settings-group.tsx'
import { SettingsSwitchRow } from '#src/forms/setting-rows/settings-rows.tsx'
import { savePreferences, usePreferences } from '#src/host/preferences/preferences.ts'

/** The desktop application shows them. */
export function DesktopNotificationSettings() {
  const { notifications, notificationText } = usePreferences()
  return (
    <SettingsGroup>
      <SettingsSwitchRow
        id="notifications"
        label="Desktop notifications"
        hint="New messages while harborloom is in the background."
        checked={notifications}
        onCheckedChange={checked => savePreferences({ notifications: checked })}
      />
      <SettingsSwitchRow
        id="notification-text"
        label="Show message text"
        hint="Off shows only who wrote and where."
        checked={notificationText}
        onCheckedChange={checked => savePreferences({ notificationText: checked })}
      />
    </SettingsGroup>
  )
}
