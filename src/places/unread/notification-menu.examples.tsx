import { Button } from '#design/button/button.tsx'
import { MwMenuContent } from '#design/menus/menu.tsx'
import { MenuTrigger } from '#kit/menus/menu/menu-parts.tsx'
import { MenuRoot } from '#kit/menus/menu/menu-root.tsx'
import { NotificationMenuItems } from './notification-menu.tsx'

const nothing = () => {}
const items = { what: 'channel', onMute: nothing, onLevel: nothing, onMarkRead: nothing, onSeeAll: nothing }
const menuWith = (children: React.ReactNode) => (
  <MenuRoot defaultOpen>
    <MenuTrigger render={<Button variant="outline" />}>#general</MenuTrigger>
    <MwMenuContent align="start">{children}</MwMenuContent>
  </MenuRoot>
)

export const examples = {}

export const coveringExamples = {
  'only mentions': menuWith(<NotificationMenuItems {...items} level="mentions" />),
  muted: menuWith(<NotificationMenuItems {...items} level="all" mutedUntil={Date.now() + 3_600_000} />),
}
