import { join } from 'node:path'
import { app } from 'electron'
import { backendTitle, HOME, windowArguments } from './backend.ts'
import { defineMenu, defineTray } from './runtime/menu.ts'
import { start } from './runtime/start.ts'
import { stores, type AppContext } from './stores/stores.ts'
import { contentSecurityPolicy, PAGE_PERMISSIONS } from './windows/main/page-policy.ts'
import { window } from './windows/main/window.ts'

// Chromium reads its switches before the platform is ready.
app.commandLine.appendSwitch('enable-features', 'WebMCP,WebMCPTesting')
if (!app.isPackaged) {
  // A local backend has no HTTP/2, and each followed stream takes one of a host's six connections.
  app.commandLine.appendSwitch('ignore-connections-limit', 'localhost,127.0.0.1')
  // A profile for trying things out must not ask for the person's keychain.
  if (app.commandLine.hasSwitch('user-data-dir')) app.commandLine.appendSwitch('use-mock-keychain')
}

// The right-click menu of every window. Large, and nobody needs it before the first window shows.
void app.whenReady().then(async () => {
  const { default: contextMenu } = await import('electron-context-menu')
  contextMenu({ showInspectElement: false })
})

start({
  main: {},
  windows: { main: window },
  menu: defineMenu<AppContext>({ items: [] }),
  tray: defineTray<AppContext>({
    icon: join(app.getAppPath(), 'public/tray.png'),
    tooltip: backendTitle('harborloom'),
    window: 'main',
    items: [],
  }),
  stores,
  routers: {},
  scheme: 'quorvex',
  windowArguments,
  permissions: PAGE_PERMISSIONS,
  csp: contentSecurityPolicy(HOME),
})
