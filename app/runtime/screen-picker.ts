import { app, desktopCapturer, Menu, systemPreferences, type DesktopCapturerSource } from 'electron'

export type PickedScreen =
  | { readonly status: 'picked'; readonly source: DesktopCapturerSource }
  | { readonly status: 'denied' | 'cancelled' }

/** A menu closes before its item is clicked. */
const CLICK_MS = 200

/** What the system says of recording the screen; only macOS asks the person. */
export const screenAccess = (): string =>
  process.platform === 'darwin' ? systemPreferences.getMediaAccessStatus('screen') : 'granted'

/** There the system has asked the person already, and tells only of what they chose. */
const isWayland = () =>
  Boolean(process.env.WAYLAND_DISPLAY) && app.commandLine.getSwitchValue('ozone-platform') !== 'x11'

/** Lets the person choose a screen or a window from a menu. */
export async function pickScreen(): Promise<PickedScreen> {
  if (['denied', 'restricted'].includes(screenAccess())) return { status: 'denied' }
  const sources = await desktopCapturer
    .getSources({ types: ['screen', 'window'], thumbnailSize: { width: 0, height: 0 } })
    .catch(() => []) // the system doesn't let us see any
  const [source] = sources
  if (!source) return { status: 'denied' }
  if (sources.length === 1 && isWayland()) return { status: 'picked', source }

  return new Promise(resolve => {
    const menu = Menu.buildFromTemplate([
      { label: 'Share your screen or a window', enabled: false },
      { type: 'separator' },
      ...sources.map(source => ({ label: source.name, click: () => resolve({ status: 'picked', source }) })),
    ])
    menu.popup({ callback: () => setTimeout(() => resolve({ status: 'cancelled' }), CLICK_MS) })
  })
}
