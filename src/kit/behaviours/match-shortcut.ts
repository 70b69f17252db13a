import { isApple } from '#kit/core/input/page.ts'
import { alternativesOf, namesOf } from './shortcut-keys.ts'

type Combination = {
  readonly key: string
  /** The physical key of a letter or a digit. */
  readonly code: string | undefined
  readonly meta: boolean
  readonly control: boolean
  readonly alt: boolean
  readonly shift: boolean
  /** For some symbols Shift is needed to type them, on some keyboards. */
  readonly ignoresShift: boolean
}

/** The alternative of the shortcut that the key event is. */
export function matchShortcut(event: KeyboardEvent, keys: string, apple: boolean = isApple()): string | undefined {
  // Browsers send key events without a key when they fill in a form.
  if (typeof event.key !== 'string') return undefined
  return alternativesOf(keys).find(alternative => matches(event, combinationOf(alternative, apple)))
}

/** Whether it has a modifier that typing needs none of. */
export function hasModifier(alternative: string): boolean {
  const { meta, control, alt } = combinationOf(alternative, true)
  return meta || control || alt
}

function matches(event: KeyboardEvent, { key, code, meta, control, alt, shift, ignoresShift }: Combination): boolean {
  const pressed = event.key === ' ' ? 'space' : event.key.toLowerCase()
  // Other layouts, and Alt on Apple's, give other characters than the key is known by.
  if (pressed !== key && (code !== event.code || /^[a-z0-9]$/.test(pressed))) return false
  if (event.metaKey !== meta || event.ctrlKey !== control || event.altKey !== alt) return false
  return event.shiftKey === shift || (ignoresShift && !shift)
}

const combinations = { apple: new Map<string, Combination>(), other: new Map<string, Combination>() }

function combinationOf(alternative: string, apple: boolean): Combination {
  const parsed = combinations[apple ? 'apple' : 'other']
  const known = parsed.get(alternative)
  if (known) return known
  const combination = combine(namesOf(alternative, apple))
  parsed.set(alternative, combination)
  return combination
}

function combine(names: readonly string[]): Combination {
  const name = names.at(-1) ?? ''
  const key = name.toLowerCase()
  return {
    key,
    code: /^[A-Z]$/.test(name) ? `Key${name}` : /^\d$/.test(name) ? `Digit${name}` : undefined,
    meta: names.includes('Meta'),
    control: names.includes('Control'),
    alt: names.includes('Alt'),
    shift: names.includes('Shift'),
    ignoresShift: key.length === 1 && !/\d/.test(key) && key === key.toUpperCase(),
  }
}
