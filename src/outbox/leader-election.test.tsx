import { afterEach, expect, test } from 'vitest'
import { randomId } from '#core/random-id.ts'
import { broadcastLeaderElection } from './broadcast-leader-election.ts'
import { webLocksLeaderElection } from './leader-election.ts'

const elections = new Set<{ dispose(): void }>()
afterEach(() => {
  for (const election of elections) election.dispose()
  elections.clear()
})

const kinds = { 'Web Locks': webLocksLeaderElection, 'a broadcast channel': broadcastLeaderElection }

for (const [kind, create] of Object.entries(kinds)) {
  const windows = (count: number) => {
    const name = randomId()
    return Array.from({ length: count }, () => {
      const election = create(name)
      elections.add(election)
      const heard: boolean[] = []
      election.onLeadershipChange(leads => heard.push(leads))
      return { election, heard }
    })
  }

  test(`with ${kind} one window leads, and the next takes over when it closes`, async () => {
    const all = windows(3)
    const answers = await Promise.all(all.map(({ election }) => election.requestLeadership()))
    expect(answers.filter(Boolean)).toHaveLength(1)

    const first = all.find(({ election }) => election.isLeader())
    const others = all.filter(one => one !== first)
    first?.election.dispose()
    await expect.poll(() => others.filter(({ election }) => election.isLeader())).toHaveLength(1)
    expect(others.flatMap(({ heard }) => heard)).toEqual([true])
    expect(await first?.election.requestLeadership()).toBe(false)
  })

  test(`with ${kind} a window that no longer wants the lead doesn't get it`, async () => {
    const [one, two] = windows(2)
    await one?.election.requestLeadership()
    await two?.election.requestLeadership()
    two?.election.releaseLeadership()
    one?.election.releaseLeadership()
    await one?.election.requestLeadership()
    await expect.poll(() => one?.election.isLeader()).toBe(true)
    expect(two?.heard).toEqual([])
  })
}

test('a listener that comes late hears that this window leads', async () => {
  const election = webLocksLeaderElection(randomId())
  elections.add(election)
  await election.requestLeadership()
  const heard: boolean[] = []
  election.onLeadershipChange(leads => heard.push(leads))
  expect(heard).toEqual([])
  await Promise.resolve()
  expect(heard).toEqual([true])
})
