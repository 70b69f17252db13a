import { lateScreen } from '#design/states/late-screen.tsx'

// The menus' code comes after the first picture. Until then rows and titles do without.

export const ContextMenu = lateScreen(async () => (await import('./context-menu.tsx')).ContextMenu)
export const MoveItems = lateScreen(async () => (await import('./move-items.tsx')).MoveItems)
export const ChannelMenu = lateScreen(async () => (await import('./channel-menu.tsx')).ChannelMenu)
export const DirectChatMenu = lateScreen(async () => (await import('./direct-chat-menu.tsx')).DirectChatMenu)
export const NotificationMenu = lateScreen(
  async () => (await import('#src/places/unread/notification-menu.tsx')).NotificationMenu,
)
export const TitleMenu = lateScreen(async () => (await import('../sidebar/title-menu.tsx')).TitleMenu)
export const ServerMenu = lateScreen(async () => (await import('../sidebar/server-menu.tsx')).ServerMenu)
export const ServerSwitchItems = lateScreen(
  async () => (await import('../sidebar/server-switch-items.tsx')).ServerSwitchItems,
)
export const AccountMenu = lateScreen(async () => (await import('../sidebar/account-menu.tsx')).AccountMenu)
export const StatusMenu = lateScreen(async () => (await import('../sidebar/status-menu.tsx')).StatusMenu)

const menus = [
  ContextMenu,
  MoveItems,
  ChannelMenu,
  DirectChatMenu,
  NotificationMenu,
  TitleMenu,
  ServerMenu,
  ServerSwitchItems,
  AccountMenu,
  StatusMenu,
]

/** Else a menu would open empty the first time. */
export function fetchMenus(): void {
  for (const menu of menus) void menu.preload()
}
