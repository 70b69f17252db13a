import { expect, test } from 'vitest'
import { signedInUser } from './session-answer.ts'

const user = { id: 'a-1', username: 'ann', email: 'ann@example.com' }

test.each([
  [200, { user }, user],
  [200, null, null],
  [200, { user: null }, null],
  [401, { code: 'UNAUTHORIZED' }, null],
])('%i with %o says who is signed in', async (status, body, who) => {
  expect(await signedInUser(Response.json(body, { status }))).toEqual(who)
})

test.each([
  [503, '{}'],
  [429, 'null'],
  [200, '{}'],
  [200, '<html>'],
  [401, ' <html>Sign in to the hotel’s network'],
])('%i with %s says nothing', async (status, body) => {
  await expect(signedInUser(new Response(body, { status }))).rejects.toThrow()
})
