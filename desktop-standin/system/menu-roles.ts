import { app } from '../app/app.ts'
import type { BrowserWindow } from '../windows/browser-window.ts'
import type { EditCommand } from '../windows/web-contents.ts'

type Name = NonNullable<Electron.MenuItemConstructorOptions['role']>
type Role = {
  readonly label: string
  readonly run?: (window: BrowserWindow | undefined) => void
  /** Nothing stands for a separator. */
  readonly submenu?: readonly (Name | undefined)[]
}

const edit = (label: string, command: EditCommand): Role => ({ label, run: window => window?.webContents[command]() })
const zoom = (label: string, level: (now: number) => number): Role => ({
  label,
  run: window => window?.webContents.setZoomLevel(level(window.webContents.getZoomLevel())),
})

/** What the system's own menu items are called and do. An item without an effect here only has its label. */
export const roles: Partial<Record<Name, Role>> = {
  about: { label: `About ${app.name}` },
  services: { label: 'Services' },
  hide: { label: `Hide ${app.name}`, run: window => window?.hide() },
  hideOthers: { label: 'Hide Others' },
  unhide: { label: 'Show All' },
  quit: { label: process.platform === 'darwin' ? `Quit ${app.name}` : 'Quit', run: () => app.quit() },

  undo: edit('Undo', 'undo'),
  redo: edit('Redo', 'redo'),
  cut: edit('Cut', 'cut'),
  copy: edit('Copy', 'copy'),
  paste: edit('Paste', 'paste'),
  pasteAndMatchStyle: edit('Paste and Match Style', 'pasteAndMatchStyle'),
  delete: edit('Delete', 'delete'),
  selectAll: edit('Select All', 'selectAll'),
  showSubstitutions: { label: 'Show Substitutions' },
  toggleSmartQuotes: { label: 'Smart Quotes' },
  toggleSmartDashes: { label: 'Smart Dashes' },
  toggleTextReplacement: { label: 'Text Replacement' },
  startSpeaking: { label: 'Start Speaking' },
  stopSpeaking: { label: 'Stop Speaking' },
  editMenu: {
    label: 'Edit',
    submenu: ['undo', 'redo', undefined, 'cut', 'copy', 'paste', 'delete', undefined, 'selectAll'],
  },

  reload: { label: 'Reload', run: window => window?.webContents.reload() },
  forceReload: { label: 'Force Reload', run: window => window?.webContents.reloadIgnoringCache() },
  toggleDevTools: { label: 'Toggle Developer Tools' },
  resetZoom: zoom('Actual Size', () => 0),
  zoomIn: zoom('Zoom In', now => now + 0.5),
  zoomOut: zoom('Zoom Out', now => now - 0.5),
  togglefullscreen: { label: 'Toggle Full Screen', run: window => window?.setFullScreen(!window.isFullScreen()) },

  minimize: { label: 'Minimize', run: window => window?.minimize() },
  zoom: { label: 'Zoom', run: window => window?.maximize() },
  close: { label: 'Close', run: window => window?.close() },
  front: { label: 'Bring All to Front' },
  windowMenu: {
    label: 'Window',
    submenu: process.platform === 'darwin' ? ['minimize', 'zoom', undefined, 'front'] : ['minimize', 'zoom', 'close'],
  },
}
