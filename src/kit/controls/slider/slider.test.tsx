import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { FieldLabel, FieldRoot } from '../field/field-parts.tsx'
import {
  SliderControl,
  SliderIndicator,
  SliderRoot,
  type SliderRootProps,
  SliderThumb,
  SliderTrack,
} from './slider-parts.tsx'

/** A track of 200 pixels with thumbs of 20, and what it reports. */
function show(props: SliderRootProps, dir?: 'rtl') {
  const log: string[] = []
  const { defaultValue } = props
  const thumbs = Array.isArray(defaultValue) ? defaultValue : [0]
  const { host } = render(
    <form dir={dir} style={{ padding: 50 }}>
      <FieldRoot name="volume">
        <FieldLabel>Volume</FieldLabel>
        <SliderRoot
          style={{ width: 200 }}
          onValueChange={(value, { reason, thumb }) => log.push(`${String(value)} ${reason} ${thumb}`)}
          onValueCommit={(value, { reason }) => log.push(`commit ${String(value)} ${reason}`)}
          {...props}
        >
          <SliderControl>
            <SliderTrack data-testid="track" style={{ height: 20 }}>
              <SliderIndicator />
              {thumbs.map((_, index) => (
                <SliderThumb
                  key={index}
                  index={index}
                  aria-label={`Thumb ${index}`}
                  style={{ width: 20, height: 20 }}
                />
              ))}
            </SliderTrack>
          </SliderControl>
        </SliderRoot>
      </FieldRoot>
    </form>,
  )
  const form = host.querySelector('form') as HTMLFormElement
  return { log, form, submitted: () => new FormData(form).get('volume') }
}

const thumb = (index = 0) => page.getByRole('slider').nth(index)
const place = (index = 0) => thumb(index).element().parentElement as HTMLElement
const center = (element: Element) => {
  const { left, width } = element.getBoundingClientRect()
  return Math.round(left + width / 2)
}
const nextFrame = () => new Promise(requestAnimationFrame)

/** Presses at a place of the track, moves on and releases. */
async function drag(from: number, ...to: readonly number[]) {
  const track = page.getByTestId('track').element()
  const { left, top } = track.getBoundingClientRect()
  const fire = (type: string, x: number, target: Element | null) =>
    target?.dispatchEvent(
      new PointerEvent(type, {
        bubbles: true,
        cancelable: true,
        isPrimary: true,
        pointerId: 1,
        pointerType: 'mouse',
        buttons: type === 'pointerup' ? 0 : 1,
        clientX: left + x,
        clientY: top + 10,
      }),
    )
  fire('pointerdown', from, document.elementFromPoint(left + from, top + 10))
  for (const x of to) {
    fire('pointermove', x, track)
    await nextFrame()
  }
  fire('pointerup', to.at(-1) ?? from, track)
  await nextFrame()
}

test('keys step within the range, and a held one commits once', async () => {
  const { log, submitted } = show({ defaultValue: 3, min: 0, max: 10, step: 3 })
  await userEvent.click(page.getByText('Volume'))
  await expect.element(thumb()).toHaveFocus()
  await userEvent.keyboard('{ArrowUp>2/}')
  await userEvent.keyboard('{End}{ArrowRight}')
  await userEvent.keyboard('{Home}')
  expect(log).toEqual(['6 step-key 0', '9 step-key 0', 'commit 9 step-key', '0 step-key 0', 'commit 0 step-key'])
  expect(submitted()).toBe('0')
})

test('a press on the track brings the thumb there, and a drag takes it on', async () => {
  const { log, form, submitted } = show({ defaultValue: 20 })
  await drag(100, 120, 150)
  expect(log).toEqual(['50 track-press 0', '60 drag 0', '75 drag 0', 'commit 75 drag'])
  expect(center(place())).toBe(center(page.getByTestId('track').element()) + 50)
  await expect.element(thumb()).toHaveFocus()
  expect(submitted()).toBe('75')
  log.length = 0
  await drag(155)
  expect(log).toEqual([])
  await drag(155, 165)
  expect(log).toEqual(['80 drag 0', 'commit 80 drag'])
  form.reset()
  await expect.element(thumb()).toHaveValue('20')
})

test('a drag renders nothing of the page around it', async () => {
  let renders = 0
  const Page = () => {
    renders++
    return (
      <SliderRoot defaultValue={20} style={{ width: 200 }}>
        <SliderControl>
          <SliderTrack data-testid="track" style={{ height: 20 }}>
            <SliderThumb aria-label="Volume" />
          </SliderTrack>
        </SliderControl>
      </SliderRoot>
    )
  }
  render(<Page />)
  const before = renders
  await drag(100, 120, 150)
  await expect.element(thumb()).toHaveValue('75')
  expect(renders).toBe(before)
})

test.each([
  ['up', 110, '50,55'],
  ['down', 90, '45,50'],
])('of two thumbs in one place the first movement takes one: %s', async (_, to, expected) => {
  const { log } = show({ defaultValue: [50, 50] })
  await drag(100)
  expect(log).toEqual([])
  await drag(100, to)
  expect(log.at(-1)).toBe(`commit ${expected} drag`)
})

test('several thumbs are one control with their own names', async () => {
  const { submitted } = show({ defaultValue: [20, 80] })
  expect(submitted()).toBe('20/80')
  const names = page
    .getByRole('slider')
    .elements()
    .map(element => element.getAttribute('aria-label'))
  expect(names).toEqual(['Thumb 0', 'Thumb 1'])
  await expect.element(page.getByRole('group', { name: 'Volume' })).toBeVisible()
  await expect.element(thumb()).toHaveAttribute('max', '80')
  await userEvent.click(page.getByText('Volume'))
  await expect.element(thumb()).toHaveFocus()
})

test('in right-to-left text the track starts at the right, also for a thumb that stays inside', async () => {
  const { log } = show({ defaultValue: 100, thumbAlignment: 'edge' }, 'rtl')
  const track = page.getByTestId('track').element().getBoundingClientRect()
  await expect.poll(() => Math.round(place().getBoundingClientRect().left)).toBe(Math.round(track.left))
  ;(thumb().element() as HTMLElement).focus()
  await userEvent.keyboard('{ArrowRight}')
  await drag(190, 190)
  expect(log).toEqual(['99 step-key 0', 'commit 99 step-key', '0 track-press 0', 'commit 0 track-press'])
})

test('a read-only slider takes the keys and stays', async () => {
  const { log } = show({ defaultValue: 50, readOnly: true })
  ;(thumb().element() as HTMLElement).focus()
  await userEvent.keyboard('{ArrowUp}')
  await drag(10, 20)
  expect(log).toEqual([])
  await expect.element(thumb()).toHaveValue('50')
})

test('assistive technology steps by the input itself', async () => {
  const { log } = show({ defaultValue: 50, format: { style: 'unit', unit: 'percent' } })
  const input = thumb().element() as HTMLInputElement
  input.stepUp()
  input.dispatchEvent(new Event('input', { bubbles: true }))
  expect(log).toEqual(['51 accessibility-adjust 0', 'commit 51 accessibility-adjust'])
  await expect.element(thumb()).toHaveAttribute('aria-valuetext', '51%')
})
