import { Menu, Tray } from 'electron'
import type { RuntimeContext } from './context.ts'
import { itemTemplate } from './menu-template.ts'
import type { Changing, TrayDefinition } from './menu.ts'
import type { StoreTable } from './stores.ts'

/** Makes the icon. Gives the function that brings its texts and its menu up to date. */
export function showTray<Stores extends StoreTable>(
  { icon, tooltip, title = '', window, items }: TrayDefinition<RuntimeContext<Stores>>,
  context: RuntimeContext<Stores>,
): () => void {
  const tray = new Tray(icon)
  const isMac = process.platform === 'darwin'
  if (window && !isMac) tray.on('click', () => void context.windows.open(window))

  const now = (text: Changing<string, RuntimeContext<Stores>>) => (typeof text === 'function' ? text(context) : text)
  return () => {
    tray.setToolTip(now(tooltip))
    if (isMac) tray.setTitle(now(title))
    tray.setContextMenu(Menu.buildFromTemplate(itemTemplate(items, context)))
  }
}
