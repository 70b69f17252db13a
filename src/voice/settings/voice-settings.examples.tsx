import { useState } from 'react'
import { defaultPreferences } from '#src/host/preferences/preferences.ts'
import { DeviceSelect } from './device-select.tsx'
import { VoiceSettingsBody } from './voice-settings-body.tsx'
import { VoiceSettingsDialog } from './voice-settings.tsx'

const nothing = () => {}
const devices = (
  <DeviceSelect
    label="Microphone"
    value=""
    onChange={nothing}
    devices={[
      { deviceId: 'a', label: 'Desk microphone' },
      { deviceId: 'b', label: '' },
    ]}
  />
)

function Settings({ start = {}, keybind = '' }) {
  const [prefs, setPrefs] = useState({ ...defaultPreferences, ...start })
  return (
    <div style={{ display: 'grid', gap: 24, maxWidth: 640 }}>
      <VoiceSettingsBody
        prefs={prefs}
        onChange={patch => setPrefs({ ...prefs, ...patch })}
        keybind={keybind}
        onSetKeybind={nothing}
        devices={devices}
      />
    </div>
  )
}

export const examples = {
  'voice activity': <Settings start={{ autoSensitivity: false }} />,
  'push to talk': <Settings start={{ inputMode: 'push-to-talk' }} keybind="Ctrl+Shift+M" />,
  'push to talk without a key': <Settings start={{ inputMode: 'push-to-talk' }} />,
}

export const coveringExamples = {
  dialog: (
    <VoiceSettingsDialog
      open
      onOpenChange={nothing}
      prefs={defaultPreferences}
      onChange={nothing}
      keybind=""
      onSetKeybind={nothing}
      devices={devices}
    />
  ),
}
