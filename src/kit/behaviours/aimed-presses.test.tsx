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

const Press = ({ name, ...rest }: { readonly name: string; readonly 'data-agent-confirm'?: string }) => (
  <button type="button" style={{ display: 'block', height: 40 }} {...rest} onClick={() => void pressed.push(name)}>
    {name}
  </button>
)
const Final = ({ name }: { readonly name: string }) => <Press name={name} data-agent-confirm="For good" />

const rows = (...names: string[]) => names.map(name => <Final key={name} name={name} />)
const scrolled = (top: number) => (
  <div style={{ height: 40, overflow: 'hidden' }} ref={box => box?.scrollTo(0, top)}>
    {rows('meant', 'other')}
  </div>
)

test.for([
  ['a new row', rows('meant'), rows('other', 'meant')],
  ['a row that goes', rows('meant', 'other'), rows('other')],
  ['a scroll', scrolled(0), scrolled(40)],
] as const)('%s under the resting pointer confirms nothing until it can be noticed', async ([, before, after]) => {
  const { rerender } = render(before)
  const place = centerOf(button('meant'))
  await mouse.move(place)
  rerender(after)
  await mouse.click(place)
  expect(pressed).toEqual([])
  await pause(NOTICED_MS)
  await mouse.click(place)
  expect(pressed).toEqual(['other'])
})

test('a move of no length is an aim, too, and neither fingers nor keys are held up', async () => {
  const { rerender } = render(rows('meant'))
  const place = centerOf(button('meant'))
  await mouse.move(place)
  rerender(rows('other', 'meant'))
  await mouse.move(place)
  await mouse.click(place)
  await finger.tap(centerOf(button('meant')))
  await userEvent.keyboard('{Enter}')
  expect(pressed).toEqual(['other', 'meant', 'meant'])
})

test('what can be taken back is never held, nor is a control whose words have changed', async () => {
  const Switch = () => {
    const [isOn, setOn] = useState(false)
    return (
      <button data-agent-confirm={isOn ? 'Leaves' : undefined} onClick={() => setOn(!isOn)}>
        {isOn ? <i>on</i> : <b>off</b>}
      </button>
    )
  }
  const { rerender } = render(<Press name="meant" />)
  const place = centerOf(button('meant'))
  await mouse.move(place)
  rerender(<Press key="next" name="next" />)
  await mouse.click(place)
  expect(pressed).toEqual(['next'])
  rerender(<Switch />)
  await mouse.move(centerOf(button('off')))
  for (const name of ['on', 'off', 'on']) {
    await mouse.click(centerOf(button(name === 'on' ? 'off' : 'on')))
    expect(button(name)).toBeTruthy()
  }
})
