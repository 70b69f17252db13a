import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { sampleAccount } from '#modules/testing/sample-rows.ts'
import { FakeModules } from '#src/backend/modules/testing/fake-modules.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { useActorNames } from './use-actor-names.ts'

function Names({ ids }: { readonly ids: readonly string[] }) {
  const nameOf = useActorNames(ids, id => (id === 'b1' ? 'Scout' : id))
  return <p>{ids.map(nameOf).join(', ')}</p>
}

test('people are named as bots are, and who is neither was deleted', async () => {
  const backend = fakeBackend({ 'account.lookupMany': () => [sampleAccount('u1', { displayName: 'Mara' })] })
  render(
    <FakeModules backend={backend} viewerId="me">
      <Names ids={['u1', 'b1', 'x9']} />
    </FakeModules>,
  )
  await expect.element(page.getByText('Mara, Scout, Deleted user')).toBeVisible()
})
