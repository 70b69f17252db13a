import { expect, test } from 'vitest'
import type { RecordsSpec } from '#core/records-spec.ts'
import type { RecordsCache } from '#src/records/records-cache.ts'
import { liveWarmers } from './live-warmers.ts'

/** Notes each view that is read, and knows one project. */
function fakeRecords() {
  const read: string[] = []
  const snapshots: Readonly<Record<string, unknown>> = {
    'project.list': [
      { id: 'p1', state: 'active' },
      { id: 'old', state: 'archived' },
    ],
    'channel.list': {
      items: [
        { id: 'p1', kind: 'text' },
        { id: 'old', kind: 'text' },
        { id: 'c1', kind: 'text' },
      ],
    },
  }
  const recordsOf = ({ contract }: RecordsSpec) => ({
    views: new Proxy(
      {},
      {
        get: (_, view: string) => (input: object) => ({
          getSnapshot: () => ({ status: 'ready', data: snapshots[`${contract.name}.${view}`] }),
          refresh: async () => void read.push(`${contract.name}.${view} ${Object.values(input).join(' ')}`.trim()),
        }),
      },
    ),
  })
  return { warmers: liveWarmers({ recordsOf } as unknown as RecordsCache), read }
}

test.each<[string, (warmers: ReturnType<typeof liveWarmers>) => Promise<void>, string[]]>([
  [
    'a channel',
    w => w.warmChannel('s1', 'c1'),
    ['channel.listThreads s1 c1 true', 'channel.pins channel:c1', 'message.list channel:c1 50'],
  ],
  ['a direct chat', w => w.warmDm('d1'), ['channel.pins dm:d1', 'message.list dm:d1 50']],
  ['the direct chats as a server', w => w.warmServer('dms'), []],
  ['health', w => w.warmHealth('s1'), ['health.listIncidents server:s1 50', 'health.listPulses server:s1 24']],
  ['the board', w => w.warmCards('s1'), ['card.list p1', 'channel.list s1 true', 'project.list', 'thread.list p1']],
])('warming %s reads what its screen shows', async (_, warm, views) => {
  const { warmers, read } = fakeRecords()
  await warm(warmers)
  expect(read.toSorted()).toEqual(views)
})

test('a project is warmed as a whole, without a list of messages', async () => {
  const { warmers, read } = fakeRecords()
  await warmers.warmChannel('s1', 'p1')
  expect(read).toHaveLength(7)
  expect(read.join()).not.toContain('message.list')
})
