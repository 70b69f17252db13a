import { lazy, Suspense } from 'react'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { centerOf, mouse } from '#kit/behaviours/testing/pointer.ts'
import { render } from '#src/lib/testing/render.tsx'
import { HoverCardContent, HoverCardRoot, HoverCardTrigger } from './hover-card-parts.tsx'

test('one card is open at a time, and Tab leads into it', async () => {
  const Card = ({ name, top }: { readonly name: string; readonly top: number }) => (
    <HoverCardRoot delay={0}>
      <HoverCardTrigger href="#" style={{ position: 'absolute', left: 100, top }}>
        {name}
      </HoverCardTrigger>
      <HoverCardContent>
        <button>Follow {name}</button>
      </HoverCardContent>
    </HoverCardRoot>
  )
  render(
    <>
      <Card name="Ada" top={20} />
      <Card name="Bo" top={200} />
    </>,
  )
  const link = (name: string) => page.getByRole('link', { name })
  const follow = (name: string) => page.getByRole('button', { name: `Follow ${name}` })
  await mouse.move(centerOf(link('Ada').element()))
  await expect.element(follow('Ada')).toBeVisible()
  await mouse.move(centerOf(link('Bo').element()))
  await expect.element(follow('Bo')).toBeVisible()
  await expect.element(follow('Ada')).not.toBeInTheDocument()
  await mouse.move([300, 400])
  await expect.element(follow('Bo')).not.toBeInTheDocument()

  await userEvent.keyboard('{Tab}')
  await expect.element(link('Ada')).toHaveFocus()
  await expect.element(follow('Ada')).toBeVisible()
  await userEvent.keyboard('{Tab}')
  await expect.element(follow('Ada')).toHaveFocus()
  await userEvent.keyboard('{Escape}')
  await expect.element(link('Ada')).toHaveFocus()
})

test('a card that closes while its content suspends the page is gone when that comes back', async () => {
  const { promise, resolve } = Promise.withResolvers<{ readonly default: () => string }>()
  const Late = lazy(() => promise)
  render(
    <Suspense fallback="Loading">
      <HoverCardRoot delay={0} closeDelay={0}>
        <HoverCardTrigger href="#">Ada</HoverCardTrigger>
        <HoverCardContent keepMounted>{({ open }) => open && <Late />}</HoverCardContent>
      </HoverCardRoot>
    </Suspense>,
  )
  const link = page.getByText('Ada')
  await mouse.move(centerOf(link.element()))
  await expect.element(page.getByText('Loading')).toBeVisible()
  await mouse.move([300, 400])
  await new Promise(done => setTimeout(done, 50))
  resolve({ default: () => 'About Ada' })
  await expect.element(link).toBeVisible()
  await expect.poll(() => document.querySelector(':popover-open')).toBeNull()
})
