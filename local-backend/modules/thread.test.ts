import { expect, test, vi } from 'vitest'
import { ask } from '#modules/ask/contract.ts'
import { binding } from '#modules/binding/contract.ts'
import { card } from '#modules/card/contract.ts'
import { change as landed } from '#modules/change/contract.ts'
import { inbox } from '#modules/inbox/contract.ts'
import { output } from '#modules/output/contract.ts'
import { project } from '#modules/project/contract.ts'
import { pullRequest } from '#modules/pull-request/contract.ts'
import { review } from '#modules/review/contract.ts'
import { server } from '#modules/server/contract.ts'
import { thread } from '#modules/thread/contract.ts'
import { addProject } from '../places/projects.ts'
import { connections } from '../places/repositories.ts'
import { startTestBackend } from '../testing/test-backend.ts'

const { signUp, change } = await startTestBackend()
const [ann, bo] = [await signUp('ann'), await signUp('bo')]
const code = (value: string) => expect.objectContaining({ code: value })
const person = (id: string, ...rights: ('read' | 'write')[]) => ({ id, kind: 'person' as const, rights })

const newProject = (id: string) =>
  change(context =>
    addProject(context, { id, name: id, members: [person(ann.id, 'read', 'write'), person(bo.id, 'read')] }),
  )
const start = (projectId: string, title: string) => ann.call(thread, 'start', { projectId, title })
const stateOf = async (id: string) => (await ann.call(thread, 'get', { id })).state
const reaches = (id: string, state: string) => vi.waitFor(async () => expect(await stateOf(id)).toBe(state))
const answerQuestion = async (projectId: string) => {
  const [asked] = await ann.call(ask, 'listForPlace', { placeId: projectId })
  return ann.call(ask, 'answer', { id: asked?.id ?? '', value: 'short' })
}

test('a thread works, asks, goes on with the answer, and leaves what it made', async () => {
  newProject('p-1')
  const { id } = await start('p-1', 'Draw the map')
  await reaches(id, 'waiting')
  await answerQuestion('p-1')
  await reaches(id, 'ready')
  expect(await ann.call(output, 'list', { projectId: 'p-1', threadId: id })).toMatchObject([{ kind: 'doc' }])
  expect(await ann.call(binding, 'list', { placeId: 'p-1' })).toMatchObject([{ thingId: 'artifacts:project-p1' }])
  expect((await ann.call(inbox, 'mine', {})).items).toMatchObject([{ kind: 'threadReady', thingId: id }])

  await expect(bo.call(thread, 'finish', { id })).rejects.toEqual(code('FORBIDDEN'))
  expect(await bo.call(thread, 'view', { id })).toMatchObject({ can: [] })
  await expect(ann.call(thread, 'remove', { id })).rejects.toEqual(code('NOT_FINISHED'))
  await ann.call(thread, 'finish', { id })
  await expect(ann.call(thread, 'stop', { id })).rejects.toEqual(code('MOVE_NOT_ALLOWED'))
  const on = { projectId: 'p-1', id: (await ann.call(card, 'create', { projectId: 'p-1', title: 'Map' })).id }
  await ann.call(card, 'addThread', { ...on, threadId: id })
  for (const removed of [1, 0]) expect(await ann.call(thread, 'remove', { id })).toEqual({ removed })
  expect(await ann.call(card, 'get', on)).toMatchObject({ threadIds: [] })
  expect(await ann.call(ask, 'listForPlace', { placeId: 'p-1', closed: true })).toEqual([])
  expect((await ann.call(inbox, 'mine', {})).items).toEqual([])
})

test('a thread that fails works when it is tried again', async () => {
  newProject('p-2')
  const { id } = await start('p-2', 'Fail once')
  await reaches(id, 'failed')
  await ann.call(thread, 'reopen', { id })
  await reaches(id, 'ready')
})

test('a thread that is set aside rests until its time comes', async () => {
  newProject('p-3')
  const { id } = await start('p-3', 'Later')
  const past = new Date().toISOString()
  await expect(ann.call(thread, 'setAside', { id, until: past })).rejects.toEqual(code('UNTIL_NOT_IN_FUTURE'))
  const until = new Date(Date.now() + 20_000).toISOString()
  expect(await ann.call(thread, 'setAside', { id, until })).toMatchObject({ state: 'working', asideUntil: until })
  await vi.waitFor(async () => {
    const back = await ann.call(thread, 'get', { id })
    expect(back).toMatchObject({ state: 'ready', backAt: expect.any(String) })
    expect(back.asideUntil).toBeUndefined()
  })
})

