import '#design/sheets.css'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { MwStatusPillDot, MwStatusPillText, StatusPill } from './status-pill.tsx'

test.each([
  { name: 'a mark', props: {}, pressable: false, chevron: false },
  { name: 'a mark with an arrow', props: { arrow: true }, pressable: false, chevron: false },
  { name: 'what opens a menu', props: { 'aria-haspopup': 'menu' as const }, pressable: true, chevron: true },
  { name: 'what opens nothing', props: { 'aria-haspopup': 'false' as const }, pressable: true, chevron: false },
  { name: 'a link', props: { render: <a href="#there" /> }, pressable: true, chevron: false },
])('$name looks like it', ({ props, pressable, chevron }) => {
  const { host } = render(<StatusPill {...props}>Open</StatusPill>)
  const pill = host.firstElementChild ?? host
  expect(getComputedStyle(pill).cursor === 'pointer').toBe(pressable)
  expect(pill.querySelector('svg') !== null).toBe(chevron)
})

test('a pill can be a button, and tells its whole text', async () => {
  render(
    <StatusPill render={<button type="button" className="mine" />} className="given">
      <MwStatusPillDot tone="active" />
      <MwStatusPillText>{3} waiting</MwStatusPillText>
    </StatusPill>,
  )
  await expect.element(page.getByRole('button', { name: '3 waiting' })).toHaveClass('mine', 'given')
  await expect.element(page.getByTitle('3 waiting')).toBeVisible()
})
