import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { sessionFetch } from './session-fetch.ts'

beforeEach(() => void vi.stubGlobal('navigator', { onLine: true }))
afterEach(() => void vi.unstubAllGlobals())

const open = (answer: () => Promise<Response>) => sessionFetch(answer, () => 'https://b.test')

test('gives uploads their full address, but leaves what people wrote', async () => {
  const body = { icon: '/api/uploads/i.png', text: 'see "/api/uploads/i.png"', files: [{ url: '/api/uploads/f' }] }
  const answer = await open(async () => Response.json(body, { status: 201 }))('/api/bootstrap', {})
  expect(answer.status).toBe(201)
  expect(await answer.json()).toEqual({
    icon: 'https://b.test/api/uploads/i.png',
    text: 'see "/api/uploads/i.png"',
    files: [{ url: 'https://b.test/api/uploads/f' }],
  })
  const page = new Response('"/api/uploads/', { headers: { 'content-type': 'text/html' } })
  expect(await open(async () => page)('/x', {})).toBe(page)
})

test('names a request that got no answer', async () => {
  await expect(open(() => Promise.reject(new TypeError('Failed to fetch')))('/x', {})).rejects.toThrow(
    expect.objectContaining({ name: 'NoAnswerError' }),
  )
})
