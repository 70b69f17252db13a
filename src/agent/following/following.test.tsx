import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { FakeSocket } from '#src/lib/testing/fake-socket.ts'
import { render } from '#src/lib/testing/render.tsx'
import { Menu, Section } from '../components/testing/kit-page.tsx'
import { isApplyingFollow } from './applying.ts'
import { type FollowHost, setFollowHost } from './follow-host.ts'
import type { FollowPlace } from './follow-messages.ts'
import { followClicks, followers, followingState } from './follow-stores.ts'
import { markFollowDrifted, onFollowEnd, startFollowing, stopFollowing } from './following.ts'
import { followMe, kickFollower, leadAsBot, sendFollowLayout, stopLeadingAsBot } from './leading.ts'
import { followAgent } from './page-view.ts'

let place: FollowPlace
const own = { navigationOpen: true, openedItems: { cards: 'c1' } }
const host = {
  getRoute: vi.fn<FollowHost['getRoute']>(() => '/channels/s/c'),
  getPlace: () => place,
  getLayout: vi.fn<FollowHost['getLayout']>(() => own),
  applyLayout: vi.fn<FollowHost['applyLayout']>(),
  restoreLayout: vi.fn<FollowHost['restoreLayout']>(),
  navigate: vi.fn<FollowHost['navigate']>(),
}
let removeHost = () => {}

beforeEach(() => {
  place = { kind: 'channel', serverId: 's', channelId: 'c' }
  FakeSocket.all = []
  vi.stubGlobal('WebSocket', FakeSocket)
  vi.clearAllMocks()
  removeHost = setFollowHost(host)
})
afterEach(async () => {
  stopFollowing()
  removeHost()
  vi.useRealTimers()
  vi.unstubAllGlobals()
  await vi.waitFor(() => expect(isApplyingFollow()).toBe(false))
})

const newest = () => {
  const socket = FakeSocket.all.at(-1)
  if (!socket) throw new Error('Nobody has connected.')
  return socket
}
const mara = { kind: 'user', id: 'mara', name: 'Mara' } as const
const ben = { kind: 'user', id: 'ben', name: 'Ben' } as const
const snapshot = { seq: 1, route: '/channels/s/c', layout: {}, ui: [], scroll: [] }
const settled = () => vi.waitFor(() => expect(isApplyingFollow()).toBe(false))

test('a leader shows the page only to those who follow, and nothing of a private place', async () => {
  const stop = followMe('me')
  const socket = newest().open()
  expect(socket.url).toMatch(/^ws.*\/follow\/user%3Ame$/)
  sendFollowLayout()
  expect(socket.sent).toEqual([])
  socket.say('follow.followers', { followers: [{ id: 'ben', name: 'Ben' }, { id: 7 }] })
  expect(followers.get()).toEqual([{ id: 'ben', name: 'Ben' }])
  await vi.waitFor(() => expect(socket.types()).toEqual(['follow.snapshot']))
  expect(socket.sent[0]).toMatchObject({ seq: 1, route: '/channels/s/c', place, layout: own })

  place = { kind: 'private' }
  sendFollowLayout()
  socket.say('follow.requestSnapshot')
  expect(socket.sent.slice(1)).toEqual([
    { type: 'follow.snapshot', seq: 2, place: { kind: 'private' }, route: '', layout: {}, ui: [] },
  ])
  kickFollower('ben')
  expect(socket.sent.at(-1)).toEqual({ type: 'follow.kick', followerId: 'ben' })
  stop()
  expect(followers.get()).toEqual([])
})

test('a bot that leads says so, and says goodbye', () => {
  leadAsBot('b1', 'Scout', 'Search')
  const socket = newest()
  expect(new URL(socket.url).search).toBe('?role=leader&botName=Scout')
  stopLeadingAsBot('b1')
  socket.open()
  expect(socket.types()).toEqual(['follow.release'])
  expect(socket.readyState).toBe(3)
})

