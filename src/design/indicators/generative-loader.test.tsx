import '#design/sheets.css'
import { expect, test } from 'vitest'
import { commands, page } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { GenerativeLoader } from './generative-loader.tsx'

test.each([
  { speed: 1, duration: '2s', delay: '-0.712s' },
  { speed: 2, duration: '1s', delay: '-0.356s' },
  { speed: 0, duration: '2s', delay: '-0.712s' },
  { speed: Number.NaN, duration: '2s', delay: '-0.712s' },
])('at speed $speed a cycle takes $duration', ({ speed, duration, delay }) => {
  const { host } = render(<GenerativeLoader speed={speed} />)
  const last = Array.from(host.querySelectorAll('i')).at(-1) ?? host
  const { animationDuration, animationDelay } = getComputedStyle(last)
  expect([animationDuration, animationDelay]).toEqual([duration, delay])
})

test('it is silent unless it has a label', async () => {
  const { host, rerender } = render(<GenerativeLoader />)
  expect(host.firstElementChild).toHaveAttribute('aria-hidden', 'true')
  rerender(<GenerativeLoader label="Thinking" />)
  await expect.element(page.getByRole('status', { name: 'Thinking' })).toBeVisible()
})

test('its cells rest for people who want less motion', async () => {
  await commands.media({ reducedMotion: 'reduce' })
  const { host } = render(<GenerativeLoader variant="pixel-drift" />)
  const { animationName, opacity } = getComputedStyle(host.querySelector('i') ?? host)
  await commands.media({ reducedMotion: null })
  expect([animationName, opacity]).toEqual(['none', '0.6'])
})
