import { isDeepStrictEqual } from 'node:util'
import { BrowserWindow, powerMonitor } from 'electron'
import { IDLE_MS } from '#src/lib/idle-time.ts'
import type { NewMessageNotice, UnreadRoom } from './cloud/unread-places.ts'
import type { AppContext } from './stores/stores.ts'

export type Unread = ReturnType<typeof createUnread>

/** Shows where something is unread: at the application's icon, in the tray and in the pages. */
export function createUnread() {
  let reported: readonly UnreadRoom[] = []
  let counted: readonly UnreadRoom[] = []

  return {
    /** All but the one that is looked at. */
    unreadRooms: () => counted,
    /** Without new rooms it counts the last ones again, after something else came on screen. */
    updateUnread(context: AppContext, rooms: readonly UnreadRoom[] | null = reported): void {
      reported = rooms ?? []
      const open = openRoom(context)
      const next = reported.filter(({ id }) => id !== open)
      if (isDeepStrictEqual(next, counted)) return
      counted = next
      const mentions = next.filter(({ mention }) => mention).length
      context.badge(mentions || (next.length > 0 ? 'dot' : undefined))
      context.stores.update('shell', state => ({ ...state, unread: next.length }))
      context.menu.refresh()
    },
  }
}

type Message = { readonly title: string; readonly body: string; readonly link: string }

/** Shows a notification unless the person looks at the application, or wants none. */
export function notify(context: AppContext, notice: NewMessageNotice, show: (message: Message) => void): void {
  const { notifications, notificationText } = context.stores.get('settings')
  if (!notifications || isLookedAt(BrowserWindow.getFocusedWindow())) return
  show({ title: notice.title, body: notificationBody(notice, notificationText), link: notice.path })
}

function notificationBody({ author, channel, text }: NewMessageNotice, withText: boolean): string {
  const said = withText ? text : ''
  if (channel === null) return said || 'Sent you a message'
  return said ? `${author} in #${channel}: ${said}` : `New message from ${author} in #${channel}`
}

/** Whether the window has the focus, and somebody is there. */
const isLookedAt = (window: BrowserWindow | null | undefined): boolean =>
  Boolean(window?.isFocused()) && powerMonitor.getSystemIdleTime() * 1000 < IDLE_MS

/** The room that somebody looks at; of a server it doesn't matter which channel is shown. */
function openRoom({ stores, windows }: AppContext): string | undefined {
  if (!isLookedAt(windows.main()?.window)) return undefined
  const [, section, place, chat] = stores.get('shell').path.split('/')
  if (section !== 'channels') return undefined
  return place === 'dms' ? `dm:${chat}` : place
}
