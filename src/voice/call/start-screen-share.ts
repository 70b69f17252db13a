import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import type { SfuSelf } from '../transport/sfu-self.ts'
import { desktopOs, openPrivacySettings, privacySettingsLink } from './privacy-settings.ts'

/** A refusal that comes faster isn't the person's: nobody closes a picker so soon. */
const PICKER_MS = 500

type ShareFailure = {
  readonly error: unknown
  /** Whether the system lets the application record the screen. */
  readonly access: string
  readonly elapsedMs: number
  readonly isMac: boolean
}

export function classifyShareFailure({ error, access, elapsedMs, isMac }: ShareFailure) {
  if (access === 'denied' || access === 'restricted') return 'blocked'
  if (!(error instanceof Error) || error.name !== 'NotAllowedError') return 'failed'
  if (error.message === 'Permission denied by system') return 'blocked'
  if (elapsedMs >= PICKER_MS) return 'cancelled'
  return isMac && access !== 'granted' ? 'blocked' : 'failed'
}

type ShareSteps = {
  readonly access: () => Promise<string>
  readonly mac: boolean
  /** A clock in milliseconds. */
  readonly now: () => number
  readonly opening: (isOpening: boolean) => void
  readonly blocked: () => void
  readonly failed: (error: unknown) => void
  readonly log: (message: string, details: object) => void
}

/** Shares the screen, and tells apart why that doesn't begin. */
export async function startScreenShare(
  self: Pick<SfuSelf, 'enableScreenShare' | 'screenShareEnabled'>,
  { access: askAccess, mac, now, opening, blocked, failed, log }: ShareSteps,
): Promise<'shared' | ReturnType<typeof classifyShareFailure>> {
  const pressed = now()
  opening(true)
  let error: unknown
  try {
    await self.enableScreenShare()
  } catch (thrown) {
    error = thrown
  } finally {
    opening(false)
  }
  if (self.screenShareEnabled) return 'shared'

  const elapsedMs = now() - pressed
  const access = await askAccess()
  const outcome = classifyShareFailure({ error, access, elapsedMs, isMac: mac })
  log("Screen share didn't start", { outcome, error, access, ms: Math.round(elapsedMs) })
  if (outcome === 'blocked') blocked()
  if (outcome === 'failed') failed(error)
  return outcome
}

export function showScreenBlocked(): void {
  const open = { label: 'Open settings', onAction: () => openPrivacySettings('screen') }
  defaultToaster.error({
    id: 'screen-blocked',
    title: "harborloom can't see your screen yet",
    description:
      desktopOs() === 'mac'
        ? 'Turn on harborloom under Screen & System Audio Recording in Privacy & Security, then share again. macOS may ask you to restart harborloom.'
        : "Allow harborloom to record your screen in your system's privacy settings, then share again.",
    duration: 12_000,
    action: privacySettingsLink('screen') === undefined ? undefined : open,
  })
}
