import { expect, test } from 'vitest'
import { server } from '#modules/server/contract.ts'
import { startTestBackend } from '../../local-backend/testing/test-backend.ts'
import { serverInvite } from './server-invite.ts'

test('only a public server has a page for everybody', async () => {
  const { url, signUp } = await startTestBackend()
  const { token, call } = await signUp('ann')
  const { id } = await call(server, 'create', { name: 'Garden club', clientKey: 'k' })
  const invite = () => serverInvite(url, { token: async () => token }, id)
  expect(await invite()).toBeUndefined()
  await call(server, 'setVisibility', { id, visibility: 'public' })
  expect(await invite()).toBe(`${url}/s/${id}`)
})
