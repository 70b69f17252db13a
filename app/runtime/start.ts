import { join } from 'node:path'
import { app, Menu, protocol } from 'electron'
import { appRouter } from './app-router.ts'
import type { ApplicationDefinition } from './application.ts'
import { showBadge } from './badge.ts'
import { PAGES_FOLDER } from './built-files.ts'
import type { RuntimeContext } from './context.ts'
import { findDeepLink, parseDeepLink, registerScheme } from './deep-links.ts'
import { openJsonFile } from './json-file.ts'
import { loadKeyHook } from './key-hook.ts'
import { createKeys } from './keys.ts'
import { menuTemplate } from './menu-template.ts'
import { servePages } from './page-files.ts'
import { PAGE_SCHEME, SERVES_PAGES } from './page-origin.ts'
import { grantPermissions } from './page-permissions.ts'
import { serveProcedures } from './rpc.ts'
import { openStores, storeService, type StoreTable } from './stores.ts'
import { showTray } from './tray.ts'
import { createWindows, WINDOWS } from './windows.ts'

/** Runs the application. The order matters: much of this has to be done before the platform is ready. */
export function start<Stores extends StoreTable>(definition: ApplicationDefinition<Stores>): void {
  const { main, scheme } = definition
  protocol.registerSchemesAsPrivileged([
    {
      scheme: PAGE_SCHEME,
      privileges: {
        standard: true,
        secure: true,
        supportFetchAPI: true,
        stream: true,
        corsEnabled: true,
        codeCache: true, // else every start compiles the pages' scripts anew
      },
    },
  ])
  main.beforeReady?.({ app, mode: app.isPackaged ? 'production' : 'development' })
  if (!app.requestSingleInstanceLock()) return app.exit(0)

  const settingsFile = (name: string) => openJsonFile(join(app.getPath('userData'), name))
  const windows = createWindows({
    definitions: definition.windows,
    bounds: settingsFile('bounds'),
    arguments: definition.windowArguments ?? [],
    created: created => main.windowCreated?.(created),
  })
  const stores = openStores(definition.stores, settingsFile('stores'), (name, value) => {
    for (const window of WINDOWS) windows.send(window, 'store', name, value)
  })
  const keys = createKeys(loadKeyHook)

  let refreshTray = () => {}
  const context: RuntimeContext<Stores> = {
    app,
    badge: showBadge,
    menu: {
      refresh() {
        Menu.setApplicationMenu(Menu.buildFromTemplate(menuTemplate(definition.menu.items, context)))
        refreshTray()
      },
    },
    windows: { open: windows.open, main: windows.main },
    stores: storeService(stores),
    events: { emit: (channel, data, { window }) => void windows.send(window, 'event', channel, data) },
    keys,
  }

  const storeNames = Object.keys(definition.stores)
  const own = { app: appRouter({ windows, stores, storeNames, keys }) }
  serveProcedures({ ...definition.routers, ...own }, windows, context.stores)

  let isReady = false
  let isEnding = false
  /** The last link that waits for the window. */
  let pendingLink = findDeepLink(process.argv, scheme)
  async function openLink(url: URL | undefined) {
    if (isEnding) {
      const others = process.argv.slice(1).filter(argument => !parseDeepLink(argument, scheme))
      return app.relaunch({ args: url ? [...others, url.href] : others })
    }
    if (!isReady) {
      pendingLink = url ?? pendingLink
      return
    }
    const isOpen = windows.main() !== undefined
    if (url) pendingLink = isOpen ? undefined : url
    const opening = windows.open('main')
    if (!isOpen) {
      await opening
      // The person may have followed another link since, or closed the window.
      if (url !== pendingLink || !windows.main()) return
      pendingLink = undefined
    }
    if (url) main.link?.({ url })
  }
  app.on('open-url', (event, text) => {
    event.preventDefault()
    const url = parseDeepLink(text, scheme)
    if (url) void openLink(url)
  })
  app.on('second-instance', (_event, commandLine) => void openLink(findDeepLink(commandLine, scheme)))
  registerScheme(scheme)

  quitInOrder(async () => {
    isEnding = true
    await main.dispose?.()
  })
  app.on('activate', () => {
    if (isEnding) return void openLink(undefined)
    main.activate?.()
    if (isReady && !windows.main()) void windows.open('main')
  })

  void app.whenReady().then(async () => {
    stores.load()
    if (SERVES_PAGES) protocol.handle(PAGE_SCHEME, servePages({ ...definition, folder: PAGES_FOLDER }))
    grantPermissions(definition.permissions)

    isReady = true
    context.menu.refresh()
    main.ready?.(context)
    refreshTray = showTray(definition.tray, context)
    context.menu.refresh()

    await windows.open('main')
    if (pendingLink && !isEnding) await openLink(pendingLink)
  })
}

/** Holds the first request to quit until everything that the application started has ended. */
function quitInOrder(dispose: () => Promise<void>): void {
  app.on('window-all-closed', () => {}) // without a listener the application would quit
  app.once('before-quit', event => {
    event.preventDefault()
    void dispose().finally(() => setImmediate(() => app.quit()))
  })
}
