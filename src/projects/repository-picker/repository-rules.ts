import { mirrorTexts } from '#src/conversation/timeline/mirror-status.ts'
import { isSameRepository } from '../data/project-links.ts'

/** What a person wants with the code of a project and that of the repository it gets. */
export type RepositoryChoice = 'mirror' | 'start'

export type RepositoryQuestion = {
  readonly label: string
  readonly options: readonly { readonly value: RepositoryChoice; readonly name: string; readonly line: string }[]
}

export const mirrorChoice: RepositoryQuestion = {
  label: 'What happens to the code this project has now?',
  options: [
    {
      value: 'mirror',
      name: mirrorTexts.keepInStep,
      line: 'Changes here go to GitHub, and changes on GitHub come here.',
    },
    {
      value: 'start',
      name: 'Start from the repository as it is',
      line: 'This project’s code is kept and isn’t used.',
    },
  ],
}

export const otherRepositories = (names: readonly string[], name: string): readonly string[] =>
  names.filter(other => !isSameRepository(other, name))

const units = [
  ['day', 86_400_000],
  ['hour', 3_600_000],
  ['minute', 60_000],
] as const

/** Such as "yesterday" or "2 hours ago". */
export function relativeTime(time: string, now: number): string {
  const difference = Date.parse(time) - now
  const size = Math.abs(difference)
  // Rounded to minutes first, so that it never says "60 minutes ago".
  const rounded = Math.round(size / 60_000) * 60_000
  const [unit, length] = units.find(([, ms]) => ms <= rounded) ?? []
  if (size < 60_000 || !unit) return 'just now'
  // Of half a unit, `Math.round` takes the larger number: 1 for -1.5.
  const count = Math.round(size / length) * Math.sign(difference)
  return new Intl.RelativeTimeFormat('en', { numeric: 'auto' }).format(count, unit)
}

type BringIn = { readonly branch: string; readonly copy: string; readonly repository: string }

/** Asks a thread to join what the project and GitHub each changed. `copy` holds what GitHub has. */
export const bringInBrief = ({ branch, copy, repository }: BringIn): string =>
  `This project and ${repository} on GitHub both changed ${branch}, so the two copies stopped. GitHub's version of ${branch} is on the branch ${copy} in this project's code. Start from ${branch}, merge ${copy} into your branch, settle any clashes so nothing from either side is lost, run the checks, and open a pull request into ${branch}. Don't delete ${copy}.`
