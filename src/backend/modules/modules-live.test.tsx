import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { Shield } from '#design/states/shield.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { ModulesLive, useModulesConnection } from './modules-live.tsx'

test('a screen that fails at its first drawing leaves no second connection behind', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const connections = new Set()
  function Broken(): never {
    connections.add(useModulesConnection())
    throw new Error('Not drawn')
  }
  render(
    <ModulesLive>
      <Shield fallback="Failed">
        <Broken />
      </Shield>
    </ModulesLive>,
  )
  await expect.element(page.getByText('Failed')).toBeVisible()
  expect(connections.size).toBe(1)
})
