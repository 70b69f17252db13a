import { expect, test } from 'vitest'
import { acceleratorFromKey, acceleratorText, modifierAccelerator, type KeyPress } from './accelerators.ts'

test.each<[string, KeyPress, boolean, string | null, string?]>([
  ['⌘⇧M', { code: 'KeyM', metaKey: true, shiftKey: true }, true, 'CommandOrControl+Shift+M'],
  ['Ctrl+Shift+M', { code: 'KeyM', ctrlKey: true, shiftKey: true }, false, 'CommandOrControl+Shift+M'],
  ['Win+F9', { code: 'F9', meta: true }, false, 'Super+F9'],
  ['⌃⌥F2', { code: 'F2', control: true, alt: true }, true, 'Control+Alt+F2'],
  ['Num 5', { code: 'Numpad5' }, false, 'num5'],
  ['Num add', { code: 'NumpadAdd' }, false, 'numadd'],
  ['Alt+`', { code: 'Backquote', altKey: true }, false, 'Alt+`'],
  ['7', { code: 'Digit7' }, true, '7'],
  ['', { code: 'F25' }, true, null],
  ['', { code: 'MediaPlayPause' }, true, null],
  ['', { code: 'ShiftLeft', shiftKey: true }, true, null],
])('%s is recorded from %j', (text, press, isMac, accelerator) => {
  expect(acceleratorFromKey(press, isMac)).toBe(accelerator)
  expect(acceleratorText(accelerator ?? '', isMac)).toBe(text)
})

test.each<[KeyPress, boolean, string | null]>([
  [{ code: 'MetaLeft' }, true, 'CommandOrControl'],
  [{ code: 'MetaRight', ctrlKey: true }, false, 'CommandOrControl+Super'],
  [{ code: 'AltLeft', shift: true }, true, 'Alt+Shift'],
  [{ code: 'KeyM' }, true, null],
])('modifiers alone: %j', (press, isMac, accelerator) => expect(modifierAccelerator(press, isMac)).toBe(accelerator))
