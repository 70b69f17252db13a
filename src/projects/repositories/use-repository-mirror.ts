import { useMemo } from 'react'
import type { Mirror } from '#modules/mirror/data.ts'
import { mirrorRecords } from '#modules/mirror/records.ts'
import { useRecords, useRecordsView } from '#src/records/records-binding.tsx'
import {
  githubKey,
  type GitHubRepository,
  linkMirror,
  type MirrorCommands,
  checkMirrorAnswer,
  mirrorRequest,
} from './link-repository.ts'

export type RepositoryMirror = ReturnType<typeof mirrorActions> & {
  /** How a project's code and its repository on GitHub get on. */
  readonly record?: Mirror
  /** They were kept in step before. */
  readonly unlinked?: Mirror
}

/** What keeps a project's own code in step with a repository. Failures are told in words for people. */
export function useRepositoryMirror(placeId: string): RepositoryMirror {
  const { commands } = useRecords(mirrorRecords)
  const { data: mirror } = useRecordsView(mirrorRecords, 'get', { placeId })
  return useMemo(
    () => ({
      ...mirrorActions(commands, placeId),
      ...(mirror && { [mirror.state === 'closed' ? 'unlinked' : 'record']: mirror }),
    }),
    [commands, placeId, mirror],
  )
}

function mirrorActions(commands: MirrorCommands, placeId: string) {
  return {
    link: (repository: GitHubRepository) => linkMirror(commands, placeId, repository),
    async sync() {
      await checkMirrorAnswer(commands.sync({ placeId }, mirrorRequest('sync', placeId)), {
        fallback: 'Couldn’t copy. Try again.',
      })
    },
    async unlink() {
      await checkMirrorAnswer(commands.unlink({ placeId }, mirrorRequest('unlink', placeId)), {
        fallback: 'Couldn’t unlink. Try again.',
      })
    },
    /** What GitHub would lose if its branch were overwritten. */
    lost: (branch: string) =>
      checkMirrorAnswer(commands.lost({ placeId, branch }, mirrorRequest('lost', placeId)), {
        fallback: 'Couldn’t read what would be removed.',
      }),
    /** `over` is the commit on GitHub that the person was shown. */
    async overwrite(branch: string, over: string) {
      await checkMirrorAnswer(commands.overwrite({ placeId, branch, over }, mirrorRequest('overwrite', placeId)), {
        fallback: 'Couldn’t overwrite.',
      })
    },
    /** Says what happens to a branch that is gone on one side. */
    async answer(branch: string, choice: 'remove' | 'putBack') {
      await checkMirrorAnswer(commands.answer({ placeId, branch, choice }, mirrorRequest('answer', placeId)), {
        fallback: 'Couldn’t answer. Try again.',
      })
      const { ok } = await commands.sync({ placeId }, mirrorRequest('sync', placeId)).result
      if (!ok) throw new Error('Answered, but the copy didn’t start. Try again.')
    },
    /** Whether a repository has any branch yet. */
    async hasCode(repository: GitHubRepository) {
      const input = { placeId, repository: githubKey(repository) }
      const answer = await checkMirrorAnswer(commands.hasCode(input, mirrorRequest('hasCode', placeId)), {
        fallback: 'Couldn’t look at the repository.',
      })
      return answer.hasCode
    },
    /** Copies GitHub's branch into the project; answers under which name. */
    async bringIn(branch: string) {
      const answer = await checkMirrorAnswer(commands.bringIn({ placeId, branch }, mirrorRequest('bringIn', placeId)), {
        fallback: 'Couldn’t copy GitHub’s branch in.',
      })
      return answer.staged
    },
    /** Notes which thread joins a branch's two sides. */
    async working(branch: string, threadId: string) {
      await checkMirrorAnswer(commands.working({ placeId, branch, threadId }, mirrorRequest('working', placeId)), {
        fallback: 'Couldn’t note the thread.',
      })
    },
  }
}
