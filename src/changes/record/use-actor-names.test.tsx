import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { sampleAccount } from '#modules/testing/sample-rows.ts'
import { FakeModules } from '#src/backend/modules/testing/fake-modules.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { useActorNames } from './use-actor-names.ts'

function Names({ ids }: { readonly ids: readonly string[] }) {
  const nameOf = useActorNames(ids, id => (id === 'b1' ? 'Scout' : id))
  return <p>{[...ids, 'marlo'].map(nameOf).join(', ')}</p>
}

test('people are named as bots are, and who is neither was deleted, unless it never had an account', async () => {
  const backend = fakeBackend({ 'account.lookupMany': () => [sampleAccount('u1', { displayName: 'Mara' })] })
  render(
    <FakeModules backend={backend} viewerId="me">
      <Names ids={['u1', 'b1', 'x9']} />
    </FakeModules>,
  )
  await expect.element(page.getByText('Mara, Scout, Deleted user, marlo')).toBeVisible()
})

test('nobody is called deleted because they couldn’t be read', async () => {
  const lookUp = vi.fn().mockRejectedValue(new Error('Not now.'))
  render(
    <FakeModules backend={fakeBackend({ 'account.lookupMany': lookUp })} viewerId="me">
      <Names ids={['u1', 'b1']} />
    </FakeModules>,
  )
  await expect.poll(() => lookUp.mock.calls.length).toBe(1)
  await expect.element(page.getByText('…, Scout, marlo')).toBeVisible()
})
