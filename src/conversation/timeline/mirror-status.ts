import type { Mirror, Pause } from '#modules/mirror/data.ts'
import { pauseOf, wholeStop } from './mirror-keys.ts'

export const mirrorTexts = {
  inStep: 'Stays in step with GitHub',
  matched: 'Matched',
  paused: 'paused',
  keepInStep: 'Keep this project’s code and GitHub in step',
} as const

/** How a project's code and its repository on GitHub get on, and what can be done about it. */
export type MirrorStatus = {
  /** Open questions alone don't pause it. */
  readonly state: 'paused' | 'matched'
  readonly line: string
  /** What can be done about the whole mirror. */
  readonly ways: readonly MirrorAction[]
  readonly rows: readonly MirrorBranchRow[]
  readonly matchedAt?: string
}

export type MirrorAction = {
  readonly kind: 'answer' | 'bringIn' | 'overwrite' | 'linkAgain' | 'tryAgain' | 'openOnGitHub'
  readonly label: string
  readonly branch?: string
  /** Read out in place of the label, which doesn't say which branch. */
  readonly name?: string
  /** Of an answer: whether the branch goes on the other side too. */
  readonly choice?: 'remove' | 'putBack'
}

export type MirrorBranchRow = {
  /** The branch. */
  readonly id: string
  readonly mark: 'paused' | 'question' | 'working'
  readonly lead: string
  readonly text: string
  readonly actions: readonly MirrorAction[]
  readonly note?: string
  /** Brings GitHub's changes in. */
  readonly thread?: string
}

type Names = {
  /** A time in words, such as "2 hours ago". */
  readonly ago: (time: string) => string
  readonly branchName?: (branch: string) => string
  /** Who linked the repository. */
  readonly linkedBy?: string
}

export function mirrorStatus(mirror: Mirror, { ago, branchName = name => name, linkedBy }: Names): MirrorStatus {
  const { branches, ours, matchedAt } = mirror
  const stop = wholeStop(mirror)
  if (stop) return { state: 'paused', rows: [], ...stopped(stop, ours, linkedBy) }
  const rows = branches.flatMap(branch => {
    const pause = pauseOf(branch)
    return pause ? [branchRow(branch.name, branchName(branch.name), pause)] : []
  })
  const questions = rows.filter(({ mark }) => mark === 'question').length
  const paused = rows.length - questions
  const counts = [
    ...(paused > 0 ? [paused === 1 ? '1 branch is paused.' : `${paused} branches are paused.`] : []),
    ...(questions > 0 ? [questions === 1 ? '1 question.' : `${questions} questions.`] : []),
  ]
  const summary = counts.join(' ') || (matchedAt ? `${mirrorTexts.matched} ${ago(matchedAt)}.` : 'Nothing matched yet.')
  return {
    state: paused > 0 ? 'paused' : 'matched',
    line: `${mirrorTexts.inStep}. ${summary}`,
    ways: [],
    rows,
    ...(matchedAt && { matchedAt }),
  }
}

const tryAgain = { kind: 'tryAgain', label: 'Try again' } as const
const linkAgain = { kind: 'linkAgain', label: 'Link again' } as const

function stopped({ reason, detail }: Pause, ours: string, linkedBy: string | undefined) {
  if (reason === 'connectionGone') {
    const connection = linkedBy ? `The GitHub connection ${linkedBy} linked this through` : GONE
    return { line: `Paused. ${connection} is gone.`, ways: [linkAgain, tryAgain] }
  }
  if (reason === 'repositoryTooBig') return { line: `Paused. ${REPOSITORY_TOO_BIG}`, ways: [] }
  return detail?.includes(ours)
    ? { line: 'Paused. This project can’t reach its own code right now.', ways: [tryAgain] }
    : { line: 'Paused. This project can’t reach the repository on GitHub any more.', ways: [linkAgain, tryAgain] }
}

const GONE = 'The GitHub connection this was linked through'
const REPOSITORY_TOO_BIG =
  'The repository is over 1 GB, which is the most this project’s code holds. To carry on, make the repository smaller on GitHub, or unlink it.'
const PUSH_TOO_BIG =
  'The changes on GitHub are over 64 MB, which is the most this project’s code takes in one push. To carry on, take the large files out of that branch on GitHub.'
const FILE_TOO_BIG =
  'A file on GitHub is over 32 MB, which is the largest file this project’s code takes. To carry on, take that file out of the branch on GitHub, its history included.'

/** `shown` is how people call the branch. */
function branchRow(branch: string, shown: string, { reason, detail, thread }: Pause): MirrorBranchRow {
  const row = { id: branch, mark: 'paused', lead: `${shown} is paused.`, actions: [] } as const
  const about = (action: MirrorAction): MirrorAction => ({ name: `${action.label}: ${shown}`, ...action, branch })
  const answer = (choice: 'remove' | 'putBack', label: string) => about({ kind: 'answer', choice, label })
  switch (reason) {
    case 'removedOnTheirs':
      return {
        ...row,
        mark: 'question',
        lead: `${shown} was removed on GitHub.`,
        text: 'Remove it from this project too?',
        actions: [answer('remove', 'Remove it here too'), answer('putBack', 'Put it back on GitHub')],
      }
    case 'removedOnOurs':
      return {
        ...row,
        mark: 'question',
        lead: `${shown} was removed from this project.`,
        text: 'Remove it on GitHub too?',
        actions: [answer('remove', 'Remove it on GitHub too'), answer('putBack', 'Put it back in this project')],
      }
    case 'bothChanged': {
      if (thread) return { ...row, mark: 'working', text: 'Bringing GitHub’s changes in is working on it.', thread }
      const bringIn = { label: 'Bring GitHub’s changes in', name: `Bring GitHub’s changes into ${shown}` }
      const overwrite = { label: 'Overwrite GitHub…', name: `Overwrite ${shown} on GitHub` }
      return {
        ...row,
        text: 'This project and GitHub both changed it. Nothing was copied, and nothing is lost.',
        actions: [about({ kind: 'bringIn', ...bringIn }), about({ kind: 'overwrite', ...overwrite })],
        note: 'Bringing them in starts a thread, which uses your credits.',
      }
    }
    case 'protected':
      return {
        ...row,
        text: 'It’s protected on GitHub, so GitHub didn’t take this project’s changes.',
        actions: [about(tryAgain), about({ kind: 'openOnGitHub', label: 'Open on GitHub' })],
      }
    case 'pushTooBig':
      return { ...row, text: PUSH_TOO_BIG }
    case 'fileTooBig':
      return { ...row, text: FILE_TOO_BIG }
    default:
      return { ...row, text: `GitHub refused the copy${detail ? `: ${detail}` : '.'}`, actions: [about(tryAgain)] }
  }
}
