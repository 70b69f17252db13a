import '#design/sheets.css'
import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { centerOf, mouse } from '#kit/behaviours/testing/pointer.ts'
import { withSource } from '#kit/core/state/change-source.ts'
import { render } from '#src/lib/testing/render.tsx'
import { HoldButton } from './hold-button.tsx'

const wait = (ms: number) => new Promise(resolve => setTimeout(resolve, ms))

function show(props: { readonly disabled?: boolean; readonly onClick?: () => unknown } = {}) {
  const log: string[] = []
  const { host } = render(
    <HoldButton delay={1000} onClick={() => log.push('click')} onHold={() => log.push('hold')} {...props}>
      Hold to delete
    </HoldButton>,
  )
  const button = host.querySelector('button') ?? host
  return { button, point: centerOf(button), log }
}

test('it acts once it was held for long enough, and then does not click', async () => {
  const { button, point, log } = show()
  await mouse.down(point)
  expect(button).toHaveAttribute('data-holding')
  await expect.poll(() => log).toEqual(['hold'])
  await mouse.up(point)
  expect(log).toEqual(['hold'])
  expect(button).not.toHaveAttribute('data-held')
})

test('a short press is a click, also by key', async () => {
  const { button, point, log } = show()
  await mouse.click(point)
  button.focus()
  await userEvent.keyboard('{Enter}')
  expect(log).toEqual(['click', 'click'])
})

test('an agent’s press is a hold', () => {
  const { button, log } = show()
  withSource('agent', () => button.click())
  expect(log).toEqual(['hold'])
})

test('it does nothing while it is disabled', async () => {
  const { point, log } = show({ disabled: true })
  await mouse.down(point)
  await wait(1200)
  await mouse.up(point)
  expect(log).toEqual([])
})

test('it does nothing while its last press is still under way', async () => {
  const { button, point, log } = show({ onClick: () => new Promise(() => {}) })
  await mouse.click(point)
  expect(button).toHaveAttribute('data-pending')
  await mouse.down(point)
  await wait(1200)
  await mouse.up(point)
  expect(log).toEqual([])
})
