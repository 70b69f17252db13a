import { useSyncExternalStore } from 'react'
import { createListeners } from '#src/lib/listeners.ts'

/** By project, the full name of the repository that is being linked. */
const pending = new Map<string, string>()
const changes = createListeners()

/** Lets a project show which repository it is getting, while `link` runs. */
export async function trackPendingRepositoryLink<Answer>(
  projectId: string,
  fullName: string,
  link: () => Promise<Answer>,
): Promise<Answer> {
  pending.set(projectId, fullName)
  changes.tell()
  try {
    return await link()
  } finally {
    pending.delete(projectId)
    changes.tell()
  }
}

export const usePendingRepositoryLink = (projectId: string): string | undefined =>
  useSyncExternalStore(changes.add, () => pending.get(projectId))
