import type { Preferences } from '#src/host/preferences/preferences.ts'

export const voiceShortcuts = {
  muteShortcut: 'Toggle mute',
  deafenShortcut: 'Toggle deafen',
  cameraShortcut: 'Toggle camera',
  disconnectShortcut: 'Disconnect',
  pushToTalkShortcut: 'Push to talk',
  pushToMuteShortcut: 'Push to mute',
} as const satisfies Partial<Record<keyof Preferences, string>>
export type VoiceShortcut = keyof typeof voiceShortcuts

/** A shortcut for the call is heard in every program, and would take these away from all of them. */
const NEEDED = new Map(
  Object.entries({
    K: 'Quick switcher',
    F: 'Search',
    ',': 'Settings',
    'Shift+,': 'Server settings',
    Z: 'Undo',
    'Shift+Z': 'Redo',
    Y: 'Redo',
    X: 'Cut',
    C: 'Copy',
    V: 'Paste',
    A: 'Select all',
  }).map(([keys, label]) => [`CommandOrControl+${keys}`, label]),
)
for (const keys of ['Alt+Up', 'Alt+Down', 'Alt+Shift+Up', 'Alt+Shift+Down'])
  NEEDED.set(keys, 'Previous or next channel')

/** What else has the shortcut already. */
export function shortcutOwner(accelerator: string, own: VoiceShortcut, preferences: Preferences): string | undefined {
  const names = Object.keys(voiceShortcuts) as VoiceShortcut[]
  const other = names.find(name => name !== own && preferences[name] === accelerator)
  return other ? voiceShortcuts[other] : NEEDED.get(accelerator)
}
