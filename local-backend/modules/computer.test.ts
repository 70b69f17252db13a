import { afterEach, expect, test, vi } from 'vitest'
import { computer } from '#modules/computer/contract.ts'
import { startTestBackend } from '../testing/test-backend.ts'

const { signUp } = await startTestBackend()
const [ann, bo] = [await signUp('ann'), await signUp('bo')]
afterEach(() => vi.useRealTimers())

const connect = (deviceId: string) => ann.call(computer, 'connect', { deviceId, name: deviceId })

test('a project’s threads run on one computer, and a computer that falls silent is away', async () => {
  await expect(ann.call(computer, 'get')).rejects.toMatchObject({ code: 'NOT_FOUND' })
  await connect('desk')
  await connect('laptop')
  expect((await ann.call(computer, 'list')).map(({ id }) => id)).toEqual(['laptop', 'desk'])
  for (const deviceId of ['desk', 'laptop']) {
    await ann.call(computer, 'runHere', { deviceId, projectId: 'p', on: true })
  }
  expect((await ann.call(computer, 'list')).map(({ projects }) => projects)).toEqual([['p'], []])
  const allowed = await ann.call(computer, 'allow', { folder: '/code' })
  expect(await ann.call(computer, 'allow', { folder: '/code' })).toEqual(allowed)
  expect(allowed).toMatchObject({ id: 'laptop', folders: ['/code'], online: true })

  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 46_000 })
  await connect('desk')
  const shown = await ann.call(computer, 'list')
  expect(shown.map(({ id, online }) => [id, online])).toEqual([
    ['desk', true],
    ['laptop', false],
  ])
})

test('a call runs once, keeps its first answer, and can be called off', async () => {
  await connect('desk')
  await connect('laptop')
  const ask = (more = {}) =>
    ann.call(computer, 'ask', { kind: 'run', folder: '/code', command: 'ls', sessionId: 's', ...more })
  const [first, second] = [await ask(), await ask({ deviceId: 'desk' })]
  const waiting = async (deviceId: string) => (await ann.call(computer, 'waiting', { deviceId })).calls
  expect(await waiting('laptop')).toEqual([first])
  expect(await waiting('desk')).toEqual([first, second])

  const begin = (id: string, person = ann) => person.call(computer, 'begin', { id })
  await expect(begin(first.id, bo)).rejects.toMatchObject({ code: 'NOT_FOUND' })
  expect(await begin(first.id)).toMatchObject({ state: 'taken' })
  await expect(begin(first.id)).rejects.toMatchObject({ code: 'NOT_WAITING' })
  for (const stdout of ['a', 'b']) await ann.call(computer, 'answer', { id: first.id, outcome: { stdout } })
  expect(await ann.call(computer, 'result', { id: first.id })).toMatchObject({
    state: 'done',
    outcome: { stdout: 'a' },
  })

  expect(await ann.call(computer, 'cancel', {})).toEqual({ cancelled: [] })
  expect(await ann.call(computer, 'cancel', { sessionId: 'other', deviceId: 'desk' })).toEqual({ cancelled: [] })
  expect(await ann.call(computer, 'cancel', { sessionId: 's' })).toEqual({ cancelled: [second.id] })
  await expect(begin(second.id)).rejects.toMatchObject({ code: 'NOT_WAITING' })
})
