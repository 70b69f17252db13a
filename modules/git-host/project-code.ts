import type { Repository } from './data.ts'

const MAX_THREAD_LETTERS = 24

const lettersOf = (id: string) => id.toLowerCase().replace(/[^a-z0-9]/g, '')

/** The branch that a thread works on. */
export const threadBranchName = (threadId: string): string =>
  `thread/${lettersOf(threadId).slice(0, MAX_THREAD_LETTERS)}`

/** Where a project's code is when it has no repository of its own elsewhere. */
export const projectStore = (projectId: string): Repository => ({
  host: 'artifacts',
  name: `project-${lettersOf(projectId)}`,
})
