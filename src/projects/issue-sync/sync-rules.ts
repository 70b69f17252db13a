import type { SyncConfig } from '#modules/card/sync-data.ts'
import { isSameRepository } from '../data/project-links.ts'

type GitHubSync = NonNullable<SyncConfig['github']>
export type LinearSync = NonNullable<SyncConfig['linear']>

/** Names that differ only in case are one repository's. */
export const uniqueRepos = (names: readonly string[]): readonly string[] =>
  names
    .map(name => name.trim())
    .filter((name, index, all) => name && all.findIndex(other => isSameRepository(other, name)) === index)

/** What can be synced, and what is. One that was unlinked stays as long as it is synced, in the place of a single other. */
export function syncChoice(bound: readonly string[], github: GitHubSync | undefined) {
  const linked = uniqueRepos(bound)
  const stored = github?.repo
  const known = linked.find(name => stored !== undefined && isSameRepository(name, stored))
  if (!github?.enabled) return { repositories: linked, synced: undefined, preferred: known ?? linked[0] }
  const repositories = known ? linked : [...(linked.length > 1 ? linked : []), github.repo]
  return { repositories, synced: known ?? github.repo, preferred: known ?? github.repo }
}

/** Where Linear sends its events. */
export const linearWebhookUrl = (projectId: string, base: string): string =>
  `${base.replace(/\/+$/, '') || location.origin}/api/linear-events?projectId=${encodeURIComponent(projectId)}`
