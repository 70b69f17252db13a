import { expect, onTestFinished, test, vi } from 'vitest'
import { RpcError } from '#frontend/live/rpc-error.ts'
import {
  sampleAccount,
  sampleBot,
  sampleChannel,
  sampleChat,
  sampleMember,
  sampleProject,
  sampleServer,
} from '#modules/testing/sample-rows.ts'
import { renderWith } from '#src/backend/modules/testing/render-with.tsx'
import { memberLook } from '#src/people/looks/member-look.ts'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { useAccounts } from './use-accounts.ts'
import { useAllChannels } from './use-all-channels.ts'
import { useDirectChats } from './use-direct-chats.ts'
import { useFriends } from './use-friends.ts'
import { useNamedPeople, usePeople } from './use-people.ts'
import { useServerView } from './use-server-view.ts'

vi.mock(import('#src/backend/backend.ts'), async original => ({ ...(await original()), currentProfileId: () => 'me' }))

type Backend = ReturnType<typeof fakeBackend>

/** Answers what the hook gives now. */
function use<Value>(backend: Backend, useValue: () => Value) {
  const shown: Value[] = []
  function Screen() {
    shown.push(useValue())
    return null
  }
  renderWith(backend, <Screen />, 'me')
  return Object.assign(() => shown.at(-1) as Value, { all: shown })
}

const people = (from: number, to: number, own = {}) =>
  Array.from({ length: to - from }, (_, index) => sampleMember(`p${from + index}`, own))
const lookupMany = ({ ids }: Record<string, unknown>) => (ids as string[]).map(id => sampleAccount(id))
const gone = () => {
  throw new RpcError('NOT_FOUND', 'No such server', 404)
}

test('the channels of all servers are those of now; a closed server takes none but its own', async () => {
  const servers = [sampleServer('s1', { name: 'Shore' }), sampleServer('s2')]
  const channels = [sampleChannel('c1'), sampleChannel('p1'), sampleChannel('c9', { archived: true })]
  const backend = fakeBackend({
    'server.mine': () => ({ items: servers }),
    'project.list': () => [sampleProject('p1', { state: 'archived' })],
    'channel.list': ({ serverId }) => (serverId === 's1' ? { items: channels } : gone()),
  })
  const channelsNow = use(backend, () => useAllChannels())
  const named = () => channelsNow().data?.map(({ _id, server_name }) => `${_id} in ${server_name}`)
  await expect.poll(named).toEqual(['c1 in Shore'])
  await expect.poll(() => channelsNow().fetching).toBe(false)
  expect(channelsNow().error).toBeUndefined()

  channels.push(sampleChannel('c2'))
  backend.publish('servers:s1:channels', 'created', sampleChannel('c2'))
  await expect.poll(named).toEqual(['c1 in Shore', 'c2 in Shore'])

  servers[0] = sampleServer('s1', { name: 'Harbour' })
  backend.publish('servers:s1', 'changed', servers[0])
  await expect.poll(named).toEqual(['c1 in Harbour', 'c2 in Harbour'])

  servers.shift()
  backend.publish('members:me:servers', 'removed', { serverId: 's1', memberId: 'me', by: 'owner' })
  await expect.poll(named).toEqual([])
})

test('a screen without need of them reads nothing', async () => {
  const backend = fakeBackend()
  const all = use(backend, () => [useAllChannels(false), usePeople(false)])
  await new Promise(resolve => setTimeout(resolve, 50))
  expect(backend.called()).toEqual([])
  expect(all()).toMatchObject([{ fetching: false }, { fetching: false }])
})

test('a server shows all its people and what the viewer may do', async () => {
  const members = [...people(0, 149), sampleMember('bot1', { kind: 'bot' })]
  const backend = fakeBackend({
    'server.get': () => sampleServer('s1', { kind: 'business' }),
    'channel.list': () => ({ items: [sampleChannel('c1'), sampleChannel('p1', { archived: true })] }),
    'member.list': ({ cursor }) =>
      cursor ? { items: members.slice(100) } : { items: members.slice(0, 100), next: 'second' },
    'project.list': () => [sampleProject('p1')],
    'capability.checkMany': ({ actorId, object }) => ({
      actorId,
      object,
      allowed: ['can_invite', 'can_fly'],
      scopeId: 'server:s1',
    }),
    'capability.check': asked => ({ ...asked, allowed: true }),
    'account.lookupMany': lookupMany,
  })
  const server = use(backend, () => useServerView('s1'))
  await expect.poll(() => server().data?.members.length).toBe(149)
  await expect.poll(() => server().data?.members[148]).toMatchObject({ status: 'online' })
  expect(server().data).toMatchObject({
    channels: [{ _id: 'c1' }, { _id: 'p1', bot_archived: true }],
    can: ['can_invite', 'seat'],
  })

  backend.answers['server.get'] = gone
  await server().refetch()
  await expect.poll(() => server().data).toBeNull()
})

