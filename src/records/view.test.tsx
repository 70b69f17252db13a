import { expect, test } from 'vitest'
import { eventually } from '#core/testing/eventually.ts'
import { z } from '#core/zod.ts'
import { defineContract } from '#core/contract.ts'
import { RpcError } from '#frontend/live/rpc-error.ts'
import { backgroundMessageRecords } from '#modules/background-message/records.ts'
import { directChatRecords } from '#modules/direct-chat/records.ts'
import { serverRecords } from '#modules/server/records.ts'
import { sampleServer } from '#modules/testing/sample-rows.ts'
import { createListeners } from '#src/lib/listeners.ts'
import { createRecords } from './create-records.ts'
import { fakeBackend, lateAnswer } from './testing/fake-backend.ts'
import { atEnd, cardOf, openRecords, openStore, settled } from './testing/windows.ts'
import { createView, type View } from './view.ts'

const TOPIC = 'projects:p1:cards'
const [one, two] = [[cardOf('a')], [cardOf('a'), cardOf('b')]]

/** Follows a view as a screen does. */
function follow(view: Pick<View, 'subscribe' | 'getSnapshot'>) {
  const states: unknown[] = []
  atEnd(view.subscribe(() => states.push(view.getSnapshot())))
  return states
}

test('only the latest answer counts, and an equal one changes nothing', async () => {
  const backend = fakeBackend({ 'card.list': () => one })
  const { views } = openRecords(backend)
  const view = views.list({ projectId: 'p1', limit: 5 })
  expect(views.list({ limit: 5, projectId: 'p1' })).toBe(view)
  expect(view.getSnapshot()).toEqual({ status: 'loading' })
  const states = follow(view)
  await eventually(() => expect(view.getSnapshot()).toEqual({ status: 'ready', data: one }))

  const [lost, next] = [lateAnswer(), lateAnswer()]
  backend.answers['card.list'] = lost.answer
  void view.refresh()
  await settled()
  backend.answers['card.list'] = next.answer
  backend.reconnect()
  next.resolve(two)
  await eventually(() => expect(view.getSnapshot().data).toEqual(two))
  lost.resolve([])
  await settled()
  expect(view.getSnapshot().data).toEqual(two)

  backend.answers['card.list'] = () => structuredClone(two)
  await view.refresh()
  const late = lateAnswer()
  backend.answers['card.list'] = late.answer
  const dropped = view.refresh()
  view.seed(one)
  late.resolve(two)
  await dropped
  expect(states).toEqual([one, two, one].map(data => ({ status: 'ready', data })))
})

test('after a lost connection a view is read once, also when it had waited for it', async () => {
  const backend = fakeBackend({ 'card.list': () => one })
  const { views } = openRecords(backend)
  const view = views.list({ projectId: 'p1' })
  follow(view)
  await eventually(() => expect(view.getSnapshot().status).toBe('ready'))
  const before = backend.called().length
  backend.reconnect(0)
  await settled()
  expect(backend.called().length).toBe(before)
  backend.reconnect(Date.now() + 1)
  await settled()
  expect(backend.called().length).toBe(before + 1)
})

test('news that come faster than answers make none of them worthless', async () => {
  const backend = fakeBackend({ 'card.list': () => one })
  const view = openRecords(backend).views.list({ projectId: 'p1' })
  follow(view)
  await eventually(() => expect(view.getSnapshot().data).toEqual(one))
  const [first, second] = [lateAnswer(), lateAnswer()]
  backend.answers['card.list'] = first.answer
  for (let count = 0; count < 20; count++) {
    backend.publish(TOPIC, 'updated', cardOf('a', count))
    await settled()
  }
  expect(backend.called()).toHaveLength(2)

  backend.answers['card.list'] = second.answer
  first.resolve(two)
  await eventually(() => expect(view.getSnapshot().data).toEqual(two))
  expect([view.isReading(), backend.called().length]).toEqual([true, 3])
  second.resolve(one)
  await eventually(() => expect([view.isReading(), view.getSnapshot().data]).toEqual([false, one]))
})

test('a refresh waits for no other, and the latest counts', async () => {
  const backend = fakeBackend({})
  const view = openRecords(backend).views.list({ projectId: 'p1' })
  const [first, second] = [lateAnswer(), lateAnswer()]
  const reads = [first, second].map(({ answer }) => {
    backend.answers['card.list'] = answer
    return view.refresh()
  })
  second.resolve(two)
  await reads[1]
  first.resolve(one)
  await reads[0]
  expect(view.getSnapshot()).toEqual({ status: 'ready', data: two })
})

