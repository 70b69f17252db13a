export type VoiceDevice = 'microphone' | 'camera' | 'screen'

export function desktopOs(): 'mac' | 'windows' | undefined {
  if (/mac/i.test(navigator.userAgent)) return 'mac'
  return /windows/i.test(navigator.userAgent) ? 'windows' : undefined
}

/** The system's page on which a device is allowed. */
export function privacySettingsLink(device: VoiceDevice): string | undefined {
  const os = desktopOs()
  return os && PAGES[os][device]
}

export function openPrivacySettings(device: VoiceDevice): void {
  const link = privacySettingsLink(device)
  if (link) window.open(link, '_blank')
}

const MAC = 'x-apple.systempreferences:com.apple.preference.security?Privacy_'
const WINDOWS = 'ms-settings:privacy-'
const PAGES: Record<'mac' | 'windows', { readonly [Device in VoiceDevice]?: string }> = {
  mac: { microphone: `${MAC}Microphone`, camera: `${MAC}Camera`, screen: `${MAC}ScreenCapture` },
  windows: { microphone: `${WINDOWS}microphone`, camera: `${WINDOWS}webcam` },
}
