import '#design/sheets.css'
import { afterEach, expect, test } from 'vitest'
import { render } from '#src/lib/testing/render.tsx'
import { RollingNumber } from './rolling-number.tsx'

const root = document.documentElement
afterEach(() => root.removeAttribute('style'))

/** The texts that are seen, and how far each is from its place once all began. */
function shown(host: HTMLElement) {
  const spans = Array.from(host.querySelectorAll<HTMLElement>('[aria-hidden]'))
  return spans.map(span => {
    const [animation] = span.getAnimations()
    const frames = animation?.effect instanceof KeyframeEffect ? animation.effect.getKeyframes() : []
    const way = frames
      .map(({ translate }) => translate)
      .find(translate => typeof translate === 'string' && translate !== 'none')
    return [span.textContent, way === undefined ? 'still' : String(way).includes('-') ? 'above' : 'below']
  })
}

test('a growing number rolls upwards, a shrinking one downwards', async () => {
  const { host, rerender } = render(<RollingNumber value={3} />)
  expect(shown(host)).toEqual([['3', 'still']])
  rerender(<RollingNumber value={4} />)
  expect(shown(host)).toEqual([
    ['3', 'above'],
    ['4', 'below'],
  ])
  rerender(<RollingNumber value={2} />)
  expect(shown(host)).toEqual([
    ['4', 'below'],
    ['2', 'above'],
  ])
  await expect.poll(() => shown(host)).toEqual([['2', 'still']])
})

test('what is no number is shown too', () => {
  const { host, rerender } = render(<RollingNumber value={1} />)
  rerender(<RollingNumber value={Number.NaN} />)
  expect(host.querySelector('span > span')?.textContent).toBe('NaN')
})
