import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { SmallButton } from '#design/button/button.tsx'
import { MwTabsList, MwTabsTab, Tabs } from '#design/tabs/tabs.tsx'
import { colorTokens } from '#design/tokens/tokens.stylex.ts'
import { KeyboardKey } from '#design/type/keyboard-key.tsx'
import { Text } from '#design/type/text.tsx'
import { isExploring } from '#src/agent/components/exploring.ts'
import { SettingsGroup } from '#src/forms/setting-rows/settings-group.tsx'
import { SettingsRow, SettingsSliderRow, SettingsSwitchRow } from '#src/forms/setting-rows/settings-rows.tsx'
import type { Preferences } from '#src/host/preferences/preferences.ts'

export type VoiceSettingsProps = {
  readonly prefs: Preferences
  readonly onChange: (patch: Partial<Preferences>) => void
  /** The push-to-talk key as it is shown; empty when there is none. */
  readonly keybind: string
  readonly onSetKeybind: () => void
  /** The choice of devices. */
  readonly devices?: ReactNode
  /** How loud the call's microphone is. */
  readonly meter?: ReactNode
}

const processing = [
  {
    id: 'voice-noise-suppression',
    label: 'Noise suppression',
    hint: 'Filters out steady background noise like fans.',
    field: 'noiseSuppression',
  },
  {
    id: 'voice-enhanced-noise',
    label: 'Enhanced noise suppression',
    hint: 'Also removes typing, clicks and chatter around you.',
    field: 'enhancedNoise',
  },
  {
    id: 'voice-echo-cancellation',
    label: 'Echo cancellation',
    hint: 'Stops others hearing themselves through your speakers.',
    field: 'echoCancellation',
  },
  { id: 'voice-auto-gain', label: 'Automatic gain control', hint: 'Evens out your volume.', field: 'autoGainControl' },
] as const

export function VoiceSettingsBody(props: VoiceSettingsProps) {
  const { prefs, onChange, devices } = props
  return (
    <>
      <SettingsGroup id="voice-devices" title="Devices">
        {devices}
      </SettingsGroup>
      <SettingsGroup id="voice-input-mode" title="Input mode">
        <Tabs
          value={prefs.inputMode}
          onValueChange={mode => {
            // An agent that only looks for something mustn't mute a call.
            if (!isExploring()) onChange({ inputMode: mode === 'push-to-talk' ? mode : 'voice' })
          }}
        >
          <MwTabsList fill aria-label="Input mode">
            <MwTabsTab value="voice">Voice activity</MwTabsTab>
            <MwTabsTab value="push-to-talk">Push to talk</MwTabsTab>
          </MwTabsList>
        </Tabs>
        {prefs.inputMode === 'push-to-talk' ? pushToTalkRows(props) : voiceActivityRows(props)}
      </SettingsGroup>
      <SettingsGroup title="Voice processing">
        {processing.map(({ field, ...row }) => (
          <SettingsSwitchRow
            key={field}
            {...row}
            checked={prefs[field]}
            onCheckedChange={checked => onChange({ [field]: checked })}
          />
        ))}
      </SettingsGroup>
      <SettingsGroup title="Sounds">
        <SettingsSwitchRow
          id="voice-sound-effects"
          label="Sound effects"
          hint="Joining, leaving, mute and deafen."
          checked={prefs.soundEffects}
          onCheckedChange={soundEffects => onChange({ soundEffects })}
        />
        <SettingsSliderRow
          id="voice-sound-volume"
          label="Sound volume"
          value={prefs.soundVolume}
          min={0}
          max={100}
          step={5}
          format={volume => `${volume}%`}
          onCommit={soundVolume => onChange({ soundVolume })}
        />
      </SettingsGroup>
    </>
  )
}

// The group draws a line between its rows, so that these have to be its own children.

const pushToTalkRows = ({ prefs, onChange, keybind, onSetKeybind }: VoiceSettingsProps) => (
  <>
    <SettingsRow label="Keybind" hint="Hold it to talk. Works while harborloom is in the background.">
      {keybind ? <KeyboardKey>{keybind}</KeyboardKey> : <Text {...stylex.props(styles.missing)}>Not set</Text>}
      <SmallButton onClick={onSetKeybind}>{keybind ? 'Change' : 'Set keybind'}</SmallButton>
    </SettingsRow>
    <SettingsSliderRow
      id="voice-release-delay"
      label="Release delay"
      value={prefs.pushToTalkDelay}
      min={0}
      max={1000}
      step={20}
      format={delay => `${delay} ms`}
      onCommit={pushToTalkDelay => onChange({ pushToTalkDelay })}
    />
  </>
)

const voiceActivityRows = ({ prefs, onChange, meter }: VoiceSettingsProps) => (
  <>
    <SettingsSwitchRow
      id="voice-auto-sensitivity"
      label="Automatic sensitivity"
      hint="Follows the noise in your room."
      checked={prefs.autoSensitivity}
      onCheckedChange={autoSensitivity => onChange({ autoSensitivity })}
    />
    {prefs.autoSensitivity ? (
      meter
    ) : (
      <SettingsSliderRow
        id="voice-sensitivity"
        label="Input sensitivity"
        value={prefs.sensitivity}
        min={-100}
        max={0}
        step={1}
        format={decibels}
        onCommit={sensitivity => onChange({ sensitivity })}
      >
        {meter}
      </SettingsSliderRow>
    )}
  </>
)

const decibels = (level: number) => (level < 0 ? `−${-level} dB` : `${level} dB`)

const styles = stylex.create({ missing: { color: colorTokens.textDestructive } })
