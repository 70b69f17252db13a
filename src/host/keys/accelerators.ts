import { shortcutKeys } from '#src/lib/shortcut-keys.ts'

/** A press of a key, as the browser or the desktop application reports it. */
export type KeyPress = {
  /** The key's place on the keyboard, such as "KeyM". */
  readonly code: string
} & Partial<Pick<KeyboardEvent, 'metaKey' | 'ctrlKey' | 'altKey' | 'shiftKey'>> &
  Partial<Record<'meta' | 'control' | 'alt' | 'shift', boolean>>

type Held = Readonly<Record<'meta' | 'control' | 'alt' | 'shift', boolean>>

const SIGNS: Readonly<Record<string, { readonly mac: string; readonly other: string }>> = {
  commandorcontrol: { mac: '⌘', other: 'Ctrl' },
  command: { mac: '⌘', other: 'Command' },
  control: { mac: '⌃', other: 'Ctrl' },
  alt: { mac: '⌥', other: 'Alt' },
  shift: { mac: '⇧', other: 'Shift' },
  super: { mac: '⌘', other: 'Win' },
}

/** The shortcut that a press stands for, as the desktop application takes it; null when it has no such key. */
export function acceleratorFromKey(press: KeyPress, isMac: boolean): string | null {
  const key = shortcutKeys.find(({ code }) => code === press.code)?.word
  return key === undefined ? null : [...modifiers(heldIn(press), isMac), key].join('+')
}

/** A shortcut of modifiers alone; null when none is held or pressed. */
export function modifierAccelerator(press: KeyPress, isMac: boolean): string | null {
  const held = heldIn(press)
  const pressed = /^(Meta|Control|Alt|Shift)(?:Left|Right)$/.exec(press.code)?.[1]?.toLowerCase()
  return modifiers({ ...held, ...(pressed && { [pressed]: true }) }, isMac).join('+') || null
}

/** The keys of a shortcut as they are shown, each by itself. */
export const acceleratorParts = (accelerator: string, isMac: boolean): string[] =>
  accelerator
    .split('+')
    .filter(Boolean)
    .map(part => SIGNS[part.toLowerCase()]?.[isMac ? 'mac' : 'other'] ?? part.replace(/^num/i, 'Num '))

export const acceleratorText = (accelerator: string, isMac: boolean): string =>
  acceleratorParts(accelerator, isMac).join(isMac ? '' : '+')

const heldIn = (press: KeyPress): Held => ({
  meta: press.metaKey ?? press.meta ?? false,
  control: press.ctrlKey ?? press.control ?? false,
  alt: press.altKey ?? press.alt ?? false,
  shift: press.shiftKey ?? press.shift ?? false,
})

function modifiers({ meta, control, alt, shift }: Held, isMac: boolean): string[] {
  const names: [name: string, isHeld: boolean][] = [
    ['CommandOrControl', isMac ? meta : control],
    ['Control', isMac && control],
    ['Super', !isMac && meta],
    ['Alt', alt],
    ['Shift', shift],
  ]
  return names.flatMap(([name, isHeld]) => (isHeld ? name : []))
}
