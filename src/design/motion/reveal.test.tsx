import '#design/sheets.css'
import { expect, test } from 'vitest'
import { render } from '#src/lib/testing/render.tsx'
import { Reveal } from './reveal.tsx'

const block = (show: boolean) => (
  <Reveal show={show}>
    <div style={{ height: 100 }}>Lost</div>
  </Reveal>
)

test('a block is just there at first, and comes and goes by its height', async () => {
  const root = document.documentElement
  root.style.setProperty('--mw-semantic-motion-duration-standard', '400ms')
  const { host, rerender } = render(block(true))
  const height = () => host.getBoundingClientRect().height
  expect(height()).toBe(100)

  rerender(block(false))
  await expect.poll(height).toBeLessThan(95)
  expect([host.textContent, height() > 0]).toEqual(['Lost', true])
  await expect.poll(() => host.childElementCount).toBe(0)

  rerender(block(true))
  expect(height()).toBeLessThan(50)
  await expect.poll(height).toBe(100)
  root.removeAttribute('style')
})
