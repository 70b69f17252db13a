import { RouterContextProvider } from '@tanstack/react-router'
import { useEffect } from 'react'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { writesTo } from '#src/host/arrival.ts'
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

test('what is typed on the way to a thread is for the thread, also once the address names it no more', async () => {
  const path = '/channels/s1/p1?thread=t1'
  const router = routerAt(path)
  const Project = () => {
    useEffect(() => {
      router.history.replace('/channels/s1/p1')
      return () => router.history.replace(path)
    }, [])
    return ['p1', 't1'].map(place => (
      <div key={place} {...writesTo(place)}>
        <textarea aria-label={place} />
      </div>
    ))
  }
  render(
    <RouterContextProvider router={router}>
      <Project />
      <Followed />
    </RouterContextProvider>,
  )
  await expect.element(page.getByLabelText('t1')).toHaveFocus()
})
