import type { KeyPress } from '../page/bridge-world.ts'
import { readAccelerator } from './accelerator.ts'
import { Menu, type MenuItem } from './menu.ts'

/** A key press that a page left alone belongs to the application menu. */
export function pressMenuKey({ code, modifiers }: KeyPress): void {
  const key = KEYS[code] ?? code.replace(/^(Key|Digit|Arrow)/, '')
  const pressed = [...modifiers, key].join('+').toLowerCase()
  itemsWithKeys(Menu.getApplicationMenu())
    .find(item => item.enabled && item.accelerator && readAccelerator(item.accelerator) === pressed)
    ?.click()
}

function itemsWithKeys(menu: Menu | null): MenuItem[] {
  return menu?.items.flatMap(item => (item.submenu ? itemsWithKeys(item.submenu) : item.takesKeys ? [item] : [])) ?? []
}

const KEYS: Record<string, string> = {
  Backquote: '`',
  Backslash: '\\',
  BracketLeft: '[',
  BracketRight: ']',
  Comma: ',',
  Equal: '=',
  Minus: '-',
  Period: '.',
  Quote: "'",
  Semicolon: ';',
  Slash: '/',
}
