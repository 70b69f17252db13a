import { useState } from 'react'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { keepPressesAimed } from './aimed-presses.ts'
import { centerOf, finger, mouse } from './testing/pointer.ts'

const NOTICED_MS = 600
const pause = (ms: number) => new Promise(resolve => setTimeout(resolve, ms))
const button = (name: string) => page.getByRole('button', { name }).element()

let stop = () => {}
let pressed: string[] = []
beforeEach(() => {
  stop = keepPressesAimed()
  pressed = []
})
afterEach(() => stop())

const Press = ({ name }: { readonly name: string }) => (
  <button type="button" style={{ display: 'block', height: 40 }} onClick={() => void pressed.push(name)}>
    {name}
  </button>
)

const rows = (...names: string[]) => names.map(name => <Press key={name} name={name} />)
const scrolled = (top: number) => (
  <div style={{ height: 40, overflow: 'hidden' }} ref={box => box?.scrollTo(0, top)}>
    {rows('meant', 'other')}
  </div>
)

test.for([
  ['a new row', rows('meant'), rows('other', 'meant')],
  ['a row that goes', rows('meant', 'other'), rows('other')],
  ['another meaning', <Press key="one" name="meant" />, <Press key="one" name="other" />],
  ['a scroll', scrolled(0), scrolled(40)],
] as const)('%s under the resting pointer takes no press until it can be noticed', async ([, before, after]) => {
  const { rerender } = render(before)
  const place = centerOf(button('meant'))
  await mouse.move(place)
  rerender(after)
  await new Promise(requestAnimationFrame) // when browsers tell of a scroll
  await mouse.click(place)
  expect(pressed).toEqual([])
  await pause(NOTICED_MS)
  await mouse.click(place)
  expect(pressed).toEqual(['other'])
})

test('who turns the wheel until a control is there presses it at once', async () => {
  const { rerender } = render(scrolled(0))
  const place = centerOf(button('meant'))
  await mouse.move(place)
  window.dispatchEvent(new WheelEvent('wheel'))
  rerender(scrolled(40))
  await new Promise(requestAnimationFrame)
  await mouse.click(place)
  expect(pressed).toEqual(['other'])
})

test('a press that began before the change does nothing after it', async () => {
  const { rerender } = render(<Press name="meant" />)
  const place = centerOf(button('meant'))
  await mouse.move(place)
  await mouse.down(place)
  await pause(50)
  rerender(<Press name="other" />)
  await mouse.up(place)
  expect(pressed).toEqual([])
})

test('who moves the pointer there, taps or uses keys is never held up', async () => {
  const { rerender } = render(rows('meant'))
  await mouse.move(centerOf(button('meant')))
  rerender(rows('other', 'meant'))
  await mouse.move(centerOf(button('meant')))
  await mouse.click(centerOf(button('meant')))
  await finger.tap(centerOf(button('other')))
  await userEvent.keyboard('{Enter}')
  expect(pressed).toEqual(['meant', 'other', 'other'])
})

test('a switch that changes its word by each press takes the next one at once', async () => {
  const Switch = () => {
    const [isOn, setOn] = useState(false)
    return <button onClick={() => setOn(!isOn)}>{isOn ? 'Unmute' : 'Mute'}</button>
  }
  render(<Switch />)
  const place = centerOf(button('Mute'))
  await mouse.move(place)
  for (const name of ['Unmute', 'Mute', 'Unmute']) {
    await mouse.click(place)
    expect(button(name)).toBeTruthy()
  }
})
