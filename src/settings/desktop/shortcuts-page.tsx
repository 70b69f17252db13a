import { MwSettingRowControl, MwSettingRowLabel, SettingRow } from '#design/fields/setting-row.tsx'
import { KeyboardKey } from '#design/type/keyboard-key.tsx'
import { SettingsGroup } from '#src/forms/setting-rows/settings-group.tsx'
import { getHost } from '#src/host/host.ts'
import { isMac } from '#src/host/platform.ts'
import { savePreferences, usePreferences } from '#src/host/preferences/preferences.ts'
import { PushToTalkPermissionRow } from './push-to-talk-permission-row.tsx'
import { ShortcutCaptureRow } from './shortcut-capture-row.tsx'
import { shortcutOwner, type VoiceShortcut, voiceShortcuts } from './shortcut-owner.ts'

type ShownShortcut = { readonly id: string; readonly label: string; readonly keys: readonly string[] }

const MODIFIER = isMac ? '⌘' : 'Ctrl'
const OPTION = isMac ? '⌥' : 'Alt'

const appShortcuts: readonly ShownShortcut[] = [
  { id: 'shortcut-quick-switcher', label: 'Quick switcher', keys: [MODIFIER, 'K'] },
  { id: 'shortcut-search', label: 'Search', keys: [MODIFIER, 'F'] },
  { id: 'shortcut-settings', label: 'Settings', keys: [MODIFIER, ','] },
  { id: 'shortcut-server-settings', label: 'Server settings', keys: [MODIFIER, '⇧', ','] },
  { id: 'shortcut-channel-nav', label: 'Previous or next channel', keys: [OPTION, '↑ ↓'] },
]

const projectShortcuts: readonly ShownShortcut[] = [
  { id: 'shortcut-project-next', label: 'Next or previous item', keys: ['J', 'K'] },
  { id: 'shortcut-project-select', label: 'Select a ticket or card', keys: ['X'] },
  { id: 'shortcut-project-range', label: 'Select a range of tickets', keys: ['⇧', 'X'] },
  { id: 'shortcut-project-assign', label: 'Assign a ticket', keys: ['A'] },
  { id: 'shortcut-project-status', label: 'Set a ticket’s status', keys: ['S'] },
  { id: 'shortcut-project-seen', label: 'Mark an attention item seen', keys: ['E'] },
]

export const ShortcutsPage = () => (
  <>
    {getHost() && <VoiceShortcuts />}
    <SettingsGroup id="shortcuts-app" title="In harborloom">
      {appShortcuts.map(shortcut => (
        <ShortcutRow key={shortcut.id} {...shortcut} />
      ))}
    </SettingsGroup>
    <SettingsGroup
      id="shortcuts-project"
      title="In a project"
      description="These work while a ticket, a pull request or an attention item has focus."
    >
      {projectShortcuts.map(shortcut => (
        <ShortcutRow key={shortcut.id} {...shortcut} />
      ))}
    </SettingsGroup>
  </>
)

/** The desktop application hears them wherever the person is. */
function VoiceShortcuts() {
  const preferences = usePreferences()
  const { inputMode, pushToTalkShortcut, pushToMuteShortcut } = preferences
  const shortcut = (name: VoiceShortcut) => ({
    label: voiceShortcuts[name],
    value: preferences[name],
    onChange: (accelerator: string) => savePreferences({ [name]: accelerator }),
    owner: (accelerator: string) => shortcutOwner(accelerator, name, preferences),
  })
  return (
    <SettingsGroup title="Voice, from any app" description="Click a shortcut and press the keys. Backspace clears it.">
      <ShortcutCaptureRow id="mute" {...shortcut('muteShortcut')} />
      <ShortcutCaptureRow id="deafen" {...shortcut('deafenShortcut')} />
      <ShortcutCaptureRow id="camera" {...shortcut('cameraShortcut')} />
      <ShortcutCaptureRow id="disconnect" {...shortcut('disconnectShortcut')} />
      <ShortcutCaptureRow
        held
        id="push-to-talk"
        {...shortcut('pushToTalkShortcut')}
        hint={inputMode === 'push-to-talk' ? 'Hold to talk.' : 'Hold to talk. Turns push to talk on.'}
        onChange={accelerator =>
          savePreferences({ pushToTalkShortcut: accelerator, ...(accelerator && { inputMode: 'push-to-talk' }) })
        }
      />
      <ShortcutCaptureRow
        held
        id="push-to-mute"
        {...shortcut('pushToMuteShortcut')}
        hint="Hold to go silent for a moment."
      />
      {(pushToTalkShortcut || pushToMuteShortcut) && <PushToTalkPermissionRow />}
    </SettingsGroup>
  )
}

const ShortcutRow = ({ id, label, keys }: ShownShortcut) => (
  <SettingRow data-setting={id}>
    <MwSettingRowLabel>{label}</MwSettingRowLabel>
    <MwSettingRowControl kind="value" short>
      {keys.map(key => (
        <KeyboardKey key={key}>{key}</KeyboardKey>
      ))}
    </MwSettingRowControl>
  </SettingRow>
)
