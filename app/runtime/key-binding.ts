import { shortcutKeys } from '#src/lib/shortcut-keys.ts'

/** Each modifier by the names of its two keys. */
const MODS = {
  meta: ['Meta', 'MetaRight'],
  ctrl: ['Ctrl', 'CtrlRight'],
  alt: ['Alt', 'AltRight'],
  shift: ['Shift', 'ShiftRight'],
} as const
type Mod = keyof typeof MODS

/** Modifiers and at most one other key that are held together. */
export type Binding = { readonly key?: string; readonly mods: readonly Mod[] }

const MOD_WORDS = new Map<string, Mod>([
  ['command', 'meta'],
  ['cmd', 'meta'],
  ['super', 'meta'],
  ['meta', 'meta'],
  ['control', 'ctrl'],
  ['ctrl', 'ctrl'],
  ['alt', 'alt'],
  ['option', 'alt'],
  ['shift', 'shift'],
])

/** Nothing when the accelerator has a part that names no key, or no part at all. */
export function parseBinding(accelerator: string, isMac: boolean): Binding | undefined {
  const mods = new Set<Mod>()
  let key: string | undefined
  for (const part of accelerator.toLowerCase().split('+').filter(Boolean)) {
    const mod = part === 'commandorcontrol' || part === 'cmdorctrl' ? (isMac ? 'meta' : 'ctrl') : MOD_WORDS.get(part)
    if (mod) {
      mods.add(mod)
      continue
    }
    const row = shortcutKeys.find(({ word }) => word.toLowerCase() === part)
    if (!row) return undefined
    key = row.code.replace(/^(Key|Digit)/, '')
  }
  return key || mods.size > 0 ? { key, mods: [...mods] } : undefined
}

/** Other keys may be down too. */
export function isHeld({ key, mods }: Binding, isDown: (keyName: string) => boolean): boolean {
  return mods.every(mod => MODS[mod].some(isDown)) && (!key || isDown(key))
}
