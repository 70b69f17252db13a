/** One spelling for every way to write a shortcut; an error for a text that names none. */
export function readAccelerator(text: string): string {
  const modifiers = new Set<string>()
  let key = ''
  for (const part of text.toLowerCase().split('+')) {
    const modifier = MODIFIERS[part]
    if (modifier) modifiers.add(modifier)
    else if (KEY.test(part) && !key) key = part
    else throw new TypeError(`Error processing argument at index 0, conversion failure from ${text}`)
  }
  if (!key) throw new TypeError(`Error processing argument at index 0, conversion failure from ${text}`)
  return [...[...modifiers].toSorted(), key].join('+')
}

const primary = process.platform === 'darwin' ? 'meta' : 'ctrl'
const MODIFIERS: Record<string, string> = {
  commandorcontrol: primary,
  cmdorctrl: primary,
  command: 'meta',
  cmd: 'meta',
  super: 'meta',
  meta: 'meta',
  control: 'ctrl',
  ctrl: 'ctrl',
  alt: 'alt',
  option: 'alt',
  altgr: 'altgr',
  shift: 'shift',
}
const KEY = new RegExp(
  `^(${[
    '[!-*,-~]',
    'f([1-9]|1\\d|2[0-4])',
    'num(\\d|dec|add|sub|mult|div)',
    'plus|space|tab|capslock|numlock|scrolllock|backspace|delete|insert|return|enter|escape|esc|printscreen',
    'up|down|left|right|home|end|pageup|pagedown',
    'volume(up|down|mute)|media(nexttrack|previoustrack|stop|playpause)',
  ].join('|')})$`,
)
