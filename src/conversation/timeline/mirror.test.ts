import { expect, test } from 'vitest'
import type { Branch, Mirror, Pause } from '#modules/mirror/data.ts'
import { linkedRowKey, mirrorPauseKeys, unlinkedRowKey } from './mirror-keys.ts'
import { mirrorNotice, unlinkedLine } from './mirror-notice.ts'
import { mirrorStatus } from './mirror-status.ts'

const mirror: Mirror = {
  id: 'm',
  placeId: 'p',
  ours: 'artifacts:p',
  theirs: 'github:tide/app#s-1',
  state: 'on',
  branches: [],
  tagsRefused: [],
  linkedBy: 'u1',
  createdAt: '2026-05-01T08:00:00.000Z',
  updatedAt: '2026-05-03T08:00:00.000Z',
}
const paused = (name: string, pause: Pause): Branch => ({ name, state: 'paused', pause })
const withBranches = (...branches: Branch[]): Mirror => ({ ...mirror, branches })
const person = (id: string) => (id === 'u1' ? 'Mara' : 'Someone')
const ago = () => '2 hours ago'

/** What the timeline says about the mirror's stops. */
const notices = (known: Mirror) =>
  mirrorPauseKeys(known).map(key => {
    const { icon, before, branch = '', after, link } = mirrorNotice(key, { person })
    return `${icon} ${before}${branch}${after} ${link}`
  })

test('a stop of the whole mirror hides those of its branches', () => {
  const known = withBranches(paused('main', { reason: 'bothChanged' }), paused('x', { reason: 'connectionGone' }))
  expect(notices(known)).toEqual(['pause Stopped copying to GitHub: the connection is gone See why'])
  expect(mirrorStatus(known, { ago, linkedBy: 'Mara' })).toMatchObject({
    line: 'Paused. The GitHub connection Mara linked this through is gone.',
    ways: [{ kind: 'linkAgain' }, { kind: 'tryAgain' }],
    rows: [],
  })
  expect(mirrorPauseKeys({ ...known, state: 'closed' })).toEqual([])
})

test.each<[Pause, string[]]>([
  [{ reason: 'bothChanged' }, ['pause Stopped copying a|b to GitHub: both sides changed See why']],
  [{ reason: 'bothChanged', thread: 't1' }, []],
  [
    { reason: 'fileTooBig', ours: '1', theirs: '2' },
    ['pause Stopped copying a|b from GitHub: over the size limit See why'],
  ],
  [{ reason: 'refused' }, ['pause Stopped copying a|b to GitHub: GitHub refused it See why']],
  [
    { reason: 'refused', detail: ` no |\n way ${'x'.repeat(200)}` },
    [`pause Stopped copying a|b to GitHub: GitHub refused it: no / way ${'x'.repeat(151)} See why`],
  ],
  [{ reason: 'removedOnTheirs' }, ['help A branch was removed on GitHub: a|b Answer']],
])('the pause %j of a branch is told', (pause, expected) =>
  expect(notices(withBranches(paused('a|b', pause)))).toEqual(expected),
)

test('the linked and the unlinked repository are named without what they were linked through', () => {
  const closed: Mirror = { ...mirror, state: 'closed', unlinkedBy: 'u2' }
  expect(mirrorNotice(linkedRowKey(mirror), { person }).before).toBe('Linked to tide/app by Mara.')
  const unlinked = 'Unlinked from tide/app by Someone. This project’s code stays here.'
  expect(mirrorNotice(unlinkedRowKey(closed), { person }).before).toBe(unlinked)
  expect(unlinkedLine(closed, person)).toBe(unlinked)
})

test.each<[Mirror, string, string]>([
  [mirror, 'matched', 'Nothing matched yet.'],
  [{ ...mirror, matchedAt: mirror.createdAt }, 'matched', 'Matched 2 hours ago.'],
  [withBranches(paused('a', { reason: 'removedOnOurs' })), 'matched', '1 question.'],
  [
    withBranches(
      paused('a', { reason: 'removedOnOurs' }),
      paused('b', { reason: 'protected' }),
      paused('c', { reason: 'bothChanged', thread: 't' }),
    ),
    'paused',
    '2 branches are paused. 1 question.',
  ],
])('the status sums up its branches', (known, state, summary) =>
  expect(mirrorStatus(known, { ago })).toMatchObject({ state, line: `Stays in step with GitHub. ${summary}` }),
)

test('an action says which branch it is about', () => {
  const known = withBranches(paused('old-map', { reason: 'removedOnOurs' }), paused('main', { reason: 'bothChanged' }))
  const { rows } = mirrorStatus(known, { ago, branchName: branch => `“${branch}”` })
  expect(rows.flatMap(({ actions }) => actions.map(({ name, branch }) => [branch, name]))).toEqual([
    ['old-map', 'Remove it on GitHub too: “old-map”'],
    ['old-map', 'Put it back in this project: “old-map”'],
    ['main', 'Bring GitHub’s changes into “main”'],
    ['main', 'Overwrite “main” on GitHub'],
  ])
})
