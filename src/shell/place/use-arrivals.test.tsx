import { RouterContextProvider } from '@tanstack/react-router'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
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

test('somebody in the middle of a text is led on when they go back by the menu bar', async () => {
  const router = routerAt('/channels/s1/c1')
  render(
    <RouterContextProvider router={router}>
      <Followed />
      <textarea aria-label="Draft" />
    </RouterContextProvider>,
  )
  router.history.push('/channels/s1/c2')
  await userEvent.click(page.getByLabelText('Draft'))
  await userEvent.keyboard('Half a sen')
  router.history.back()
  await expect.element(page.getByLabelText('Opening…')).toHaveFocus()
})
