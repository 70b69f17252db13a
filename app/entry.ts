import { app, net } from 'electron'
import { LINK_SCHEME } from './app-link.ts'
import { HOME, windowArguments } from './backend.ts'
import { createMain } from './main.ts'
import { applicationMenu } from './menu.ts'
import { createRendererUpdates } from './renderer-updates.ts'
import { createRouters } from './rpc/routers.ts'
import { start } from './runtime/start.ts'
import { createSession } from './session.ts'
import { createShell } from './shell.ts'
import { stores } from './stores/stores.ts'
import { startTelemetry } from './telemetry.ts'
import { applicationTray } from './tray.ts'
import { createUnread } from './unread.ts'
import { createAppUpdates } from './updates.ts'
import { contentSecurityPolicy, PAGE_PERMISSIONS } from './windows/main/page-policy.ts'
import { PREVIEW_HOST, previewDocument } from './windows/main/preview-host.ts'
import { window } from './windows/main/window.ts'

// Chromium reads its switches before the platform is ready. Without the last of these a framed page could take the focus by
// itself, and with it what the person types.
app.commandLine.appendSwitch('enable-features', 'WebMCP,WebMCPTesting,BlockingFocusWithoutUserActivation')
// A window that was closed to the tray must go on hearing who calls, not only once a minute.
const unwanted = ['IntensiveWakeUpThrottling']
// Nor may pages be kept from a developer's backend, which is on the same machine.
if (!app.isPackaged) unwanted.push('LocalNetworkAccessChecks', 'LocalNetworkAccessChecksWebSockets')
app.commandLine.appendSwitch('disable-features', unwanted.join(','))
// Else what people write may take a minute to reach the disk.
app.commandLine.appendSwitch('enable-aggressive-domstorage-flushing')
// Each followed stream takes a connection, and without HTTP/2 a host has only six. A local backend doesn't speak it, nor do
// the gateways through which many companies lead everything.
app.commandLine.appendSwitch('ignore-connections-limit', new URL(HOME).hostname)
// A profile for trying things out must not ask for the person's keychain.
if (!app.isPackaged && app.commandLine.hasSwitch('user-data-dir')) app.commandLine.appendSwitch('use-mock-keychain')

// The right-click menu of every window. Large, and nobody needs it before the first window shows.
void app.whenReady().then(async () => {
  const { default: contextMenu } = await import('electron-context-menu')
  contextMenu({ showInspectElement: false })
})

// The way that pages take, through the system's proxy, but without their cookies: those may be somebody else's.
globalThis.fetch = (address, request) =>
  net.fetch(address instanceof URL ? address.href : address, { ...request, credentials: 'omit', cache: 'no-store' })

const shell = createShell(HOME)
const session = createSession(HOME, () => shell.sayGoodbye('session'))
const unread = createUnread()
const updates = { ...createAppUpdates(HOME, shell), ...createRendererUpdates(HOME, shell) }

start({
  main: createMain({ session, shell, unread, updates }),
  windows: { main: window },
  menu: applicationMenu(session),
  tray: applicationTray(unread.unreadRooms),
  stores,
  routers: createRouters({ session, updates, shell }),
  scheme: LINK_SCHEME,
  windowArguments,
  resolveRendererFile: updates.resolveRendererFile,
  // A developer's backend is on the same machine, which pages may reach only by leave.
  permissions: app.isPackaged ? PAGE_PERMISSIONS : [...PAGE_PERMISSIONS, 'loopback-network', 'local-network'],
  csp: contentSecurityPolicy(HOME),
  otherHosts: { [PREVIEW_HOST]: previewDocument },
})
startTelemetry()
