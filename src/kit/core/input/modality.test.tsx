import { afterEach, beforeEach, expect, test } from 'vitest'
import { cdp, userEvent } from 'vitest/browser'
import { eventInputType, focusByKit, isFocusVisible, startModality } from './modality.ts'

let button: HTMLButtonElement
const heard: string[] = []

beforeEach(() => {
  startModality()
  button = document.body.appendChild(document.createElement('button'))
  button.textContent = 'Press'
  for (const type of ['pointerenter', 'pointerdown', 'pointerup', 'keydown', 'click'] as const) {
    button.addEventListener(type, event => heard.push(`${type} ${eventInputType(event)}`))
  }
})
afterEach(() => {
  button.remove()
  heard.length = 0
})

test('a mouse is a mouse all the way', async () => {
  await userEvent.click(button)
  expect(heard).toEqual(['pointerenter mouse', 'pointerdown mouse', 'pointerup mouse', 'click mouse'])
  expect([eventInputType(), isFocusVisible()]).toEqual(['mouse', false])
})

test('tells keys, code and assistive technology apart', async () => {
  button.focus()
  await userEvent.keyboard('{Enter}')
  expect(clicks()).toEqual(['click keyboard'])
  expect(isFocusVisible()).toBe(true)
  button.addEventListener('focus', () => heard.push(`click ${isFocusVisible()}`), { once: true })
  button.blur()
  focusByKit(button)
  button.click()
  expect(clicks()).toEqual(['click false', 'click programmatic'])
  // A screen reader presses without pressure.
  const { x, y } = button.getBoundingClientRect()
  const frame = window.frameElement?.getBoundingClientRect() ?? { x: 0, y: 0 }
  const at = { x: x + frame.x + 2, y: y + frame.y + 2, button: 'left', clickCount: 0 } as const
  await cdp().send('Input.dispatchMouseEvent', { type: 'mousePressed', ...at })
  expect([heard.at(-1), eventInputType()]).toEqual(['pointerdown virtual', 'virtual'])
  await cdp().send('Input.dispatchMouseEvent', { type: 'mouseReleased', ...at })
})

const clicks = () => heard.splice(0).filter(line => line.startsWith('click'))

test.each([
  ['{Shift}', false],
  ['{Control>}c{/Control}', false],
  ['a', true],
  ['{Control>}{Tab}{/Control}', true],
])('after a press %s shows keyboard focus: %s', async (keys, isVisible) => {
  await userEvent.click(button)
  await userEvent.keyboard(keys)
  expect(isFocusVisible()).toBe(isVisible)
})
