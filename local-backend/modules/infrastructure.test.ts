import { expect, test } from 'vitest'
import { infrastructure } from '#modules/infrastructure/contract.ts'
import { server } from '#modules/server/contract.ts'
import { startTestBackend } from '../testing/test-backend.ts'

const { signUp } = await startTestBackend()
const ann = await signUp('ann')
const { placeId } = await ann.call(server, 'create', { name: 'Garden club', clientKey: 'k' })
const code = (value: string) => expect.objectContaining({ code: value })

test('a design and its views are saved only over what they were made from', async () => {
  const node = { id: 'db', type: 'database', name: 'Plants', setting: 'DB', source: '', x: 0, y: 0 }
  const graph = { nodes: [node], edges: [] }
  expect(await ann.call(infrastructure, 'get', { placeId })).toMatchObject({ version: 0, graph: { nodes: [] } })
  expect(await ann.call(infrastructure, 'save', { placeId, version: 0, graph })).toMatchObject({ version: 1, graph })
  await expect(ann.call(infrastructure, 'save', { placeId, version: 0, graph })).rejects.toEqual(code('CONFLICT'))

  const view = { id: 'costs', title: 'Costs', sources: [], definition: { root: 'a' } }
  const save = (revision: number, title = 'Costs') =>
    ann.call(infrastructure, 'saveView', { placeId, revision, view: { ...view, title } })
  await save(0)
  await expect(save(0)).rejects.toEqual(code('CONFLICT'))
  expect(await save(1, 'Spending')).toMatchObject({
    revision: 2,
    views: [{ title: 'Spending', definition: { root: 'a' } }],
  })
  const remove = (revision: number) => ann.call(infrastructure, 'deleteView', { placeId, revision, id: 'costs' })
  expect(await remove(2)).toEqual({ revision: 3, views: [] })
  await expect(remove(3)).rejects.toEqual(code('NOT_FOUND'))
})
