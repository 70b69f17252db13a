import { app } from 'electron'

/** Shows a number, a dot or nothing at the application's icon. Only macOS can show a dot. */
export function showBadge(value?: number | 'dot'): void {
  if (process.platform === 'darwin') app.dock?.setBadge(value === 'dot' ? '•' : String(value ?? ''))
  else app.setBadgeCount(typeof value === 'number' ? value : 0)
}
