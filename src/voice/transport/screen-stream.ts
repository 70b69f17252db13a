import { isMac, isWindows } from '#src/host/platform.ts'

const MAX_FRAME_RATE = 30

/** Lets the person pick what they share, and opens it. */
export async function pickScreenStream(): Promise<MediaStream> {
  const pick = globalThis.getDisplayMediaSource
  // The desktop's own way would share all that Windows plays, and everybody would hear themselves.
  if (!pick || isWindows) {
    const audio = { restrictOwnAudio: true } as MediaTrackConstraints // newer than TypeScript's list
    const video = { frameRate: { ideal: MAX_FRAME_RATE } }
    return navigator.mediaDevices.getDisplayMedia({ video, audio }).catch((error: Error) => {
      // So Electron tells that the person chose nothing.
      throw pick && error.name === 'AbortError' ? new DOMException('Permission denied', 'NotAllowedError') : error
    })
  }
  const [source] = await pick()
  if (!source) throw new DOMException('Permission denied', 'NotAllowedError')
  const video = desktopCapture({ chromeMediaSourceId: source.id, maxFrameRate: MAX_FRAME_RATE })
  if (!isMac) {
    const withSound = navigator.mediaDevices.getUserMedia({ video, audio: desktopCapture({}) })
    const stream = await withSound.catch(() => undefined) // the picture alone may still open
    if (stream) return stream
  }
  return navigator.mediaDevices.getUserMedia({ video })
}

/** Chromium's own way to name what the desktop application has let the person pick. */
const desktopCapture = (source: object) =>
  ({ mandatory: { chromeMediaSource: 'desktop', ...source } }) as MediaTrackConstraints
