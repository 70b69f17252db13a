import { desktopCapturer, Menu, systemPreferences, type DesktopCapturerSource } from 'electron'

export type PickedScreen =
  | { readonly status: 'picked'; readonly source: DesktopCapturerSource }
  | { readonly status: 'denied' | 'cancelled' }

/** A menu closes before its item is clicked. */
const CLICK_MS = 200

/** What the system says of recording the screen; only macOS asks the person. */
export const screenAccess = (): string =>
  process.platform === 'darwin' ? systemPreferences.getMediaAccessStatus('screen') : 'granted'

/** Lets the person choose a screen or a window from a menu. */
export async function pickScreen(): Promise<PickedScreen> {
  if (['denied', 'restricted'].includes(screenAccess())) return { status: 'denied' }
  const sources = await desktopCapturer
    .getSources({ types: ['screen', 'window'], thumbnailSize: { width: 0, height: 0 } })
    .catch(() => []) // the system doesn't let us see any
  if (sources.length === 0) return { status: 'denied' }

  return new Promise(resolve => {
    const menu = Menu.buildFromTemplate([
      { label: 'Share your screen or a window', enabled: false },
      { type: 'separator' },
      ...sources.map(source => ({ label: source.name, click: () => resolve({ status: 'picked', source }) })),
    ])
    menu.popup({ callback: () => setTimeout(() => resolve({ status: 'cancelled' }), CLICK_MS) })
  })
}
