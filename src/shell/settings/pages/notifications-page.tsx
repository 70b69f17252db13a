import { accountRecords } from '#modules/account/records.ts'
import { toastFailure } from '#src/backend/backend.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { getHost } from '#src/host/host.ts'
import type { NotifyLevel } from '#src/places/unread/use-notify-prefs.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { DesktopNotificationSettings } from '#src/settings/notifications/desktop-notification-settings.tsx'
import { NotifyChangesList } from '#src/settings/notifications/notify-changes-list.tsx'
import { notifyChanges } from '#src/settings/notifications/notify-changes.ts'
import type { UserPageProps } from '../settings-page-props.ts'

export function NotificationsPage({ workspace }: UserPageProps) {
  const { commands } = useRecords(accountRecords)
  const change = (target: string, changed: { readonly level: NotifyLevel } | { readonly muteMinutes: 0 }) =>
    void toastFailure(
      settleCommand(commands.setNotifyPref({ id: workspace.me.id, target, ...changed }, { direct: true })),
    )
  return (
    <>
      {getHost() && <DesktopNotificationSettings />}
      <NotifyChangesList
        changes={notifyChanges(workspace.notify, workspace)}
        onUnmute={target => change(target, { muteMinutes: 0 })}
        onLevel={(target, level) => change(target, { level })}
      />
    </>
  )
}
