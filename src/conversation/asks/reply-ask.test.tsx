import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { FakeModules } from '#src/backend/modules/testing/fake-modules.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { ReplyAsk } from './reply-ask.tsx'

vi.mock(import('#src/backend/backend.ts'), async original => ({ ...(await original()), currentProfileId: () => 'me' }))

const part = {
  type: 'ask',
  id: 'a1',
  request: 'Which?',
  options: [{ value: 'x', label: 'This' }],
  status: 'waiting',
} as const
const reply = { status: 'done', parts: [], for: 'Ada', for_id: 'me' } as const

test('only the person whom a bot works for answers it', async () => {
  const backend = fakeBackend({ 'ask.answer': () => Promise.reject(new Error('No')) })
  const asked = (personId: string) => (
    <FakeModules backend={backend}>
      <ReplyAsk part={part} reply={{ ...reply, for_id: personId }} bot="Tide" />
    </FakeModules>
  )
  const { rerender } = render(asked('somebody'))
  const choice = page.getByRole('button', { name: 'This: Tide' })
  await expect.element(choice).toBeDisabled()
  rerender(asked('me'))
  await userEvent.click(choice)
  await expect.poll(backend.inputs).toMatchObject([{ id: 'a1', value: 'x' }])
})
