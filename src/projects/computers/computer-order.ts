import type { Here } from '#modules/computer/data.ts'

export const runsProject = ({ projects }: Pick<Here, 'projects'>, projectId: string): boolean =>
  projects.includes(projectId)

/** Those that are online first, then the ones that were seen last. */
export const computerOrder = <Seen extends Pick<Here, 'online' | 'seenAt'>>(computers: readonly Seen[]): Seen[] =>
  [...computers].sort(
    (a, b) => Number(b.online) - Number(a.online) || (a.seenAt < b.seenAt ? 1 : a.seenAt > b.seenAt ? -1 : 0),
  )
