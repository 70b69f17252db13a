import '#design/sheets.css'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { Time } from '../type/time.tsx'
import { UnreadDot } from './unread-dot.tsx'

test('a dot says what it means, apart from the word before it', async () => {
  render(
    <>
      <button>
        general
        <UnreadDot />
      </button>
      <button>
        random
        <UnreadDot tone="mention" />
      </button>
      <button>
        help
        <UnreadDot label={null} />
      </button>
    </>,
  )
  for (const name of ['general Unread', 'random Mentioned', 'help']) {
    await expect.element(page.getByRole('button', { name, exact: true })).toBeVisible()
  }
})

test('a dot at the edge stands just outside', () => {
  const { host } = render(
    <div style={{ position: 'relative', marginLeft: 50, height: 20 }}>
      <UnreadDot placement="edge" size="small" />
    </div>,
  )
  const dot = host.querySelector('span')
  expect([dot?.offsetLeft, dot?.offsetTop]).toEqual([-8, 7])
})

test('a short time reads as the whole date', async () => {
  const { host } = render(
    <button>
      <Time full="Monday, 3 May, 12:30">12:30</Time>
    </button>,
  )
  await expect.element(page.getByRole('button')).toHaveAccessibleName('Monday, 3 May, 12:30')
  expect(host.querySelector('time')?.title).toBe('Monday, 3 May, 12:30')
})

test('words for screen readers scroll with what they belong to', () => {
  render(
    <div style={{ height: 40, overflow: 'auto' }}>
      <div style={{ height: 5_000 }} />
      <UnreadDot />
      <Time full="Monday, 3 May, 12:30">12:30</Time>
    </div>,
  )
  expect(document.documentElement.scrollHeight).toBeLessThan(5_000)
})