test('events that come together cause one read, and a failure keeps the data', async () => {
  const backend = fakeBackend({ 'card.list': () => one })
  const { views } = openRecords(backend)
  const view = views.list({ projectId: 'p1' })
  follow(view)
  await eventually(() => expect(view.getSnapshot().status).toBe('ready'))

  const down = new RpcError('INTERNAL', 'Down.', 503)
  backend.answers['card.list'] = () => {
    throw down
  }
  for (let count = 0; count < 100; count++) backend.publish(TOPIC, 'updated', cardOf('a', count))
  backend.publish(TOPIC, 'moved', cardOf('a'))
  await eventually(() => expect(view.getSnapshot()).toEqual({ status: 'error', data: one, error: down }))
  expect(backend.called()).toHaveLength(2)

  backend.answers['card.list'] = () => two
  backend.reconnect()
  await eventually(() => expect(view.getSnapshot()).toEqual({ status: 'ready', data: two }))
  backend.refuse(TOPIC)
  expect(view.getSnapshot()).toEqual({
    status: 'error',
    data: two,
    error: expect.objectContaining({ code: 'FORBIDDEN' }),
  })
})

test('who was let in again isn’t taken for refused while the view is read', async () => {
  const backend = fakeBackend({ 'card.list': () => one })
  const view = openRecords(backend).views.list({ projectId: 'p1' })
  const leave = view.subscribe(() => {})
  await eventually(() => expect(view.getSnapshot().status).toBe('ready'))
  backend.answers['card.list'] = () => {
    throw new RpcError('FORBIDDEN', 'Not allowed', 403)
  }
  await view.refresh()
  expect(view.getSnapshot().status).toBe('error')
  leave()
  await settled()
  backend.answers['card.list'] = () => two
  follow(view)
  expect(view.getSnapshot()).toEqual({ status: 'loading' })
  await eventually(() => expect(view.getSnapshot()).toEqual({ status: 'ready', data: two }))
})

test('a view doesn’t wait for its topics for long, and is read again when they are there', async () => {
  const { client, transport, called } = fakeBackend({ 'card.list': () => one })
  let arrive = () => {}
  const late = () => new Promise<() => void>(resolve => (arrive = () => resolve(() => {})))
  const view = openRecords({ client, transport: { ...transport, subscribe: late } }).views.list({ projectId: 'p1' })
  follow(view)
  await eventually(() => expect(view.getSnapshot().data).toEqual(one))
  arrive()
  await eventually(() => expect(called()).toHaveLength(2))
})

test('windows share their answers, also over a reload', async () => {
  const [first, second] = [fakeBackend({ 'card.list': () => one }), fakeBackend({ 'card.list': lateAnswer().answer })]
  const input = { projectId: 'p1' }
  const own = openRecords(first, { persistence: openStore() }).views.list(input)
  follow(own)
  await eventually(() => expect(own.getSnapshot().data).toEqual(one))

  const other = openRecords(second, { persistence: openStore() }).views.list(input)
  follow(other)
  await eventually(() => expect(other.getSnapshot().data).toEqual(one))
  first.answers['card.list'] = () => two
  await own.refresh()
  await eventually(() => expect(other.getSnapshot().data).toEqual(two))
  expect(second.called()).toHaveLength(1)
})

test('an older answer that comes late ends no read that was asked for since, and shows beside its failure', async () => {
  const store = openStore()
  const down = new RpcError('UNAVAILABLE', 'Down', 503)
  const [late, failing] = [lateAnswer(), lateAnswer()]
  const backend = fakeBackend({ 'card.list': late.answer })
  const { views } = openRecords(backend, { persistence: store })
  const [view, failed] = [views.list({ projectId: 'p1' }), views.list({ projectId: 'p2' })]
  follow(view)
  await settled()
  backend.answers['card.list'] = failing.answer
  follow(failed)
  failing.reject(down)
  await eventually(() => expect(failed.getSnapshot().error).toBe(down))

  const entries = ['p1', 'p2'].map(id => ({ id: `card.list:{"projectId":"${id}"}`, data: one }))
  void store.setViews(entries, { notifyLocal: true, askedAt: Date.now() - 1000 })
  expect(view.getSnapshot()).toEqual({ status: 'ready', data: one })
  expect(failed.getSnapshot()).toEqual({ status: 'error', data: one, error: down })
  late.resolve(two)
  await eventually(() => expect(view.getSnapshot().data).toEqual(two))
})

test('after a sign-out a view is loading, whether or not somebody follows it', async () => {
  const store = openStore()
  const backend = fakeBackend({ 'card.list': () => one })
  const { views } = openRecords(backend, { persistence: store })
  const [followed, idle] = [views.list({ projectId: 'p1' }), views.list({ projectId: 'p2' })]
  follow(followed)
  await idle.refresh()
  await eventually(() => expect([followed, idle].map(view => view.getSnapshot().data)).toEqual([one, one]))

  const late = lateAnswer()
  backend.answers['card.list'] = late.answer
  const reads = [followed.refresh(), idle.refresh()]
  await store.clearAll()
  late.resolve(two)
  await Promise.all(reads)
  expect([followed, idle].map(view => view.getSnapshot())).toEqual([{ status: 'loading' }, { status: 'loading' }])
})

