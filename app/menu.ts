import { dialog, webContents } from 'electron'
import type { Command } from '#bridge/command.ts'
import { BACKENDS, isBackendName } from './backend-choice.ts'
import { backendName, switchBackend } from './backend.ts'
import { ask, send, showPath } from './desktop.ts'
import { CALL_SHORTCUTS, type CallShortcut } from './global-shortcuts.ts'
import { defineMenu, type Action, type Changing, type MenuItem } from './runtime/menu.ts'
import type { DesktopSession } from './session.ts'
import type { AppContext } from './stores/stores.ts'

type AppItem = Action<AppContext> & MenuItem<AppContext>

type LeavingSession = Pick<DesktopSession, 'signOut' | 'signedInAccount'>

/** The application's part of the menu bar. Most items leave their work to the page of the main window. */
export const applicationMenu = (session: LeavingSession) =>
  defineMenu<AppContext>({
    items: [
      asking('App', 'Settings…', { type: 'settings', page: 'profile' }, 'CmdOrCtrl+,'),
      asking('App', 'Server Settings…', { type: 'settings', page: 'server' }, 'CmdOrCtrl+Shift+,'),
      { menu: 'App', label: 'Sign Out', run: context => signOut(context, session) },

      editing('Undo', 'undo', 'CmdOrCtrl+Z'),
      editing('Redo', 'redo', process.platform === 'win32' ? 'Ctrl+Y' : 'Shift+CmdOrCtrl+Z'),

      { menu: 'View', label: 'Back', accelerator: 'CmdOrCtrl+[', run: context => historyOf(context)?.goBack() },
      { menu: 'View', label: 'Forward', accelerator: 'CmdOrCtrl+]', run: context => historyOf(context)?.goForward() },
      {
        menu: 'View',
        label: 'Agent Activity',
        accelerator: 'CmdOrCtrl+Alt+D',
        run: context => showPath(context, '/dev'),
      },
      ...Object.keys(BACKENDS)
        .filter(isBackendName)
        .map((name): AppItem => ({
          menu: 'View',
          label: `Backend: ${BACKENDS[name].label}`,
          checked: name === backendName,
          visible: ({ app }) => !app.isPackaged,
          run: () => switchBackend(name),
        })),

      pressing('Quick Switcher…', { key: 'k', mod: true }, 'CmdOrCtrl+K'),
      pressing('Search…', { key: 'f', mod: true }, 'CmdOrCtrl+F'),
      { menu: 'Go', separator: true },
      pressing('Previous Channel', { key: 'ArrowUp', alt: true }, 'Alt+Up'),
      pressing('Next Channel', { key: 'ArrowDown', alt: true }, 'Alt+Down'),
      pressing('Previous Unread', { key: 'ArrowUp', alt: true, shift: true }, 'Alt+Shift+Up'),
      pressing('Next Unread', { key: 'ArrowDown', alt: true, shift: true }, 'Alt+Shift+Down'),

      ...voiceItems.map((item): AppItem => ({ ...item, menu: 'Voice' })),
      { menu: 'Voice', separator: true },
      asking('Voice', 'Voice Settings…', { type: 'voice-settings' }),
      asking('Voice', 'Shortcuts…', { type: 'settings', page: 'shortcuts' }),
    ],
  })

export const voiceOf = ({ stores }: AppContext) => stores.get('shell').voice
export const isInCall = (context: AppContext): boolean => voiceOf(context) !== null

const calling = (label: Changing<string, AppContext>, shortcut: CallShortcut): Action<AppContext> => ({
  label,
  accelerator: ({ stores }) => stores.get('settings')[shortcut] || undefined,
  enabled: isInCall,
  run: context => send(context, { type: CALL_SHORTCUTS[shortcut] }),
})

/** What controls a voice call, in the menu bar and in the tray. */
export const voiceItems: readonly Action<AppContext>[] = [
  calling(context => (voiceOf(context)?.muted ? 'Unmute' : 'Mute'), 'muteShortcut'),
  calling(context => (voiceOf(context)?.deafened ? 'Undeafen' : 'Deafen'), 'deafenShortcut'),
  calling('Camera', 'cameraShortcut'),
  calling('Disconnect', 'disconnectShortcut'),
]

const asking = (menu: string, label: string, command: Command, accelerator?: string): AppItem => ({
  menu,
  label,
  accelerator,
  run: context => ask(context, command),
})

type KeyPress = Omit<Extract<Command, { type: 'key' }>, 'type'>

/** The shortcut is only shown: the page has it itself. */
const pressing = (label: string, press: KeyPress, accelerator: string): AppItem => ({
  ...asking('Go', label, { type: 'key', ...press }, accelerator),
  registerAccelerator: false,
})

/** The page has the shortcut itself. */
const editing = (label: string, type: 'undo' | 'redo', accelerator: string): AppItem => ({
  menu: 'Edit',
  label,
  accelerator,
  registerAccelerator: false,
  run(context) {
    const page = context.windows.main()?.window.webContents
    const focused = webContents.getFocusedWebContents()
    if (!focused && process.platform === 'darwin') return // one of the system's dialogs has the focus
    // Developer tools and framed pages have steps of their own.
    if (focused && (focused !== page || focused.focusedFrame !== focused.mainFrame)) focused[type]()
    else send(context, { type })
  },
})

const historyOf = ({ windows }: AppContext) => windows.main()?.window.webContents.navigationHistory

async function signOut(context: AppContext, session: LeavingSession): Promise<void> {
  try {
    const account = await session.signedInAccount()
    // A guest can't sign in again, so the page asks first.
    if (account && !account.email) return await ask(context, { type: 'guest-sign-out' })
    await session.signOut()
  } catch {
    await dialog.showMessageBox({
      type: 'warning',
      message: "Couldn't sign out",
      detail: "harborloom can't be reached. Check your connection and try again.",
    })
    return
  }
  send(context, { type: 'signed-out' })
}
