import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { draftOf, resource } from '../testing/designs.ts'
import { useDashboards } from './use-dashboards.ts'

test('a dashboard that is asked for again after a failure is the same request', async () => {
  const state = draftOf({ nodes: [resource('db', 'database', { runtime: { appId: 'a1' } })], edges: [] })
  const ask = vi.fn(async (..._request: unknown[]) => 'requested').mockRejectedValueOnce(new Error('Lost'))
  function Asking() {
    const { generateDashboard, preparationOf } = useDashboards({ state, dispatch: () => {}, onGenerateView: ask })
    return (
      <>
        <button onClick={() => void generateDashboard('db', 'db', false)}>Build</button>
        {preparationOf('db')?.error ?? preparationOf('db')?.generation}
      </>
    )
  }
  render(<Asking />)
  await page.getByText('Build').click()
  await expect.element(page.getByText('Lost')).toBeVisible()
  await page.getByText('Build').click()
  await expect.element(page.getByText('queued')).toBeVisible()
  const [first, second] = ask.mock.calls
  expect(first).toEqual(['db', 'db', expect.any(String), { appId: 'a1' }])
  expect(second).toEqual(first)
})
