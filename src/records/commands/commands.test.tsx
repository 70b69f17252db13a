import { expect, test } from 'vitest'
import { eventually } from '#core/testing/eventually.ts'
import { RpcError } from '#frontend/live/rpc-error.ts'
import { fakeBackend, lateAnswer } from '../testing/fake-backend.ts'
import { atEnd, cardOf, openRecords, openStore, settled } from '../testing/windows.ts'

const TAKEN = new RpcError('TAKEN', 'This title is taken.', 409)
const fail = (error: Error) => () => {
  throw error
}

async function openBoard(backend: ReturnType<typeof fakeBackend>, options = {}) {
  backend.answers['card.list'] ??= () => [cardOf('a'), cardOf('b')]
  const records = openRecords(backend, options)
  const query = records.collections.Card.query({ projectId: 'p1' })
  atEnd(query.subscribe(() => {}))
  await eventually(() => expect(query.getSnapshot().status).toBe('ready'))
  return { ...records, titles: () => query.getSnapshot().data.map(card => card.title) }
}

test('an answer’s rows are there when the command settles, and a removed row is gone', async () => {
  const backend = fakeBackend({
    'card.create': () => cardOf('c', 2, { title: 'New' }),
    'card.remove': ({ id }) => ({ id }),
  })
  const { commands, titles } = await openBoard(backend)
  const create = commands.create({ projectId: 'p1', title: 'New' }, { requestId: 'r1' })
  expect(create.requestId).toBe('r1')
  expect((await create.settled).id).toBe('c')
  expect(titles()).toEqual(['Card a', 'Card b', 'New'])

  const remove = commands.remove({ id: 'a' })
  expect(await remove.result).toEqual({ ok: true, value: { id: 'a' } })
  expect(titles()).toEqual(['Card b', 'New'])
  expect(backend.inputs().slice(1)).toEqual([
    { projectId: 'p1', title: 'New', requestId: 'r1' },
    { id: 'a', requestId: remove.requestId },
  ])
  expect(remove.requestId).not.toBe(commands.remove({ id: 'a' }).requestId)
})

test('an optimistic change shows at once and is taken back when the command fails', async () => {
  const late = lateAnswer()
  const { commands, titles } = await openBoard(fakeBackend({ 'card.rename': late.answer }))
  const { result } = commands.rename({ id: 'a', title: 'Mine' }, { requestId: 'r1' })
  expect(titles()).toEqual(['Mine', 'Card b'])
  late.reject(TAKEN)
  expect(await result).toEqual({ ok: false, error: TAKEN })
  expect(TAKEN).toMatchObject({ code: 'TAKEN', requestId: 'r1', status: 409 })
  expect(titles()).toEqual(['Card a', 'Card b'])
})

test('of two changes of the same thing the later one counts, however slow the first is', async () => {
  const late = lateAnswer()
  const answers: Record<string, () => unknown> = { One: late.answer, Two: () => cardOf('a', 3, { title: 'Two' }) }
  const backend = fakeBackend({ 'card.rename': ({ title }) => answers[String(title)]?.() ?? cardOf('b', 2) })
  const { commands, titles } = await openBoard(backend)
  const direct = { direct: true }
  const first = commands.rename({ id: 'a', title: 'One' }, direct)
  const second = commands.rename({ id: 'a', title: 'Two' }, direct)
  await commands.rename({ id: 'b', title: 'Other' }, direct).settled
  expect(backend.inputs().slice(1)).toMatchObject([{ title: 'One' }, { title: 'Other' }])

  late.reject(TAKEN)
  expect(await first.result).toMatchObject({ ok: false })
  await second.settled
  expect(titles()).toEqual(['Two', 'Card b'])
})

test('an answer that breaks the contract fails the command and changes no row', async () => {
  const { commands, titles } = await openBoard(fakeBackend({ 'card.create': () => ({ id: 'c' }) }))
  await expect(commands.create({ projectId: 'p1', title: 'New' }).settled).rejects.toMatchObject({
    code: 'INTERNAL',
    message: expect.stringMatching("^card.create answer doesn't match the contract: "),
  })
  expect(titles()).toEqual(['Card a', 'Card b'])
})

test('views that list a command are read again after it succeeded', async () => {
  const backend = fakeBackend({ 'card.rename': fail(TAKEN) })
  const { commands, views } = await openBoard(backend)
  atEnd(views.list({ projectId: 'p1' }).subscribe(() => {}))
  await settled()
  const reads = () => backend.called().filter(name => name === 'card.list').length
  const before = reads()
  await commands.rename({ id: 'a', title: 'Mine' }).result
  await settled()
  expect(reads()).toBe(before)

  backend.answers['card.rename'] = () => cardOf('a', 2, { title: 'Mine' })
  await commands.rename({ id: 'a', title: 'Mine' }).settled
  await settled()
  expect(reads()).toBe(before + 1)
})

test('a sign-out cancels what began before it, and a late answer changes nothing', async () => {
  const late = lateAnswer()
  const store = openStore()
  const { commands, titles } = await openBoard(fakeBackend({ 'card.rename': late.answer }), { persistence: store })
  const before = commands.rename({ id: 'a', title: 'Mine' })
  const cleared = store.clearAll()
  await expect(before.settled).rejects.toMatchObject({ message: 'Session cleared', code: 'INTERNAL' })
  await cleared
  late.resolve(cardOf('a', 2, { title: 'Mine' }))
  await settled()
  expect(titles()).toEqual([])
  await commands.rename({ id: 'a', title: 'Mine' }).settled
})

test('commands end with their records', async () => {
  const { commands, dispose } = await openBoard(fakeBackend({ 'card.rename': lateAnswer().answer }))
  const running = commands.rename({ id: 'a', title: 'Mine' })
  dispose()
  for (const { settled } of [running, commands.rename({ id: 'a', title: 'Mine' })]) {
    await expect(settled).rejects.toThrow('Disposed')
  }
})
