import { expect, test } from 'vitest'
import { streamScopeForTopic } from '#live/stream-scope.ts'
import { model } from '#modules/model/contract.ts'
import { addProject } from '../places/projects.ts'
import { startTestBackend } from '../testing/test-backend.ts'

const { url, signUp, change } = await startTestBackend()
const ann = await signUp('ann')
const bo = await signUp('bo')
const placeId = 'project-1'
change(context =>
  addProject(context, {
    id: placeId,
    name: 'Shed',
    members: [{ id: ann.id, kind: 'person', rights: ['read', 'write'] }],
  }),
)

test('the narrowest place that sets a model for a step decides', async () => {
  const thread = `${placeId}/thread/t-1`
  const write = async () => await ann.call(model, 'forStep', { placeId: thread, step: 'write' })
  expect(await write()).toMatchObject({ source: 'default', setAt: null })
  await ann.call(model, 'setStep', { placeId, step: 'write', model: 'openai/gpt-5.4-mini', effort: 'high' })
  expect(await write()).toMatchObject({ source: 'wider', setAt: placeId, provider: 'openai', effort: 'high' })
  await ann.call(model, 'setStep', { placeId: thread, step: 'write', model: 'zeta/quick' })
  expect(await write()).toMatchObject({ source: 'here', setAt: thread, provider: 'zeta' })
  const cleared = { placeId: thread, step: 'write' } as const
  expect(await ann.call(model, 'clearStep', cleared)).toMatchObject({ model: 'zeta/quick' })
  expect(await ann.call(model, 'clearStep', cleared)).toBeNull()
  const root = { placeId: 'everywhere', step: 'write', model: 'zeta/quick' } as const
  await expect(ann.call(model, 'setStep', root)).rejects.toMatchObject({ code: 'ROOT_PLACE' })
})

test.each([placeId, ann.id])('a key of %s is checked and forgotten but for its end', async place => {
  const set = (key: string) => ann.call(model, 'set', { placeId: place, provider: 'anthropic', key })
  await expect(set('nonsense')).rejects.toMatchObject({ code: 'INVALID_KEY' })
  await set('sk-ant-0123456789')
  expect(await ann.call(model, 'status', { placeId: place })).toMatchObject({ provider: 'anthropic', hint: '6789' })
  expect(await ann.call(model, 'clear', { placeId: place })).toEqual({ cleared: true })
  expect(await ann.call(model, 'status', { placeId: place })).toBeNull()
})

test('another device hears of a person’s own key, and nobody else does', async () => {
  await ann.call(model, 'set', { placeId: ann.id, provider: 'anthropic', key: 'sk-ant-0123456789' })
  const follow = ({ token }: typeof ann) =>
    fetch(url + streamScopeForTopic(`places:${ann.id}:models`), { headers: { authorization: `Bearer ${token}` } })
  expect(await (await follow(ann)).json()).toContainEqual(expect.objectContaining({ event: 'keySet' }))
  expect((await follow(bo)).status).toBe(403)
})