test('what is deleted from the store is read again while somebody follows it', async () => {
  const store = openStore()
  const backend = fakeBackend({ 'card.list': () => two })
  const view = openRecords(backend, { persistence: store }).views.list({ projectId: 'p1' })
  const states = follow(view)
  await eventually(() => expect(view.getSnapshot().data).toEqual(two))

  backend.answers['card.list'] = () => one
  await store.deleteViewsWhere(() => true)
  await eventually(() => expect(view.getSnapshot().data).toEqual(one))
  expect(states).toEqual([{ status: 'ready', data: two }, { status: 'loading' }, { status: 'ready', data: one }])
})

test('the viewer fills the topics, not the input', async () => {
  const contract = defineContract({
    name: 'read',
    description: 'What was read.',
    data: {},
    commands: { mine: { description: 'Reads my marks.', effect: 'read', input: z.object({}), errors: {} } },
    events: {
      moved: {
        description: 'A mark moved.',
        topic: 'members:{userId}:reads',
        payload: z.object({ userId: z.string() }),
      },
    },
  })
  const backend = fakeBackend({ 'read.mine': () => 1 })
  const options = { ...backend, viewerId: 'u1' }
  const view = createView(contract, 'mine', { events: ['moved'] }, { userId: undefined }, options, createListeners())
  follow(view)
  await settled()
  expect([backend.topics(), backend.inputs()]).toEqual([['members:u1:reads'], [{}]])
})

test('a view follows topics that know its input by another name', async () => {
  const backend = fakeBackend({ 'backgroundMessage.listForPlace': () => [] })
  const { views, dispose } = createRecords(backgroundMessageRecords, backend)
  atEnd(dispose)
  follow(views.listForPlace({ placeId: 'p1' }))
  await eventually(() => expect(backend.called()).toHaveLength(1))
  backend.publish('places:p1:backgroundMessages', 'released', {})
  await eventually(() => expect(backend.called()).toHaveLength(2))
})

test('after a command every list is read again that it may have changed', async () => {
  const backend = fakeBackend({ 'card.list': () => one, 'card.create': () => cardOf('b') })
  const { views, commands } = openRecords(backend)
  for (const projectId of ['p1', 'p2']) follow(views.list({ projectId }))
  await eventually(() => expect(backend.called()).toHaveLength(2))
  await commands.create({ projectId: 'p1', title: 'New' }).settled
  await settled()
  expect(backend.inputs().slice(3)).toEqual([{ projectId: 'p1' }, { projectId: 'p2' }])
})

test('a list of what is the viewer’s own follows the topics about the viewer', async () => {
  const backend = fakeBackend({ 'directChat.mine': () => ({ items: [] }) })
  const { views, dispose } = createRecords(directChatRecords, { ...backend, viewerId: 'u1' })
  atEnd(dispose)
  follow(views.mine({ limit: 100 }))
  await eventually(() => expect(backend.topics()).toEqual(['members:u1:directChats']))
})

test('a list follows each of its rows for as long as it has it, but not their old news', async () => {
  const [a, b] = ['a', 'b'].map(id => sampleServer(id))
  const backend = fakeBackend({ 'server.mine': () => ({ items: [a, b] }) })
  const { views, dispose } = createRecords(serverRecords, { ...backend, viewerId: 'u1' })
  atEnd(dispose)
  follow(views.mine({}))
  await eventually(() =>
    expect(new Set(backend.topics())).toEqual(new Set(['members:u1:servers', 'servers:a', 'servers:b'])),
  )

  backend.publish('servers:a', 'changed', a)
  await settled()
  expect(backend.called()).toHaveLength(1)
  backend.answers['server.mine'] = () => ({ items: [b] })
  backend.publish('servers:a', 'changed', { ...a, archived: true })
  await eventually(() => expect(new Set(backend.topics())).toEqual(new Set(['members:u1:servers', 'servers:b'])))
})

test('what another build has stored is shown only if it fits, and read anew', async () => {
  const store = openStore()
  const backend = fakeBackend({ 'card.list': () => two })
  const stored = (data: unknown) => ({
    ...store,
    getCachedView: (id: string) => store.getCachedView(id) ?? { id, data, updatedAt: 1, build: 'another' },
  })
  const viewOf = (data: unknown) => openRecords(backend, { persistence: stored(data) }).views.list({ projectId: 'p1' })
  expect(viewOf(one).getSnapshot()).toEqual({ status: 'ready', data: one })
  const view = viewOf({ items: one })
  expect(view.getSnapshot()).toEqual({ status: 'loading' })
  follow(view)
  await eventually(() => expect(view.getSnapshot().data).toEqual(two))
})
