import '#design/sheets.css'
import * as stylex from '@stylexjs/stylex'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { cdp, page, userEvent } from 'vitest/browser'
import { markNotAwaited } from '#kit/core/state/run-action.ts'
import { render } from '#src/lib/testing/render.tsx'
import { checkExamples } from '../testing/check-examples.tsx'
import { calloutMarker, cardMarker, rowMarker } from '../tokens/markers.stylex.ts'
import { MwButtonGroup } from './button-group.tsx'
import { MwButtonSpinner } from './button-spinner.tsx'
import { mwWrapButtonText } from './button-text.tsx'
import * as buttonExamples from './button.examples.tsx'
import { Button } from './button.tsx'

const button = page.getByRole('button')
const root = document.documentElement
const wait = (ms: number) => new Promise(resolve => setTimeout(resolve, ms))

// The smallest time that a spinner stays is shorter than in the application, so that the tests are too.
beforeEach(() => root.style.setProperty('--mw-semantic-motion-duration-wait-minimum', '600ms'))
afterEach(() => root.removeAttribute('style'))

test('everybody can use it in each of its states', () => checkExamples(buttonExamples))

test.each([
  { name: 'a quick action ends at once', work: 10, spinner: true, isHeldBack: false },
  { name: 'a spinner that has appeared stays a while', work: 220, spinner: true, isHeldBack: true },
  { name: 'an action without a spinner ends at once', work: 220, spinner: false, isHeldBack: false },
])('$name', async ({ work, spinner, isHeldBack }) => {
  let error: unknown
  let done = Infinity
  const save = async () => {
    await wait(work)
    done = performance.now()
    throw new Error('offline')
  }
  render(
    <Button
      onClick={save}
      className={state => {
        error = state.error
        return undefined
      }}
    >
      {spinner && <MwButtonSpinner />}
      Save
    </Button>,
  )
  await userEvent.click(button)
  while (done === Infinity || button.element().hasAttribute('data-pending')) await wait(4)
  expect(performance.now() - done > 400).toBe(isHeldBack)
  await expect.poll(() => error).toEqual(new Error('offline'))
})

test('the text makes room for the spinner only once that appears', async () => {
  const { host } = render(
    <Button onClick={() => new Promise(() => {})}>
      <MwButtonSpinner />
      Save
    </Button>,
  )
  const element = host.querySelector('button')
  const atRest = element?.offsetWidth ?? 0
  element?.click()
  await expect.element(button).toHaveAttribute('data-pending')
  expect(element?.offsetWidth).toBe(atRest)
  await expect.poll(() => element?.offsetWidth).toBeGreaterThan(atRest)
})

test('a button does not wait for what only follows its press', async () => {
  render(
    <Button onClick={() => markNotAwaited(new Promise(() => {}))}>
      <MwButtonSpinner />
      Open
    </Button>,
  )
  const element = button.element()
  if (element instanceof HTMLElement) element.click()
  await wait(50)
  expect(element.hasAttribute('data-pending')).toBe(false)
})

test('text is wrapped in runs, and what draws nothing is dropped', () => {
  const icon = <svg key="icon" />
  expect(mwWrapButtonText([icon, null])).toEqual([icon, null])
  const { host } = render(<p>{mwWrapButtonText([3, ' new', icon, false, 'messages'])}</p>)
  const parts = Array.from(
    host.querySelector('p')?.children ?? [],
    ({ localName, textContent }) => localName + textContent,
  )
  expect(parts).toEqual(['span3 new', 'svg', 'spanmessages'])
})

test('only the outer corners of joined buttons are round', () => {
  const { host } = render(
    <MwButtonGroup>
      <Button variant="outline">Day</Button>
      <Button variant="outline">Week</Button>
      <Button variant="outline">Month</Button>
    </MwButtonGroup>,
  )
  const buttons = Array.from(host.querySelectorAll('button'))
  const round = buttons.map(element => {
    const { borderTopLeftRadius, borderBottomRightRadius } = getComputedStyle(element)
    return [borderTopLeftRadius, borderBottomRightRadius].map(radius => radius !== '0px')
  })
  expect(round).toEqual([
    [true, false],
    [false, false],
    [false, true],
  ])
  const [day, week] = buttons.map(element => element.getBoundingClientRect())
  expect((day?.right ?? 0) - (week?.left ?? 0)).toBe(1)
})

test('a finger reaches a small button beyond its edges', async () => {
  await cdp().send('Emulation.setTouchEmulationEnabled', { enabled: true })
  const { host } = render(
    <div style={{ padding: 40 }}>
      <Button size="icon-extra-small" aria-label="More" />
    </div>,
  )
  const element = host.querySelector('button')
  const { left, top } = element?.getBoundingClientRect() ?? new DOMRect()
  expect(document.elementFromPoint(left - 9, top - 9)).toBe(element)
  expect(document.elementFromPoint(left - 11, top)).not.toBe(element)
  await cdp().send('Emulation.setTouchEmulationEnabled', { enabled: false })
})

test('a disabled toggle still shows that it is on', async () => {
  const { host } = render(
    <>
      <Button variant="outline" disabled aria-pressed>
        On
      </Button>
      <Button variant="outline" disabled>
        Off
      </Button>
    </>,
  )
  const [on, off] = Array.from(host.querySelectorAll('button'), element => getComputedStyle(element).borderColor)
  expect(on).not.toBe(off)
  await userEvent.keyboard('{Tab}')
  expect(document.activeElement).toBe(document.body)
})

test('a button fits what it stands in', () => {
  const { host } = render(
    <>
      <div {...stylex.props(calloutMarker)} style={{ color: 'rgb(1, 2, 3)' }}>
        <Button variant="link">Undo</Button>
      </div>
      <div {...stylex.props(cardMarker)}>
        <a data-slot="card-trigger" />
        <Button>Join</Button>
      </div>
      <div {...stylex.props(rowMarker)} style={{ pointerEvents: 'none' }}>
        <Button variant="link" size="inline">
          Mara
        </Button>
        <Button variant="link" size="inline" disabled>
          Ben
        </Button>
      </div>
    </>,
  )
  const [undo, join, mara, ben] = Array.from(host.querySelectorAll('button'), element => getComputedStyle(element))
  expect(undo?.color).toBe('rgb(1, 2, 3)')
  expect(join?.zIndex).toBe('1')
  expect([mara?.pointerEvents, ben?.pointerEvents]).toEqual(['auto', 'none'])
})
