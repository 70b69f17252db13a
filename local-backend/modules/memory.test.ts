import { expect, test } from 'vitest'
import { memory } from '#modules/memory/contract.ts'
import { server } from '#modules/server/contract.ts'
import { startTestBackend } from '../testing/test-backend.ts'

const { signUp, letIn } = await startTestBackend()
const [ann, bo] = [await signUp('ann'), await signUp('bo')]
const { id: serverId, placeId } = await ann.call(server, 'create', { name: 'Garden club', clientKey: 'k' })
letIn(serverId, bo)

const entry = { placeId, name: 'watering', description: 'When', type: 'project', text: 'Only in the evening' } as const

test('an entry is written over by its name, found by its words, and known without its text', async () => {
  const first = await ann.call(memory, 'write', entry)
  expect(first).toMatchObject({ id: `${placeId}:watering`, writtenBy: ann.id })
  expect(await ann.call(memory, 'write', entry)).toEqual(first)
  await expect(bo.call(memory, 'write', entry)).rejects.toMatchObject({ code: 'FORBIDDEN' })
  const second = await ann.call(memory, 'write', { ...entry, description: 'How late' })
  expect(second).toMatchObject({ writtenAt: first.writtenAt, description: 'How late' })

  const [summary] = await bo.call(memory, 'list', { placeId })
  expect(summary).not.toHaveProperty('text')
  expect(await bo.call(memory, 'search', { placeId, query: 'EVENING' })).toMatchObject([{ snippet: entry.text }])
  expect(await bo.call(memory, 'search', { placeId, query: 'evening', type: 'user' })).toEqual([])
  await ann.call(memory, 'remove', { placeId, name: 'watering' })
  await expect(bo.call(memory, 'read', { placeId, name: 'watering' })).rejects.toMatchObject({ code: 'NOT_FOUND' })
})

test('a full index takes no new name', async () => {
  for (let index = 0; index < 200; index++) await ann.call(memory, 'write', { ...entry, name: `n${index}` })
  await expect(ann.call(memory, 'write', entry)).rejects.toMatchObject({ code: 'INDEX_FULL' })
  expect(await ann.call(memory, 'write', { ...entry, name: 'n0', text: 'New' })).toMatchObject({ text: 'New' })
  expect(await ann.call(memory, 'list', { placeId })).toHaveLength(200)
})
