import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import '#design/sheets.css'
import { renderWith } from '#src/backend/modules/testing/render-with.tsx'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { ThreadModelPicker } from './thread-model-picker.tsx'

test('the menu closes with the choice, and the next one waits until that is saved', async () => {
  const { promise, resolve } = Promise.withResolvers<object>()
  const row = { step: 'write', model: 'zeta/quick', provider: 'zeta', source: 'default', setAt: null }
  const backend = fakeBackend({
    'model.list': () => [{ id: 'zeta/quick', name: 'Quick', maker: 'zeta', gateway: 'vercel', contextTokens: 9 }],
    'model.forPlace': () => ({ rows: [row] }),
    'model.setStep': () => promise,
  })
  renderWith(backend, <ThreadModelPicker placeId="p1/thread/t1" canEdit />)
  const button = page.getByRole('button', { name: 'Thread model and effort' })
  await userEvent.click(button)
  await userEvent.click(page.getByRole('menuitem', { name: 'High effort' }))
  await expect.poll(() => page.getByRole('menu').elements()).toHaveLength(0)
  await expect.element(button).toBeDisabled()
  resolve({ ...row, placeId: 'p1/thread/t1', effort: 'high', setBy: 'me', setAt: '2026-11-27T12:05:00.000Z' })
  await expect.element(button).toBeEnabled()
})
