import type { CommitRequest, TokenCommits } from './token-commits.ts'
import type { NewToken } from './token-value.ts'

export type EditGroups = ReturnType<typeof createEditGroups>

/** Commits the person's edits and decides which of them are undone together. */
export function createEditGroups({ commit, seal }: Pick<TokenCommits, 'commit' | 'seal'>) {
  /** Where the last grouped edit ended: what goes on there belongs to it. */
  let end: number | undefined
  let endedWithSpace = false
  return {
    commit: (content: readonly (string | NewToken)[], request: CommitRequest, start?: number): boolean => {
      if (start !== undefined && start !== end) seal()
      end = start === undefined ? undefined : request.selection?.end
      return commit(content, request)
    },
    /** Every word is a step of its own. */
    beginText: (text: string) => {
      if (endedWithSpace && /\S/.test(text)) seal()
      endedWithSpace = /\s$/.test(text)
    },
    seal,
  }
}
