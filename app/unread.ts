import { isDeepStrictEqual } from 'node:util'
import { BrowserWindow, powerMonitor } from 'electron'
import { IDLE_MS } from '#src/lib/idle-time.ts'
import type { Ring } from '#bridge/shell-state.ts'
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
      const next = withRings(reported, context.stores.get('shell').rings).filter(({ id }) => id !== open)
      if (isDeepStrictEqual(next, counted)) return
      counted = next
      const mentions = next.filter(({ mention }) => mention).length
      context.badge(mentions || (next.length > 0 ? 'dot' : undefined))
      context.stores.update('shell', state => ({ ...state, unread: next.length }))
      context.menu.refresh()
    },
  }
}

/** A chat that rings comes first, and is said to. */
function withRings(rooms: readonly UnreadRoom[], rings: readonly Ring[]): readonly UnreadRoom[] {
  if (rings.length === 0) return rooms
  const ringing = rings.map(ring => ({
    id: `dm:${ring.chatId}`,
    title: `${ring.name} is calling`,
    path: pathOf(ring),
    mention: true,
  }))
  return [...ringing, ...rooms.filter(({ id }) => !ringing.some(room => room.id === id))]
}

const pathOf = ({ chatId }: Ring) => `/channels/dms/${chatId}`

type Message = { readonly title: string; readonly body: string; readonly link: string }

/** Whether to tell of what happens: not while the person looks at the application, or wants no notifications. */
const isToBeTold = ({ stores }: AppContext) =>
  stores.get('settings').notifications && !isLookedAt(BrowserWindow.getFocusedWindow())

/** Tells of each call once, however often it is heard that it rings. */
export function ringNotices(context: AppContext, show: (message: Message) => void) {
  let known: readonly Ring[] = []
  return (rings: readonly Ring[]): void => {
    const isKnown = ({ chatId, at }: Ring) => known.some(ring => ring.chatId === chatId && ring.at === at)
    for (const ring of rings) {
      if (!isKnown(ring) && isToBeTold(context)) show({ title: ring.name, body: 'Incoming call', link: pathOf(ring) })
    }
    known = rings
  }
}

/** Tells of a message. */
export async function notify(context: AppContext, notice: NewMessageNotice, show: (message: Message) => void) {
  if (!isToBeTold(context)) return
  const { notificationText } = context.stores.get('settings')
  const said = notificationText ? await plain(notice.text) : ''
  show({ title: notice.title, body: notificationBody(notice, said), link: notice.path })
}

/** Without its marks, so that what hides stays hidden. One line is no list, whatever it begins with. */
async function plain(text: string): Promise<string> {
  const { previewText } = await import('#src/lib/markdown/plain-text.ts') // no start waits for it
  return previewText(text.replace(/^(\d*)(?=[-+*.)](\s|$))/, '$1\\')) || text
}

function notificationBody({ author, channel }: NewMessageNotice, said: string): string {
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