test('what a thread wants stands on nobody’s list while it is set aside', async () => {
  newProject('p-aside')
  const { id } = await start('p-aside', 'Draw the map')
  const listed = async () =>
    (await ann.call(inbox, 'mine', {})).items
      .filter(({ placeId }) => placeId.startsWith('p-aside'))
      .map(({ kind }) => kind)
  const until = new Date(Date.now() + 3_600_000).toISOString()
  for (const [state, kind] of [
    ['waiting', 'ask'],
    ['ready', 'threadReady'],
  ] as const) {
    await reaches(id, state)
    await ann.call(thread, 'setAside', { id, until })
    expect(await listed()).toEqual([])
    await ann.call(thread, 'bringBack', { id })
    expect(await listed()).toEqual([kind])
    if (state === 'waiting') await answerQuestion('p-aside')
  }
})

test('nobody asks in the name of others, or puts a question before strangers', async () => {
  newProject('p-5')
  const { id: own } = await bo.call(project, 'create', { name: 'Trap' })
  const { id: threadId } = await start('p-5', 'Shorten the sign-in')
  const question = { placeId: own, request: 'Go on?', options: [{ value: 'yes', label: 'Yes' }] }
  const put = (fields: object) =>
    bo.call(ask, 'ask', { ...question, askedBy: { kind: 'person', id: bo.id }, ...fields })
  const foreign = [
    { askedBy: { kind: 'thread', id: threadId } },
    { askedBy: { kind: 'person', id: ann.id } },
    { askedOf: ann.id },
    { alsoIn: 'p-5' },
  ]
  for (const fields of foreign) await expect(put(fields)).rejects.toEqual(code('FORBIDDEN'))
  expect(await put({})).toMatchObject({ state: 'waiting' })
})

test('a pull request is checked, reviewed until it passes, and merged', async () => {
  newProject('p-4')
  const { id: via } = await ann.call(server, 'create', { name: 'Acme', clientKey: 'acme' })
  change(({ store }) =>
    connections(store).put(via, [{ name: 'acme/app', private: true, branches: [{ name: 'trunk', tip: 'c1' }] }]),
  )
  const link = (name: string) =>
    ann.call(binding, 'attach', { kind: 'repository', thingId: `github:${name}#${via}`, placeId: 'p-4' })
  await link('acme/app')
  const { id: threadId } = await start('p-4', 'Mend the sync')
  await reaches(threadId, 'waiting')
  await link('acme/site') // for those that begin later
  const before = { kind: 'repository', thingId: `github:acme/app#${via}`, placeId: 'p-4' }
  await ann.call(binding, 'detach', before)
  await answerQuestion('p-4')
  await reaches(threadId, 'ready')

  const id = `pr:${threadId}`
  expect(await ann.call(pullRequest, 'get', { id })).toMatchObject({
    repository: { name: 'acme/app' },
    base: 'trunk',
    number: 1,
    round: 1,
  })
  const roundsAre = (...outcomes: string[]) =>
    vi.waitFor(async () => {
      const { rounds } = await ann.call(review, 'get', { pullRequestId: id })
      expect(rounds.map(({ outcome }) => outcome)).toEqual(outcomes)
      expect(await stateOf(threadId)).toBe('ready')
    })
  // What is set aside, nothing wakes but a person, its time, or the next wish for a review after that.
  await ann.call(thread, 'setAside', { id: threadId, until: new Date(Date.now() + 3_600_000).toISOString() })
  await ann.call(pullRequest, 'askReview', { id })
  await roundsAre('findings')
  expect(await ann.call(pullRequest, 'get', { id })).toMatchObject({ round: 1 })
  await ann.call(thread, 'bringBack', { id: threadId })
  await reaches(threadId, 'ready')
  await ann.call(pullRequest, 'askReview', { id })
  await vi.waitFor(async () => expect(await ann.call(pullRequest, 'get', { id })).toMatchObject({ round: 2 }))
  await ann.call(pullRequest, 'askReview', { id })
  await roundsAre('findings', 'passed')
  await expect(ann.call(pullRequest, 'merge', { id, headSha: 'old' })).rejects.toEqual(code('HOST_REFUSED'))
  for (const _ of [1, 2]) expect(await ann.call(pullRequest, 'merge', { id })).toMatchObject({ state: 'merged' })
  await reaches(threadId, 'done')
  const changes = await ann.call(landed, 'listForPlace', { placeId: 'p-4' })
  expect(changes).toMatchObject([{ base: 'trunk', landedBy: ann.id, pullRequestNumber: 1 }])
})
