import { isApple } from '#kit/core/input/page.ts'

const KEY_NAMES =
  'Alt Shift Control Meta Backspace Delete Enter Escape Tab Space Home End PageUp PageDown ' +
  'ArrowUp ArrowDown ArrowLeft ArrowRight'

/** Key names by how a shortcut may write them, in lower case. */
const keyNames: ReadonlyMap<string, string> = new Map([
  ...KEY_NAMES.split(' ').map((name): [string, string] => [name.toLowerCase(), name]),
  ['option', 'Alt'],
  ['opt', 'Alt'],
  ['ctrl', 'Control'],
  ['cmd', 'Meta'],
  ['command', 'Meta'],
  ['del', 'Delete'],
  ['return', 'Enter'],
  ['esc', 'Escape'],
  ['up', 'ArrowUp'],
  ['down', 'ArrowDown'],
  ['left', 'ArrowLeft'],
  ['right', 'ArrowRight'],
])

const alternatives = new Map<string, readonly string[]>()

/** A shortcut may name several, such as "mod+k ctrl+k": any of them fires. */
export function alternativesOf(keys: string): readonly string[] {
  const known = alternatives.get(keys)
  if (known) return known
  const split = keys.split(/\s+/).filter(Boolean)
  alternatives.set(keys, split)
  return split
}

/** The key names of one alternative, modifiers first, joined by "+": "mod+k" is "Meta+K" or "Control+K". */
export const parseShortcut = (alternative: string, apple: boolean): string => namesOf(alternative, apple).join('+')

export const namesOf = (alternative: string, apple: boolean): readonly string[] =>
  alternative.split('+').map(name => nameOf(name, apple))

function nameOf(name: string, apple: boolean): string {
  const lower = name.toLowerCase()
  if (lower === 'mod') return apple ? 'Meta' : 'Control'
  return keyNames.get(lower) ?? name.charAt(0).toUpperCase() + name.slice(1)
}

/** The value of `aria-keyshortcuts`. */
export const shortcutAriaKeys = (keys: string, apple: boolean = isApple()): string =>
  alternativesOf(keys)
    .map(alternative => parseShortcut(alternative, apple))
    .join(' ')
