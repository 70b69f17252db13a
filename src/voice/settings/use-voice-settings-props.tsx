import type { ComponentProps } from 'react'
import { acceleratorText } from '#src/host/keys/accelerators.ts'
import { isMac } from '#src/host/platform.ts'
import { type Preferences, savePreferences, usePreferences } from '#src/host/preferences/preferences.ts'
import { openPushToTalkSettings } from '#src/host/voice-settings.ts'
import { playVoiceSound } from '../audio/voice-sounds.ts'
import { DeviceSettings } from './device-settings.tsx'
import { GateMeter } from './mic-level-meter.tsx'
import type { VoiceSettingsProps } from './voice-settings-body.tsx'

/** What the settings show and change. The devices open the microphone, so they are there only when they are seen. */
export function useVoiceSettingsProps(
  voice: ComponentProps<typeof GateMeter>['voice'],
  showsDevices: boolean,
): VoiceSettingsProps {
  const prefs = usePreferences()
  const { inputDevice, outputDevice, pushToTalkShortcut } = prefs
  return {
    prefs,
    onChange,
    keybind: acceleratorText(pushToTalkShortcut, isMac),
    onSetKeybind: openPushToTalkSettings,
    devices: showsDevices && <DeviceSettings input={inputDevice} output={outputDevice} onChange={savePreferences} />,
    meter: <GateMeter voice={voice} />,
  }
}

function onChange(patch: Partial<Preferences>): void {
  savePreferences(patch)
  if (patch.soundVolume !== undefined) playVoiceSound('join', patch.soundVolume)
}
