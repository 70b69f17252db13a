import { binding } from '#modules/binding/contract.ts'
import { environment } from '#modules/environment/contract.ts'
import { repositoryKey } from '#modules/git-host/repository-key.ts'
import { projectStore } from '#modules/git-host/project-code.ts'
import { instructions } from '#modules/instructions/contract.ts'
import { mirror } from '#modules/mirror/contract.ts'
import { output } from '#modules/output/contract.ts'
import { trigger } from '#modules/trigger/contract.ts'
import { codeStores, connections, type Repository } from '../places/repositories.ts'
import { mirrors } from '../places/mirrors.ts'
import { firings } from '../places/triggers.ts'
import type { Sample } from './parts.ts'

const REPOSITORIES: readonly Repository[] = [
  {
    name: 'tidepool/app',
    private: true,
    branches: [
      { name: 'main', tip: 'a41c09e' },
      { name: 'release', tip: '77be102', own: ['Say thank you on the last page', 'Fix a typo on the first page'] },
      { name: 'old-map', tip: '0c2d9f4' },
    ],
  },
  { name: 'tidepool/website', private: false, branches: [{ name: 'main', tip: '5d3e8b1' }] },
  { name: 'tidepool/tide-tables', private: true, branches: [] },
]

/** What the threads of the project work with: its code, their sandbox, and what they are told. */
export function fillCode({ call, change, serverId, projectId, idOf, hoursAgo }: Sample) {
  const [mara, jonas] = [idOf('mara'), idOf('jonas')]
  const placeId = projectId
  const attach = (kind: string, thingId: string, by = jonas) =>
    call(by, binding, 'attach', { kind, thingId, placeId }, hoursAgo(600))

  change(({ store }) => {
    connections(store).put(serverId, REPOSITORIES)
    codeStores(store).put(projectId, true)
  }, hoursAgo(610))
  const ours = repositoryKey(projectStore(projectId))
  const theirs = repositoryKey({ host: 'github', name: 'tidepool/app', via: serverId })
  attach('repository', ours)
  attach('repository', theirs)
  fillMirror()

  const sandbox = {
    placeId,
    name: 'Node 24 with a phone',
    setup: 'npm ci\nnpx playwright install chromium',
    packages: ['ffmpeg'],
    variables: { TZ: 'Europe/Lisbon', SYNC_BATCH: '50' },
  }
  const { id } = call(jonas, environment, 'create', sandbox, hoursAgo(590))
  const secret = { name: 'Map tiles', hosts: ['tiles.example.com'], header: 'Authorization', prefix: 'Bearer ' }
  call(jonas, environment, 'addSecret', { placeId, id, ...secret, value: 'sample' }, hoursAgo(580))
  attach('environment', id)

  const text =
    'People use this app outside, with wet hands and bad signal. Prefer what works without a network, and test it that way.\n\nNever lose a find.'
  const told = call(mara, instructions, 'create', { title: 'Project instructions', text }, hoursAgo(570))
  attach('instructions', told.id, mara)

  const url = 'https://www.example.com/beta'
  call(
    idOf('lucia'),
    output,
    'attach',
    { projectId, kind: 'link', title: 'Where people sign up for the test', url },
    hoursAgo(60),
  )

  function fillMirror() {
    call(jonas, mirror, 'link', { placeId, ours, theirs }, hoursAgo(600))
    change(context => {
      const known = mirrors.rows(context.store).get(placeId)
      if (!known) return
      const matchedAt = context.now
      const pause = { ours: '19f3ab7', theirs: '77be102', reason: 'bothChanged' } as const
      mirrors.change(context, known, {
        matchedAt,
        branches: [
          { name: 'main', state: 'inStep', agreed: 'a41c09e', matchedAt },
          { name: 'release', state: 'paused', agreed: '3b8e55d', pause },
          {
            name: 'old-map',
            state: 'paused',
            agreed: '0c2d9f4',
            pause: { reason: 'removedOnOurs', theirs: '0c2d9f4' },
          },
        ],
      })
    }, hoursAgo(5))
  }
}

/** What the project does by itself. */
export function fillSchedule({ call, change, projectId: placeId, idOf, hoursAgo }: Sample) {
  const timeZone = 'Europe/Lisbon'
  const recap = call(
    idOf('mara'),
    trigger,
    'create',
    {
      placeId,
      kind: 'schedule',
      name: 'Morning recap',
      what: 'Sum up what was finished since yesterday, and what waits for somebody.',
      repeat: { every: 'day', time: '09:00', timeZone },
    },
    hoursAgo(300),
  )
  const nightly = call(
    idOf('jonas'),
    trigger,
    'create',
    {
      placeId,
      kind: 'schedule',
      name: 'Sync test at night',
      what: 'Send 500 finds over the slowest connection, and say how long it took.',
      repeat: { every: 'day', time: '02:30', timeZone },
    },
    hoursAgo(200),
  )
  call(idOf('jonas'), trigger, 'pause', { id: nightly.id }, hoursAgo(20))
  const source = { kind: 'github', key: 'release.published' }
  const what = 'Write the release notes for the store, in words that walkers understand.'
  call(
    idOf('lucia'),
    trigger,
    'create',
    { placeId, kind: 'github', name: 'Release notes', what, source },
    hoursAgo(150),
  )

  const ran = (daysAgo: number, known: typeof recap, why?: string) =>
    change(
      context => {
        const { id: triggerId, kind, name, what: words, madeBy } = known
        const to = { kind: 'coordinator', id: placeId }
        const firing = { triggerId, placeId, kind, name, what: words, to, actedFor: madeBy, firedBy: madeBy, why }
        const cause = `${triggerId}:${context.now}`
        firings.make(context, { ...firing, cause, outcome: why ? 'failed' : 'ran' }, 'fired')
      },
      dayAt(daysAgo, known.repeat?.time),
    )
  ran(2, recap)
  ran(1, recap)
  ran(1, nightly, 'The sandbox didn’t start.')
}

const dayAt = (daysAgo: number, time = '00:00') => {
  const day = new Date(Date.now() - daysAgo * 24 * 3_600_000).toISOString().slice(0, 10)
  return new Date(`${day}T${time}:00Z`)
}
