import { Notification } from 'electron'

/** Linux reads the text as markup. */
const asShown = (text: string) =>
  process.platform === 'linux' ? text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;') : text

type Shown = { readonly title: string; readonly body: string; readonly onClick: () => void }

/** Holds the notifications that are shown: one that is collected as garbage no longer hears its click. */
const shown = new Set<Notification>()

/** The system's notifications; ours make no sound. */
export const notifications = {
  get supported(): boolean {
    return Notification.isSupported()
  },

  show({ title, body, onClick }: Shown): void {
    const notification = new Notification({ title, body: asShown(body), silent: true })
    const forget = () => shown.delete(notification)
    notification.once('click', () => {
      forget()
      onClick()
    })
    notification.once('close', forget)
    notification.once('failed', (_event, error) => {
      forget()
      console.error(`[harborloom] notification failed: ${error}`)
    })
    shown.add(notification)
    notification.show()
  },

  /** They were meant for whoever was signed in. */
  closeAll(): void {
    for (const notification of Array.from(shown)) notification.close()
  },
}
