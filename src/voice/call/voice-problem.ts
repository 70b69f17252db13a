import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { RpcError } from '#src/backend/backend.ts'
import { openVoiceSettings } from '#src/host/voice-settings.ts'
import { errorText } from '#src/lib/error-text.ts'
import { VoiceJoinError } from '../transport/voice-join-error.ts'
import { desktopOs, openPrivacySettings, privacySettingsLink, type VoiceDevice } from './privacy-settings.ts'

/** Why a call or a device doesn't work, and what would help. */
export type VoiceProblem = {
  readonly title: string
  readonly description?: string
  readonly fix?: 'voice-settings' | 'system-settings'
  readonly device?: VoiceDevice
}

export function deviceProblem(error: unknown, device: VoiceDevice): VoiceProblem | undefined {
  const words = device === 'screen' ? 'your screen' : `your ${device}`
  switch (error instanceof Error && error.name) {
    case 'NotAllowedError':
    case 'SecurityError':
      return {
        title: `harborloom can't use ${words}`,
        description: `Allow harborloom ${PRIVACY_PLACES[desktopOs() ?? 'other']}, then try again.`,
        ...(privacySettingsLink(device) && { fix: 'system-settings' }),
        device,
      }
    case 'NotFoundError':
    case 'OverconstrainedError':
      if (device === 'screen') return undefined
      return {
        title: `No ${device} found`,
        description: `Plug one in, or pick another ${device} in Voice settings.`,
        fix: 'voice-settings',
        device,
      }
    case 'NotReadableError':
    case 'AbortError':
      return {
        title: `Y${words.slice(1)} is busy`,
        description: 'Another app may be using it. Close that app and try again.',
        device,
      }
    default:
      return undefined
  }
}

const PRIVACY_PLACES = {
  mac: 'under Privacy & Security in System Settings',
  windows: 'under Privacy & security in Settings',
  other: "in your system's privacy settings",
}

export function voiceProblem(title: string, error: unknown, device?: VoiceDevice): VoiceProblem {
  const speaksToPeople = error instanceof RpcError || error instanceof VoiceJoinError
  if (!speaksToPeople) console.error(`[voice] ${title}`, error)
  const known = device && deviceProblem(error, device)
  if (known) return known
  return speaksToPeople
    ? { title: errorText(error, title) }
    : { title, description: 'Check your connection and try again.' }
}

/** The button that helps with the problem. */
export function problemAction({ fix, device }: VoiceProblem, retry?: () => void, label = 'Retry') {
  if (fix === 'voice-settings') return { label: 'Voice settings', onAction: openVoiceSettings }
  if (fix === 'system-settings' && device) {
    return { label: 'Open settings', onAction: () => openPrivacySettings(device) }
  }
  return retry && { label, onAction: retry }
}

type Shown = { readonly device?: VoiceDevice; readonly retry?: () => void }

export function showVoiceProblem(title: string, error: unknown, { device, retry }: Shown = {}): void {
  const problem = voiceProblem(title, error, device)
  const { description } = problem
  defaultToaster.error({ title: problem.title, description, action: problemAction(problem, retry) })
}
