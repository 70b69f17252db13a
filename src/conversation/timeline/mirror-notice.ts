import type { IconName } from '#design/icons/icon.tsx'
import { parseRepositoryKey } from '#modules/git-host/repository-key.ts'
import type { Mirror } from '#modules/mirror/data.ts'
import { readMirrorKey } from './mirror-keys.ts'

/** A sentence about a mirror, with the branch between its two halves. */
export type MirrorNotice = {
  readonly icon: IconName
  readonly before: string
  readonly branch?: string
  readonly after: string
  /** What the button behind it says. */
  readonly link?: string
}

type Names = {
  readonly person: (personId: string) => string
  /** How people call the branch. */
  readonly branchName?: (branch: string) => string
}

export function mirrorNotice(key: string, { person, branchName = name => name }: Names): MirrorNotice {
  const { branch, reason, ours, theirs, rest } = readMirrorKey(key)
  switch (reason) {
    case 'linked':
      return { icon: 'link', before: `Linked to ${repositoryName(ours)}${by(theirs, person)}.`, after: '' }
    case 'unlinked':
      return { icon: 'link', before: unlinkedSentence(ours, theirs, person), after: '' }
    case 'removedOnTheirs':
    case 'removedOnOurs': {
      const before = `A branch was removed ${reason === 'removedOnTheirs' ? 'on GitHub' : 'from this project'}: `
      return { icon: 'help', before, branch: branchName(branch), after: '', link: 'Answer' }
    }
    default: {
      const cause = reason === 'refused' && rest ? `${causes.refused}: ${rest}` : causes[reason]
      const after = `${TOO_BIG.has(reason) ? 'from' : 'to'} GitHub: ${cause}`
      const shown = branch ? { branch: branchName(branch), after: ` ${after}` } : { after }
      return { icon: 'pause', before: 'Stopped copying ', ...shown, link: 'See why' }
    }
  }
}

export const unlinkedLine = ({ theirs, unlinkedBy = '' }: Mirror, person: Names['person']): string =>
  unlinkedSentence(theirs, unlinkedBy, person)

const unlinkedSentence = (repository: string, personId: string, person: Names['person']) =>
  `Unlinked from ${repositoryName(repository)}${by(personId, person)}. This project’s code stays here.`

const by = (personId: string, person: Names['person']) => (personId ? ` by ${person(personId)}` : '')

/** Without the host, and without the server through which it was linked. */
const repositoryName = (key: string) => parseRepositoryKey(key)?.name ?? (key.slice(key.indexOf(':') + 1) || key)

const causes = {
  bothChanged: 'both sides changed',
  protected: 'the branch is protected there',
  connectionGone: 'the connection is gone',
  unreachable: 'the repository can’t be reached',
  repositoryTooBig: 'over the size limit',
  pushTooBig: 'over the size limit',
  fileTooBig: 'over the size limit',
  refused: 'GitHub refused it',
} as const

const TOO_BIG: ReadonlySet<string> = new Set(['repositoryTooBig', 'pushTooBig', 'fileTooBig'])
