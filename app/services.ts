import { hostname } from 'node:os'
import { powerMonitor } from 'electron'
import { doubtConnections } from '#live/try-again.ts'
import { startDesktopShell } from '../shells/desktop/main/start.ts'
import { HOME } from './backend.ts'
import { connectCloud } from './cloud.ts'
import { send, showPath } from './desktop.ts'
import { createDiscordPresence, DISCORD_CLIENT_ID } from './discord-presence.ts'
import { serverInvite } from './discord-presence/server-invite.ts'
import { followStores } from './follow-stores.ts'
import type { RendererUpdates } from './renderer-updates.ts'
import { PAGE_ORIGIN } from './runtime/page-origin.ts'
import type { DesktopSession } from './session.ts'
import type { AppContext } from './stores/stores.ts'
import { notify, ringNotices, type Unread } from './unread.ts'
import type { AppUpdates } from './updates.ts'

type Parts = {
  readonly session: DesktopSession
  readonly unread: Unread
  readonly updates: Pick<AppUpdates, 'setUpdateChannel'> & Pick<RendererUpdates, 'setRendererChannel'>
}

/** Starts what runs beside the windows, and goes on without one. Gives the function that ends it. */
export function startServices(context: AppContext, { session, unread, updates }: Parts): () => void {
  const desktop = startDesktopShell({
    origin: PAGE_ORIGIN,
    openLink: path => void showPath(context, path),
    computer: {
      baseUrl: HOME,
      account: session.account,
      token: () => session.token(),
      deviceId: () => session.deviceId(),
      name: () => hostname().replace(/\.local$/, ''),
    },
  })
  const cloud = connectCloud({
    backend: HOME,
    session,
    onUnread: rooms => unread.updateUnread(context, rooms),
    onNew: notice => void notify(context, notice, desktop.notify),
  })
  /** Nothing of somebody else's stays in sight, and "Back" doesn't lead through their places. */
  const forgetPerson = () => {
    desktop.closeNotices()
    context.windows.main()?.window.webContents.navigationHistory.clear()
    context.stores.update('shell', state => ({ ...state, canGoBack: false, canGoForward: false }))
  }
  session.account.on('change', forgetPerson)
  const discord = createDiscordPresence({
    clientId: DISCORD_CLIENT_ID,
    backend: HOME,
    inviteFor: id => serverInvite(HOME, session, id),
  })
  const stopFollowing = followStores(context, {
    setChannel(channel) {
      updates.setUpdateChannel(channel)
      updates.setRendererChannel(channel)
    },
    recount: () => unread.updateUnread(context),
    tellRings: ringNotices(context, desktop.notify),
    discord,
  })
  /** Connections die in a sleep, and neither end is told. */
  const wake = () => {
    doubtConnections()
    send(context, { type: 'woke' })
  }
  powerMonitor.on('resume', wake)
  return () => {
    powerMonitor.off('resume', wake)
    session.account.off('change', forgetPerson)
    stopFollowing()
    cloud.close()
    desktop.stop()
    discord.stop()
  }
}
