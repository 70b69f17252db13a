import { valueStore } from '#src/lib/value-store.ts'
import { getPreferences, patchPreferences, savePreferences } from '#src/host/preferences/preferences.ts'

/** A window in which a side panel takes the place of the conversation. */
export const COMPACT = '(max-width: 1100px)'

/** In CSS pixels. */
export const panelWidths = {
  navigation: { normal: 244, min: 212, max: 400 },
  members: { normal: 248, min: 200, max: 400 },
  side: { normal: 420, min: 320, max: 640 },
} as const
export type PanelName = keyof typeof panelWidths

export function panelWidth(name: PanelName, stored: Readonly<Record<string, number>>): number {
  const { normal, min, max } = panelWidths[name]
  return Math.min(max, Math.max(min, stored[name] ?? normal))
}

/** Whether somebody drags the edge of a panel. */
export const isResizing = valueStore(false)

/** Keeps a width that was chosen. While it is dragged, or somebody is followed, it only shows. */
export function savePanelWidth(name: PanelName | 'projectSplit', width: number, lasts: boolean): void {
  const widths = { panelWidths: { ...getPreferences().panelWidths, [name]: width } }
  if (lasts) savePreferences(widths)
  else patchPreferences(widths)
}