test('450 people are looked up in three calls, and stay while they are read again', async () => {
  const members = people(0, 450)
  const backend = fakeBackend({
    'server.mine': () => ({ items: [sampleServer('s1'), sampleServer('s2')] }),
    'member.list': ({ serverId, cursor = '0' }) => {
      if (serverId === 's2') return gone()
      const start = Number(cursor)
      return { items: members.slice(start, start + 100), ...(start < 400 && { next: String(start + 100) }) }
    },
    'account.lookupMany': lookupMany,
  })
  const known = use(backend, () => usePeople())
  await expect.poll(() => known().data?.length).toBe(450)
  const sizes = () => backend.inputs().flatMap(input => (input as { ids?: string[] }).ids?.length ?? [])
  expect(sizes()).toEqual([200, 200, 50])

  const before = known.all.length
  const listed = backend.called().length
  await known().refetch()
  await expect.poll(() => backend.called().length).toBeGreaterThan(listed + 5)
  await expect.poll(() => known().fetching).toBe(false)
  expect(known.all.slice(before).every(({ data }) => data?.length === 450)).toBe(true)
})

test('direct chats never show ids in place of names, and new ones come by themselves', async () => {
  const chats = [sampleChat('d1', ['me', 'ana']), sampleChat('d2', ['me', 'bot1']), sampleChat('d3', ['me'])]
  const backend = fakeBackend({
    'directChat.mine': () => ({ items: chats }),
    'bot.list': () => ({ items: [sampleBot('bot1')] }),
    'account.lookupMany': ({ ids }) => (ids as string[]).map(id => sampleAccount(id, { displayName: `${id}!` })),
  })
  const direct = use(backend, () => useDirectChats())
  const named = (data = direct().data) => data?.map(({ user }) => user.display ?? user.name)
  await expect.poll(() => named()).toEqual(['ana!', 'Scout'])

  chats.unshift(sampleChat('d4', ['me', 'bo']))
  backend.publish('members:me:directChats', 'joined', { chatId: 'd4', memberId: 'me' })
  await expect.poll(() => named()).toEqual(['bo!', 'ana!', 'Scout'])

  // A message moves its chat up.
  chats.push(...chats.splice(0, 1))
  backend.publish('members:me:reads', 'unread', { userId: 'me', placeId: 'dm:d1' })
  await expect.poll(() => named()).toEqual(['ana!', 'Scout', 'bo!'])
  const shown = direct.all.flatMap(({ data }) => (data ? [named(data)?.join()] : []))
  expect([...new Set(shown)]).toEqual(['ana!,Scout', 'bo!,ana!,Scout', 'ana!,Scout,bo!'])
})

test('who reads the same accounts shares one lookup', async () => {
  const backend = fakeBackend({ 'account.lookupMany': lookupMany })
  const both = use(backend, () => [useAccounts(['bo', 'ana', '']), useAccounts(['ana', 'bo', 'ana'])])
  await expect.poll(() => both().map(({ size }) => size)).toEqual([2, 2])
  expect(backend.called()).toEqual(['account.lookupMany'])

  backend.answers['account.lookupMany'] = () => [sampleAccount('bo', { displayName: 'Bo' })]
  backend.publish('accounts:me', 'any', { id: 'bo' })
  await expect.poll(() => both().map(known => known.get('bo')?.displayName)).toEqual(['Bo', 'Bo'])
  expect(backend.inputs().at(-1)).toEqual({ ids: ['bo'] })
})

test('a status is gone when its time has passed, though nobody tells of it', async () => {
  vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  const customUntil = new Date(Date.now() + 60_000).toISOString()
  const backend = fakeBackend({
    'account.lookupMany': () => [sampleAccount('bo', { customStatus: 'Away', customUntil })],
  })
  const ids = ['bo']
  const statuses = use(backend, () => useNamedPeople(ids)?.map(person => memberLook(person).custom))
  await expect.poll(() => statuses()).toEqual(['Away'])
  vi.advanceTimersByTime(61_000)
  await expect.poll(() => statuses()).toEqual([undefined])
})

test('the first 200 people to reach are those of direct chats, then those of servers', async () => {
  const partners = people(0, 100).map(({ memberId }) => memberId)
  const backend = fakeBackend({
    'directChat.mine': () => ({ items: [sampleChat('d1', ['me', 'bot1', ...partners])] }),
    'server.mine': () => ({ items: [sampleServer('s1')] }),
    'member.list': () => ({ items: [sampleMember('me'), sampleMember('bot2', { kind: 'bot' }), ...people(50, 300)] }),
    'account.lookupMany': lookupMany,
  })
  const friends = use(backend, () => useFriends())
  expect(friends()).toMatchObject({ data: undefined, fetching: true })
  await expect.poll(() => friends().data?.map(({ id }) => id)).toEqual(people(0, 200).map(({ memberId }) => memberId))
  expect(friends().areCut).toBe(true)
})
