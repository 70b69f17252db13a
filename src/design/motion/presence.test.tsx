import '#design/sheets.css'
import { afterEach, expect, test } from 'vitest'
import { render } from '#src/lib/testing/render.tsx'
import { Presence, PresenceItem } from './presence.tsx'

const root = document.documentElement
afterEach(() => {
  root.removeAttribute('class')
  root.removeAttribute('style')
})

const list = (keys: readonly string[]) => (
  <ul style={{ position: 'relative' }}>
    <Presence initial={false}>
      {keys.map(key => (
        <PresenceItem key={key} as="li">
          {key}
        </PresenceItem>
      ))}
    </Presence>
  </ul>
)

test('rows leave and come in motion; the first ones are just there', async () => {
  root.style.setProperty('--mw-semantic-motion-duration-standard', '300ms')
  const { host, rerender } = render(list(['a', 'b']))
  const opacity = (text: string) => {
    const row = Array.from(host.querySelectorAll('li')).find(({ textContent }) => textContent === text)
    return row && Number(getComputedStyle(row).opacity)
  }
  expect(opacity('a')).toBe(1)
  rerender(list(['b', 'c']))
  expect(opacity('a')).toBeGreaterThan(0.5)
  expect(opacity('c')).toBeLessThan(0.5)
  await expect.poll(() => [opacity('a'), opacity('b'), opacity('c')]).toEqual([undefined, 1, 1])
})

test('they come and go at once for people who want less motion', async () => {
  root.classList.add('reduce-motion')
  const { host, rerender } = render(list(['a', 'b']))
  rerender(list(['b']))
  await new Promise(resolve => setTimeout(resolve, 60))
  expect(host.textContent).toBe('b')
})
