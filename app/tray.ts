import { join } from 'node:path'
import { app } from 'electron'
import type { UnreadRoom } from './cloud/unread-places.ts'
import { backendLabel, backendMark } from './backend.ts'
import { ask, show, showPath } from './desktop.ts'
import { isInCall, voiceItems, voiceOf } from './menu.ts'
import { defineTray, type Item } from './runtime/menu.ts'
import type { AppContext } from './stores/stores.ts'

/** So many unread rooms fit into the menu. */
const ROWS = 8

/** The icon beside the clock: what is unread and the voice call, without a window. */
export const applicationTray = (unreadRooms: () => readonly UnreadRoom[]) =>
  defineTray<AppContext>({
    icon: join(
      app.isPackaged ? process.resourcesPath : join(app.getAppPath(), 'public'),
      process.platform === 'darwin' ? 'trayTemplate.png' : 'tray.png',
    ),
    tooltip({ stores }) {
      const { unread } = stores.get('shell')
      const backend = app.isPackaged ? '' : ` (${backendLabel})`
      return `harborloom${backend}${unread > 0 ? `: ${unread} unread` : ''}`
    },
    title: ({ stores }) =>
      [app.isPackaged ? '' : backendMark, stores.get('shell').unread || ''].filter(Boolean).join(' '),
    window: 'main',
    items: [
      { label: 'Open harborloom', run: show },
      { separator: true },
      { label: 'Unread', enabled: false, visible: () => unreadRooms().length > 0 },
      ...Array.from({ length: ROWS }, (_, row): Item<AppContext> => ({
        label: () => unreadRooms()[row]?.title ?? '',
        visible: () => row < unreadRooms().length,
        run: context => showPath(context, unreadRooms()[row]?.path ?? ''),
      })),
      { label: context => `Voice: ${voiceOf(context)?.channel ?? ''}`, enabled: false, visible: isInCall },
      ...voiceItems.map((item): Item<AppContext> => ({ ...item, visible: isInCall })),
      { separator: true },
      { label: 'Settings…', run: context => ask(context, { type: 'settings', page: 'profile' }) },
      { label: 'Quit harborloom', run: () => app.quit() },
    ],
  })
