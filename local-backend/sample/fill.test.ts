import { expect, test } from 'vitest'
import { readState } from '#modules/read-state/contract.ts'
import { server } from '#modules/server/contract.ts'
import { accounts } from '../people/accounts.ts'
import { startTestBackend } from '../testing/test-backend.ts'
import { fillSample } from './fill.ts'
import { SAMPLE_PASSWORD } from './people.ts'

const { post, call, change } = await startTestBackend()

test('an empty backend gets people who can sign in and have something to read, once', async () => {
  for (const _ of [1, 2]) fillSample({ call, change })
  const people = change(({ store }) => [...accounts(store).values()].filter(({ kind }) => kind === 'person'))
  expect(people).toHaveLength(5)
  for (const { id, email } of people) {
    const answer = await post('/api/auth/sign-in/email', { email, password: SAMPLE_PASSWORD })
    expect(answer.status).toBe(200)
    expect(call(id, server, 'mine', {}).items.map(({ name }) => name)).toEqual(['Tidepool', 'Shore Watchers'])
    expect(call(id, readState, 'mine', {}).items).not.toEqual([])
  }
})
