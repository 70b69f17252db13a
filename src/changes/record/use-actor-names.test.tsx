import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { sampleAccount } from '#modules/testing/sample-rows.ts'
import { renderWith } from '#src/backend/modules/testing/render-with.tsx'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { useActorNames } from './use-actor-names.ts'

function Names({ ids }: { readonly ids: readonly string[] }) {
  const nameOf = useActorNames(ids, id => (id === 'b1' ? 'Scout' : id))
  return <p>{[...ids, 'marlo'].map(nameOf).join(', ')}</p>
}

test('people are named as bots are, and who is neither was deleted, unless it never had an account', async () => {
  const backend = fakeBackend({ 'account.lookupMany': () => [sampleAccount('u1', { displayName: 'Mara' })] })
  renderWith(backend, <Names ids={['u1', 'b1', 'x9']} />, 'me')
  await expect.element(page.getByText('Mara, Scout, Deleted user, marlo')).toBeVisible()
})

test('nobody is called deleted because they couldn’t be read', async () => {
  const lookUp = vi.fn().mockRejectedValue(new Error('Not now.'))
  renderWith(fakeBackend({ 'account.lookupMany': lookUp }), <Names ids={['u1', 'b1']} />, 'me')
  await expect.poll(() => lookUp.mock.calls.length).toBe(1)
  await expect.element(page.getByText('…, Scout, marlo')).toBeVisible()
})
