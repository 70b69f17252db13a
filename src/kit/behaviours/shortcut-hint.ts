import { isApple } from '#kit/core/input/page.ts'
import { alternativesOf, namesOf } from './shortcut-keys.ts'

const APPLE_SYMBOLS: ReadonlyMap<string, string> = new Map([
  // In the order in which Apple writes modifiers.
  ['Control', '⌃'],
  ['Alt', '⌥'],
  ['Shift', '⇧'],
  ['Meta', '⌘'],
  ['Backspace', '⌫'],
  ['Delete', '⌦'],
  ['Enter', '↩'],
  ['Escape', '⎋'],
  ['Tab', '⇥'],
  ['Space', '␣'],
  ['ArrowUp', '↑'],
  ['ArrowDown', '↓'],
  ['ArrowLeft', '←'],
  ['ArrowRight', '→'],
  ['PageUp', '⇞'],
  ['PageDown', '⇟'],
  ['Home', '↖'],
  ['End', '↘'],
])
const APPLE_MODIFIERS = ['Control', 'Alt', 'Shift', 'Meta']

const OTHER_NAMES: ReadonlyMap<string, string> = new Map([
  ['Control', 'Ctrl'],
  ['Delete', 'Del'],
  ['Escape', 'Esc'],
  ['ArrowUp', 'Up'],
  ['ArrowDown', 'Down'],
  ['ArrowLeft', 'Left'],
  ['ArrowRight', 'Right'],
])

/** The shortcut as the person's platform writes it, for a key cap; empty without a shortcut. */
export function shortcutHint(keys: string | undefined, apple: boolean = isApple()): string {
  const [first] = alternativesOf(keys ?? '')
  if (!first) return ''
  const names = namesOf(first, apple)
  return leftToRight(apple ? appleHint(names) : names.map(name => OTHER_NAMES.get(name) ?? name).join('+'))
}

function appleHint(names: readonly string[]): string {
  const modifiers = APPLE_MODIFIERS.filter(name => names.includes(name))
  const others = names.filter(name => !APPLE_MODIFIERS.includes(name))
  return [...modifiers, ...others].map(name => APPLE_SYMBOLS.get(name) ?? name).join('')
}

/** Keeps the order inside text that runs from right to left. */
const leftToRight = (text: string) => `\u2066${text}\u2069`
