import type { Notification } from './system/notification.ts'
import type { Tray } from './system/tray.ts'

type MessageBox = { readonly message: string; readonly detail?: string; readonly buttons: readonly string[] }

/** What lies around the windows: a test sets the first half, the application the second. */
export const desktop = {
  idleSeconds: 0,
  dark: false,
  /** Shortcuts that other programs hold. */
  taken: [] as readonly string[],
  /** What the system says of the camera, the microphone and the screen. */
  access: 'granted' as ReturnType<Electron.SystemPreferences['getMediaAccessStatus']>,
  sources: [
    { id: 'screen:1:0', name: 'Entire screen' },
    { id: 'window:1:0', name: 'Notes' },
  ] as readonly { readonly id: string; readonly name: string }[],
  /** The button that the next message box is answered with, else its default. */
  answer: undefined as number | undefined,

  badge: 0,
  openAtLogin: false,
  schemes: [] as string[],
  links: [] as string[],
  messageBoxes: [] as MessageBox[],
  notifications: [] as Notification[],
  tray: undefined as Tray | undefined,
  feed: undefined as string | undefined,
}
