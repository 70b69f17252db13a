import { useState } from 'react'
import { SettingsGroup } from './settings-group.tsx'
import { SettingsImageRow } from './settings-image-row.tsx'
import {
  SettingsActionRow,
  SettingsChoiceRow,
  SettingsHoldRow,
  SettingsShortcutRow,
  SettingsSliderRow,
  SettingsSwitchRow,
  SettingsTextField,
} from './settings-rows.tsx'

const nothing = () => {}
const PICTURE = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 4 1"><rect width="4" height="1" fill="teal"/></svg>')}`
const modes = [
  { value: 'voice', label: 'Voice activity' },
  { value: 'push-to-talk', label: 'Push to talk' },
] as const

function Voice() {
  const [mode, setMode] = useState<'voice' | 'push-to-talk'>('voice')
  const [isOn, setOn] = useState(true)
  return (
    <SettingsGroup id="voice" title="Voice" description="Saved on this computer.">
      <SettingsChoiceRow id="mode" label="Input mode" value={mode} options={modes} onValueChange={setMode} />
      <>
        <SettingsSwitchRow
          id="noise"
          label="Noise suppression"
          hint="Filters out steady background noise like fans."
          checked={isOn}
          onCheckedChange={setOn}
        />
        {mode === 'push-to-talk' && (
          <SettingsShortcutRow id="key" label="Push to talk" keys={['Ctrl', 'Shift', 'M']} onKeyDown={nothing} />
        )}
      </>
      <SettingsSliderRow
        id="volume"
        label="Sound volume"
        value={60}
        min={0}
        max={100}
        step={5}
        format={value => `${value}%`}
        onCommit={nothing}
      />
    </SettingsGroup>
  )
}

const image = { onPick: nothing, onRemove: nothing }

export const examples = {
  'a group of settings': Voice,
  'a server': (
    <SettingsGroup title="Server">
      <SettingsTextField
        id="name"
        label="Name"
        hint="Everybody sees it."
        value="Tidepool"
        place="example-name"
        onSave={async () => true}
      />
      <SettingsImageRow {...image} label="Server icon" hint="A square one looks best." url={PICTURE} />
      <SettingsImageRow {...image} label="Banner" url={PICTURE} wide />
      <SettingsImageRow {...image} label="Invite picture" wide />
      <SettingsShortcutRow id="shortcut" label="Shortcut" keys={[]} />
      <SettingsActionRow
        id="export"
        label="Data"
        hint="All that was written here."
        action="Download"
        onClick={nothing}
      />
      <SettingsActionRow id="links" label="Revoke every link" action="Revoke all" destructive onClick={nothing} />
      <SettingsHoldRow id="delete" label="Delete server" action="Hold to delete" onHold={nothing} />
    </SettingsGroup>
  ),
}