test('the page shows what the leader shows, and is as before at the end', async () => {
  startFollowing(ben)
  startFollowing(mara)
  const socket = newest().open()
  socket.say('follow.snapshot', {
    ...snapshot,
    route: '/channels/s/other',
    layout: { navigationOpen: false, foldedCategories: 'all', panelWidths: { side: 400 } },
    ui: [{ component: 'switch' }, null],
    leaderName: 'Mara L.',
    step: 'Plans',
  })
  await vi.waitFor(() => expect(host.navigate).toHaveBeenCalledWith('/channels/s/other'))
  expect(host.applyLayout).toHaveBeenCalledWith({ navigationOpen: false, panelWidths: { side: 400 } })
  expect(followingState.get()).toMatchObject({ status: 'live', name: 'Mara L.', step: 'Plans' })
  await settled()

  markFollowDrifted()
  expect(followingState.get()).toMatchObject({ drifted: true })
  socket.say('follow.layout', { seq: 2, layout: { showMembers: true } })
  await vi.waitFor(() => expect(followingState.get()).toMatchObject({ drifted: false }))
  await vi.waitFor(() => expect(host.applyLayout).toHaveBeenLastCalledWith({ showMembers: true }))
  expect(host.applyLayout).toHaveBeenCalledWith(expect.objectContaining({ navigationOpen: false, showMembers: true }))

  socket.say('follow.private')
  expect(followingState.get()).toMatchObject({ status: 'private' })
  stopFollowing()
  expect(host.getLayout).toHaveBeenCalledTimes(1)
  expect(host.restoreLayout).toHaveBeenCalledExactlyOnceWith(own)
  expect(followingState.get()).toBeNull()
})

test('where nobody follows, a leader’s menu closes and the page’s sections stay open', async () => {
  render(
    <>
      <Section label="Channels">plans</Section>
      <Menu label="Go to" items={{ Settings: () => {} }} />
    </>,
  )
  startFollowing(mara)
  const socket = newest().open()
  socket.say('follow.status', { live: true })
  await followAgent.act({
    steps: ['Channels', 'Go to'].map(ref => ({ ref, action: 'setOpen', args: [true] })),
  })
  const open = () => followAgent.snapshot().flatMap(({ component, open: isOpen }) => (isOpen ? [component] : []))
  expect(open()).toEqual(['collapsible', 'menu'])
  socket.say('follow.private')
  await expect.poll(open).toEqual(['collapsible'])
  await settled()
  expect(open()).toEqual(['collapsible'])
})

test('what was open where the following began stays closed elsewhere', () => {
  startFollowing(mara)
  host.getRoute.mockReturnValueOnce('/channels/s/other')
  stopFollowing()
  expect(host.restoreLayout).toHaveBeenCalledExactlyOnceWith({ navigationOpen: true })
})

test.each([
  [4000, 'stopped_by_leader'],
  [4003, 'forbidden'],
])('a connection that ends with %i is over', (code, reason) => {
  const onEnd = vi.fn()
  const stop = onFollowEnd(onEnd)
  startFollowing(mara)
  newest().open().end(code)
  stop()
  expect(onEnd).toHaveBeenCalledExactlyOnceWith({ name: 'Mara', reason })
  expect(followingState.get()).toBeNull()
})

test('a lost connection is tried again, and once more when the network is back', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  startFollowing(mara)
  newest().open().say('follow.status', { live: true })
  expect(followingState.get()).toMatchObject({ status: 'live' })
  for (const wait of [1000, 2000, 5000, 15_000, 30_000]) {
    newest().end(1006)
    expect(followingState.get()).toMatchObject({ status: 'connecting' })
    const count = FakeSocket.all.length
    await vi.advanceTimersByTimeAsync(wait - 1)
    expect(FakeSocket.all).toHaveLength(count)
    await vi.advanceTimersByTimeAsync(1)
    expect(FakeSocket.all).toHaveLength(count + 1)
  }
  newest().end(1006)
  await vi.advanceTimersByTimeAsync(600_000)
  expect(FakeSocket.all).toHaveLength(6)
  window.dispatchEvent(new Event('online'))
  await vi.advanceTimersByTimeAsync(0)
  expect(FakeSocket.all).toHaveLength(7)
})

test('the last five presses show, for a moment', () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  startFollowing(mara)
  const socket = newest().open()
  for (const x of [0, 0.1, 0.2, 0.3, 0.4, 0.5]) {
    socket.say('follow.cursor', { id: 'mara', name: 'Mara', x, y: 0, click: true })
  }
  expect(followClicks.get().map(({ x }) => x)).toEqual([0.1, 0.2, 0.3, 0.4, 0.5])
  vi.advanceTimersByTime(550)
  expect(followClicks.get()).toEqual([])
})
