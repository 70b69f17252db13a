import { BrowserWindow } from 'electron'
import { openAppLink } from './app-link.ts'
import { HOME } from './backend.ts'
import { open, show } from './desktop.ts'
import { prepareDevelopment } from './development.ts'
import { firstLaunchInvite, invitePath } from './first-invite.ts'
import type { RendererUpdates } from './renderer-updates.ts'
import { defineMain } from './runtime/application.ts'
import { isAppUrl } from './runtime/page-origin.ts'
import { startServices } from './services.ts'
import type { DesktopSession } from './session.ts'
import { installAuth } from './session/request-hooks.ts'
import type { Shell } from './shell.ts'
import type { AppContext } from './stores/stores.ts'
import type { Unread } from './unread.ts'
import type { AppUpdates } from './updates.ts'
import { tendMainWindow } from './windows/main/main-window.ts'

type Parts = {
  readonly session: DesktopSession
  readonly shell: Shell
  readonly unread: Unread
  readonly updates: AppUpdates & RendererUpdates
}

/** What the application does in the life of its process. */
export function createMain(parts: Parts) {
  const { session, shell, unread, updates } = parts
  let context: AppContext | undefined
  let isQuitting = false
  let stopServices = () => {}
  const markQuitting = () => void (isQuitting = true)

  return defineMain<AppContext>({
    beforeReady({ app, mode }) {
      if (mode === 'development') prepareDevelopment(app)
      app.on('before-quit', markQuitting)
    },

    ready(given) {
      context = given
      shell.attach(given)
      const { updateChannel } = given.stores.get('settings')
      updates.startRendererUpdates(updateChannel, () => given.windows.main()?.window.webContents.reload())
      updates.checkForUpdates(markQuitting, updateChannel)
      void firstLaunchInvite(HOME).then(code => code && open(given, invitePath(code)))
      installAuth(HOME, session, isAppUrl)
      stopServices = startServices(given, parts)
    },

    windowCreated(created) {
      const given = context
      if (!given) return
      tendMainWindow(created, {
        settings: () => given.stores.get('settings'),
        shell,
        pages: updates,
        isQuitting: () => isQuitting,
        recount: () => unread.updateUnread(given),
        openLink: text => void openAppLink(given, session, text),
      })
    },

    link: ({ url }) => void (context && openAppLink(context, session, url.href)),
    activate: () => void (context && show(context)),

    async dispose() {
      stopServices()
      // A page says nothing more once its window is destroyed, and the network ends with the application.
      await shell.sayGoodbye('page')
      for (const window of BrowserWindow.getAllWindows()) if (!window.isVisible()) window.destroy()
    },
  })
}
