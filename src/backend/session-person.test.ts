import { expect, test } from 'vitest'
import { findSignedIn } from './session-person.ts'

test.each([
  { refusal: 'nothing', body: '', nobody: true },
  { refusal: 'JSON', body: '{"code":"UNAUTHENTICATED"}', nobody: true },
  { refusal: 'a proxy’s page', body: '\n<!doctype html><title>Guest network</title>', nobody: false },
])('a 401 with $refusal means that nobody is signed in: $nobody', async ({ body, nobody }) => {
  const found = findSignedIn(async () => new Response(body, { status: 401 }))
  expect(await found.then(person => person === undefined).catch(() => false)).toBe(nobody)
})
