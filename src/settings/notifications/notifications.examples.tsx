import { MwStack } from '#design/layout/stacks.tsx'
import { DesktopNotificationSettings } from './desktop-notification-settings.tsx'
import { NotifyChangesList } from './notify-changes-list.tsx'

const nothing = () => {}
const NEVER = Date.UTC(9999, 0)

export const examples = {
  notifications: (
    <MwStack gap={8}>
      <DesktopNotificationSettings />
      <NotifyChangesList
        onUnmute={nothing}
        onLevel={nothing}
        changes={[
          { id: 's1', kind: 'server', name: 'Tidepool', level: 'mentions' },
          { id: 'c1', kind: 'voice', name: 'Lounge', where: 'Tidepool', mutedUntil: NEVER },
          { id: 'd1', kind: 'dm', name: 'Jonas Weber', level: 'none', mutedUntil: NEVER },
        ]}
      />
    </MwStack>
  ),
  'nothing changed': <NotifyChangesList onUnmute={nothing} onLevel={nothing} changes={[]} />,
}
