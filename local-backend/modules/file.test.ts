import { expect, test } from 'vitest'
import { file } from '#modules/file/contract.ts'
import { addProject } from '../places/projects.ts'
import { startTestBackend } from '../testing/test-backend.ts'

const { signUp, change, url } = await startTestBackend()
const [ann, bo] = [await signUp('ann'), await signUp('bo')]
const placeId = 'p-1'
change(context => {
  const members = [ann, bo].map(({ id }) => ({ id, kind: 'person' as const, rights: ['read', 'write'] as never }))
  addProject(context, { id: placeId, name: 'Offline release', members })
})

const code = (value: string) => expect.objectContaining({ code: value })
const words = 'High water comes at six'
const photo = new Uint8Array([137, 80, 0, 255])

async function begin(name: string, contentType: string, size: number) {
  const { file: begun, upload } = await ann.call(file, 'begin', { placeId, name, contentType, size })
  const put = (body: string | typeof photo, type = contentType) =>
    fetch(url + upload.path, { method: upload.method, body, headers: { 'content-type': type } })
  return { one: { placeId, id: begun.id }, put }
}

test('a file is added in three steps, found by its text, and served to whoever has its link', async () => {
  const { one, put } = await begin('tide.txt', 'text/plain', words.length)
  await expect(ann.call(file, 'complete', one)).rejects.toEqual(code('NOT_UPLOADED'))
  await expect(ann.call(file, 'link', one)).rejects.toEqual(code('NOT_READY'))
  await put(words, 'text/html')
  await expect(ann.call(file, 'complete', one)).rejects.toEqual(code('MISMATCH'))
  await put(words)
  await expect(bo.call(file, 'complete', one)).rejects.toEqual(code('NOT_YOURS'))
  expect(await ann.call(file, 'complete', one)).toMatchObject({ state: 'ready' })
  await expect(ann.call(file, 'complete', one)).rejects.toEqual(code('MOVE_NOT_ALLOWED'))

  const found = await bo.call(file, 'search', { placeId, query: 'WATER' })
  expect(found).toMatchObject([{ file: one, snippet: words }])
  expect(await bo.call(file, 'read', { ...one, offset: 5, limit: 5 })).toMatchObject({ text: 'water', next: 10 })
  expect([(await put(words)).status, (await put(words.toUpperCase())).status]).toEqual([200, 403])
  const { path } = await bo.call(file, 'link', one)
  expect(await (await fetch(url + path)).text()).toBe(words)
})

test('a removed file is served no more, and keeps its record', async () => {
  const { one, put } = await begin('crab.png', 'image/png', photo.length)
  await put(photo)
  await ann.call(file, 'complete', one)
  await expect(bo.call(file, 'read', one)).rejects.toEqual(code('NOT_TEXT'))
  const { path } = await bo.call(file, 'link', one)

  await ann.call(file, 'remove', one)
  await expect(bo.call(file, 'link', one)).rejects.toEqual(code('REMOVED'))
  expect((await fetch(url + path)).status).toBe(404)
  expect((await bo.call(file, 'list', { placeId })).map(({ name }) => name)).toEqual(['tide.txt'])
  expect(await bo.call(file, 'get', one)).toMatchObject({ state: 'removed' })
})
