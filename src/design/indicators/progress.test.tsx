import '#design/sheets.css'
import { afterEach, expect, test } from 'vitest'
import { render } from '#src/lib/testing/render.tsx'
import { MwProgressIndicator, MwProgressTrack, Progress } from './progress.tsx'

const root = document.documentElement
afterEach(() => root.removeAttribute('class'))

test.each([
  { value: 40, calm: false, share: 0.4, moves: false },
  { value: null, calm: false, share: 0.4, moves: true },
  { value: null, calm: true, share: 1, moves: false },
])('$value fills $share of the track, calm: $calm', ({ value, calm, share, moves }) => {
  root.classList.toggle('reduce-motion', calm)
  const { host } = render(
    <Progress value={value} aria-label="Upload">
      <MwProgressTrack style={{ width: 200 }}>
        <MwProgressIndicator data-testid="bar" />
      </MwProgressTrack>
    </Progress>,
  )
  const bar = getComputedStyle(host.querySelector('[data-testid]') ?? host)
  expect([parseFloat(bar.width) / 200, bar.animationName !== 'none']).toEqual([share, moves])
})
