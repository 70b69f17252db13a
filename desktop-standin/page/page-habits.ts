/** What a page leaves to the main process, or asks it first. */
export type Asks = {
  openWindow: (url: string, frameName: string) => void
  allowMedia: (kinds: string[]) => Promise<boolean>
  allowScreen: (video: boolean, audio: boolean) => Promise<boolean>
}

/**
 * Gives a page of an ordinary browser the habits of an application's window: no new windows of its own,
 * and camera, microphone and screen only when the application allows them. Runs as text in the page's world.
 */
export function pageHabits(asks: Asks): void {
  window.open = (url = '', name = '') => {
    asks.openWindow(new URL(url, document.baseURI).href, name)
    return null
  }

  // Without a screen every page believes that it has the focus, and while a test drives it, also that it is visible.
  let focused = true
  let shown = true
  addEventListener('focus', () => (focused = true))
  addEventListener('blur', () => (focused = false))
  addEventListener('standin-visibility', event => {
    shown = (event as CustomEvent<boolean>).detail
    document.dispatchEvent(new Event('visibilitychange'))
  })
  const hasFocus = document.hasFocus.bind(document)
  document.hasFocus = () => focused && hasFocus()
  const visibility = Object.getOwnPropertyDescriptor(Document.prototype, 'visibilityState')
  const isVisible = () => shown && visibility?.get?.call(document) === 'visible'
  Object.defineProperties(document, {
    hidden: { get: () => !isVisible() },
    visibilityState: { get: () => (isVisible() ? 'visible' : 'hidden') },
  })

  const devices = navigator.mediaDevices as MediaDevices | undefined
  if (!devices) return // not a secure page
  const refusal = () => new DOMException('Permission denied', 'NotAllowedError')
  const getUserMedia = devices.getUserMedia.bind(devices)
  devices.getUserMedia = async (wanted = {}) => {
    const kinds = [wanted.audio && 'audio', wanted.video && 'video'].filter(kind => typeof kind === 'string')
    if (!(await asks.allowMedia(kinds))) throw refusal()
    // A screen that the main process let the person pick; this browser knows only its own way to one.
    if (wanted.video && JSON.stringify(wanted.video).includes('"chromeMediaSource":"desktop"')) {
      return getDisplayMedia({ video: true, audio: Boolean(wanted.audio) })
    }
    return getUserMedia(wanted)
  }
  const getDisplayMedia = devices.getDisplayMedia.bind(devices)
  devices.getDisplayMedia = async (wanted = {}) => {
    const { video = true, audio = false } = wanted
    if (!(await asks.allowScreen(Boolean(video), Boolean(audio)))) throw refusal()
    return getDisplayMedia(wanted)
  }
}
