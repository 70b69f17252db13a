import { expect, test } from 'vitest'
import { card } from '#modules/card/contract.ts'
import { inbox } from '#modules/inbox/contract.ts'
import { project } from '#modules/project/contract.ts'
import { addProject } from '../places/projects.ts'
import { startTestBackend } from '../testing/test-backend.ts'

const { signUp, change, url } = await startTestBackend()
const [ann, bo, cy] = [await signUp('ann'), await signUp('bo'), await signUp('cy')]
const projectId = 'p-1'
change(context => {
  const members = [
    { id: ann.id, kind: 'person' as const, rights: ['read' as const, 'write' as const] },
    { id: bo.id, kind: 'person' as const, rights: ['read' as const] },
  ]
  addProject(context, { id: projectId, name: 'Offline release', members })
  addProject(context, { id: 'p-2', name: 'Offline maps', members })
})

const code = (value: string) => expect.objectContaining({ code: value })
const make = (title: string, more = {}) => ann.call(card, 'create', { projectId, title, ...more })
const board = async (person = bo) =>
  (await person.call(card, 'list', { projectId })).map(({ title, state }) => `${state} ${title}`)

test('cards move over the board, keep their numbers, and tell what happened', async () => {
  const [one, two] = [await make('One'), await make('Two')]
  expect([one.key, two.key]).toEqual(['OFFL-1', 'OFFL-2'])
  expect((await make('Elsewhere', { projectId: 'p-2' })).key).toBe('OFFL2-1')
  await ann.call(card, 'finish', { projectId, id: one.id })
  await ann.call(card, 'finish', { projectId, id: one.id })
  await ann.call(card, 'place', { projectId, id: two.id, order: 0.5 })
  await make('Three')
  expect(await board()).toEqual(['open Two', 'open Three', 'done One'])
  const history = await bo.call(card, 'history', { projectId, id: one.id })
  expect(history.map(({ kind, detail }) => [kind, detail])).toEqual([
    ['made', undefined],
    ['moved', 'done'],
  ])
  await ann.call(card, 'remove', { projectId, id: two.id })
  expect((await make('Four')).number).toBe(4)
})

test('only editors change the board, and only its readers see it', async () => {
  const { id } = await make('Closed')
  const one = { projectId, id }
  await expect(bo.call(card, 'rename', { ...one, title: 'x' })).rejects.toEqual(code('FORBIDDEN'))
  await expect(board(cy)).rejects.toEqual(code('FORBIDDEN'))
  await expect(cy.call(project, 'get', { id: projectId })).rejects.toEqual(code('NOT_FOUND'))
  const follow = (person: typeof ann) =>
    fetch(`${url}/streams/project/${projectId}`, { headers: { authorization: `Bearer ${person.token}` } })
  expect([(await follow(bo)).status, (await follow(cy)).status]).toEqual([200, 403])

  const { id: commentId } = await ann.call(card, 'comment', { ...one, text: 'Hm' })
  const edit = { ...one, commentId, text: 'Well' }
  await expect(bo.call(card, 'editComment', edit)).rejects.toEqual(code('NOT_ALLOWED'))
  await ann.call(card, 'editComment', edit)
  expect(await bo.call(card, 'comments', one)).toMatchObject([{ text: 'Well', by: ann.id }])
})

test('cards don’t wait for themselves', async () => {
  const [a, b, c] = [await make('A'), await make('B'), await make('C')]
  const block = (id: string, blockerId: string) => ann.call(card, 'addBlocker', { projectId, id, blockerId })
  await block(a.id, b.id)
  await block(b.id, c.id)
  await expect(block(c.id, a.id)).rejects.toMatchObject({ message: 'That blocker would create a cycle' })
  await expect(block(a.id, a.id)).rejects.toMatchObject({ message: 'A card cannot block itself' })
  const hang = (id: string, parentId?: string) => ann.call(card, 'setParent', { projectId, id, parentId })
  await hang(a.id, b.id)
  await expect(hang(b.id, a.id)).rejects.toEqual(code('CYCLE_DETECTED'))
  await expect(hang(b.id, 'none')).rejects.toEqual(code('PARENT_NOT_FOUND'))

  await ann.call(card, 'remove', { projectId, id: b.id })
  const left = await bo.call(card, 'get', { projectId, id: a.id })
  expect(left).toMatchObject({ blockedByIds: [] })
  expect(left).not.toHaveProperty('parentId')
})

test('a proposed change lands when a person agrees', async () => {
  const one = { projectId, id: (await make('Draft', { body: 'Old' })).id }
  await expect(ann.call(card, 'agree', one)).rejects.toEqual(code('NO_PROPOSAL'))
  await ann.call(card, 'propose', { ...one, body: 'New' })
  expect(await ann.call(card, 'agree', one)).toMatchObject({ body: 'New' })
  expect(await ann.call(card, 'get', one)).not.toHaveProperty('proposal')
})

test('a card is on its owner’s list until it is done', async () => {
  const one = { projectId, id: (await make('Yours', { owner: { kind: 'person', id: bo.id } })).id }
  expect((await bo.call(inbox, 'mine')).items).toMatchObject([{ kind: 'card', title: 'Yours', thingId: one.id }])
  await ann.call(card, 'finish', one)
  expect(await bo.call(inbox, 'count')).toEqual({ open: 0 })
  await ann.call(card, 'reopen', one)
  expect(await bo.call(inbox, 'count')).toEqual({ open: 1 })
  await ann.call(card, 'setOwner', one)
  expect(await bo.call(inbox, 'count')).toEqual({ open: 0 })
})

test('issue sync never answers a secret', async () => {
  const linear = { enabled: true, teamId: 't', teamKey: 'T', apiKey: 'secret' }
  await expect(ann.call(card, 'listLinearTeams', { projectId })).rejects.toEqual(code('SYNC_NOT_CONFIGURED'))
  await ann.call(card, 'configureSync', { projectId, linear, github: { enabled: true, repo: 'tidepool/app' } })
  await ann.call(card, 'configureSync', { projectId, github: null })
  const shown = await bo.call(card, 'getSync', { projectId })
  expect(shown).toMatchObject({ linear: { hasApiKey: true, hasWebhookSecret: false } })
  expect(JSON.stringify(shown)).not.toMatch(/secret"|github/)
  await expect(ann.call(card, 'importExternal', { projectId, provider: 'linear' })).rejects.toEqual(code('SYNC_FAILED'))
})
