import { getPreferences, patchPreferences, savePreferences } from '#src/host/preferences/preferences.ts'

/** Which sections of a server's list are closed. They are kept as `<server>/<section>`. */
export const foldedSections = (stored: readonly string[], serverId: string): string[] =>
  stored.flatMap(entry => (entry.startsWith(`${serverId}/`) ? entry.slice(serverId.length + 1) : []))

export const withFolded = (stored: readonly string[], entry: string, isFolded: boolean): string[] => [
  ...stored.filter(other => other !== entry),
  ...(isFolded ? [entry] : []),
]

/** Keeps it, or only shows it while the layout is somebody else's. */
export function foldSection(serverId: string, key: string, isFolded: boolean, lasts: boolean): void {
  const foldedCategories = withFolded(getPreferences().foldedCategories, `${serverId}/${key}`, isFolded)
  const change = lasts ? savePreferences : patchPreferences
  change({ foldedCategories })
}
