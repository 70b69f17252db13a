import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { getScreenAccess } from '#src/host/host.ts'
import type { CallStore } from './call-state.ts'
import { desktopOs } from './privacy-settings.ts'
import { showScreenBlocked, startScreenShare } from './start-screen-share.ts'
import { showVoiceProblem } from './voice-problem.ts'

export async function toggleCamera(store: CallStore): Promise<void> {
  const { meeting } = store.get()
  if (!meeting) return
  try {
    await meeting.setCamera(!meeting.self.videoEnabled)
  } catch (error) {
    const retry = () => void toggleCamera(store)
    showVoiceProblem("Couldn't turn on your camera", error, { device: 'camera', retry })
  }
}

export async function toggleShare(store: CallStore): Promise<void> {
  const { meeting, openingShare } = store.get()
  if (!meeting || openingShare) {
    return console.info('Screen share press skipped', { reason: meeting ? 'already opening' : 'not connected' })
  }
  if (meeting.self.screenShareEnabled) return meeting.setShare(false)
  const retry = () => void toggleShare(store)
  const title = "Couldn't share your screen"
  await startScreenShare(meeting.self, {
    access: getScreenAccess,
    mac: desktopOs() === 'mac',
    now: () => performance.now(),
    opening: isOpening => store.set({ openingShare: isOpening }),
    blocked: showScreenBlocked,
    failed(error) {
      if (error) return showVoiceProblem(title, error, { device: 'screen', retry })
      const description = 'Try again. If it keeps happening, restart harborloom.'
      defaultToaster.error({ title, description, action: { label: 'Retry', onAction: retry } })
    },
    log: (message, details) => console.warn(message, details),
  })
}
