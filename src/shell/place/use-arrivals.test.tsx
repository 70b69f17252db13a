import { RouterContextProvider } from '@tanstack/react-router'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { routerAt } from '#src/navigation/testing/router-at.ts'
import { useArrivals } from './use-arrivals.ts'

function Followed() {
  useArrivals()
  return null
}

test('nobody waits for a conversation from which the address has led away', async () => {
  const router = routerAt('/channels/dms/gone')
  render(
    <RouterContextProvider router={router}>
      <Followed />
    </RouterContextProvider>,
  )
  const holder = page.getByRole('textbox')
  await expect.element(holder).toHaveFocus()
  router.history.replace('/channels/dms')
  await expect.element(holder).not.toBeInTheDocument()
})
