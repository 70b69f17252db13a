import { afterEach, beforeEach, expect, test } from 'vitest'
import { cdp, userEvent } from 'vitest/browser'
import { createHoldRepeat } from './hold-repeat.ts'
import { attachHold, type HoldOptions } from './hold.ts'
import { repeatWhileHeld } from './repeat-while-held.ts'
import { centerOf, finger, mouse } from './testing/pointer.ts'

let button: HTMLButtonElement
let log: string[]
let detach: () => void
beforeEach(() => {
  button = document.body.appendChild(document.createElement('button'))
  button.style.cssText = 'position: fixed; left: 0; top: 0; width: 100px; height: 100px; touch-action: none'
  button.addEventListener('click', () => log.push('click'))
  log = []
  detach = () => {}
})
afterEach(() => {
  detach()
  button.remove()
})

const attach = (options: HoldOptions) => {
  detach = attachHold(button, {
    delay: 60,
    onHold: ({ input, count }) => void log.push(`${input} ${count}`),
    onEnd: ({ held, canceled }) => log.push(`${held ? 'held' : 'short'}${canceled ? ' canceled' : ''}`),
    ...options,
  })
}
const wait = (ms: number) => new Promise(resolve => setTimeout(resolve, ms))
const untilHeld = () => expect.poll(() => button.hasAttribute('data-held')).toBe(true)

test('a held press repeats until it is told not to, and does not click', async () => {
  attach({
    delay: 1000,
    repeat: 10,
    onHold: ({ count }) => {
      log.push(String(count))
      return count < 3
    },
  })
  expect(button.style.getPropertyValue('--hold-delay')).toBe('1000ms')
  await mouse.down([50, 50])
  expect(button).toHaveAttribute('data-holding')
  await untilHeld()
  await wait(60)
  await mouse.up([50, 50])
  expect(log).toEqual(['1', '2', '3', 'held'])
  expect(button.getAttributeNames()).toEqual(['style'])
  await mouse.click([50, 50])
  expect(log.slice(4)).toEqual(['short', 'click'])
})

test('a finger that moves too far before the hold calls it off, and not after', async () => {
  attach({ delay: 400 })
  await finger.down([50, 50])
  await finger.move([61, 50])
  await finger.up()
  expect(log.splice(0)).toEqual(['short canceled'])
  await finger.down([50, 50])
  await untilHeld()
  await finger.move([80, 50])
  await finger.up()
  await wait(50)
  expect(log).toEqual(['touch 1', 'held'])
})

test('while a finger rests there, the browser neither opens its menu nor drags a link', async () => {
  attach({})
  await finger.down([50, 50])
  const isLeft = ['contextmenu', 'dragstart'].map(type => button.dispatchEvent(new Event(type, { cancelable: true })))
  await finger.up()
  expect(isLeft).toEqual([false, false])
})

test('a hold ends with the finger, even when what that touched was drawn anew', async () => {
  button.innerHTML = '<b>Record</b>'
  attach({
    onHold: () => {
      button.innerHTML = '<i>Recording</i>'
    },
  })
  await finger.down(centerOf(button))
  await untilHeld()
  await finger.up()
  await expect.poll(() => log).toEqual(['held'])
})

/** The system repeats a key that stays down. */
const repeatSpace = () =>
  cdp().send('Input.dispatchKeyEvent', { type: 'keyDown', key: ' ', code: 'Space', text: ' ', autoRepeat: true })

test('a short key press clicks once, and one that Escape called off never', async () => {
  attach({ delay: 1000 })
  button.focus()
  await userEvent.keyboard('{ >}')
  await repeatSpace()
  await userEvent.keyboard('{/ }')
  expect(log.splice(0)).toEqual(['short', 'click'])
  await userEvent.keyboard('{ >}{Escape}')
  await repeatSpace()
  await userEvent.keyboard('{/ }')
  expect(log).toEqual(['short canceled'])
})

test('a held key holds and does not click', async () => {
  attach({})
  button.focus()
  await userEvent.keyboard('{Enter>}')
  await untilHeld()
  await userEvent.keyboard('{/Enter}')
  expect(log).toEqual(['keyboard 1', 'held'])
})

test('Escape calls a pointer press off, with the click that it would bring', async () => {
  attach({ delay: 1000 })
  await mouse.down([50, 50])
  await userEvent.keyboard('{Escape}')
  await mouse.up([50, 50])
  expect(log).toEqual(['short canceled'])
})

test.each([
  { name: 'another button', options: {}, button: 'right' as const },
  { name: 'a disabled element', options: { disabled: () => true } },
  { name: 'a refusal', options: { onPress: () => false } },
])('$name starts no hold', async ({ options, button: pressed }) => {
  attach(options)
  await mouse.down([50, 50], pressed)
  expect(button).not.toHaveAttribute('data-holding')
  await mouse.up([50, 50], pressed)
  expect(log.filter(entry => entry !== 'click')).toEqual([])
})

test('detaching ends a press without a word', async () => {
  attach({ delay: 200 })
  await mouse.down([50, 50])
  detach()
  await wait(210)
  await mouse.up([50, 50])
  expect(log).toEqual(['click'])
  expect(button.hasAttribute('data-holding')).toBe(false)
  expect(button.style.getPropertyValue('--hold-delay')).toBe('')
})

const attachSteps = (delay: number, onStep?: (count: number) => boolean | void) => {
  detach = createHoldRepeat(
    button,
    {
      delay,
      repeat: 15,
      onStep: ({ count }) => {
        log.push(String(count))
        return onStep?.(count)
      },
      onEnd: ({ count }) => log.push(`end ${count}`),
    },
    () => log.push('refused'),
  )
}

test('a stepper steps as the mouse is pressed, and goes on while it is over the button', async () => {
  attachSteps(250, count => count < 3)
  await mouse.down([50, 50])
  expect(log).toEqual(['1'])
  await mouse.drag([150, 50])
  await untilHeld()
  await wait(50)
  expect(log).toEqual(['1'])
  await mouse.drag([50, 50])
  await expect.poll(() => log.length).toBe(3)
  await wait(50)
  await mouse.up([50, 50])
  expect(log).toEqual(['1', '2', '3', 'end 3'])
})

test('a tap steps when the finger is lifted, unless that is beside the button', async () => {
  attachSteps(1000)
  await finger.down([50, 50])
  await finger.up()
  await expect.poll(() => log).toEqual(['1', 'end 1', 'click'])
  log = []
  await finger.down([50, 50])
  await finger.move([150, 50])
  await finger.up()
  expect(log).toEqual(['end 0'])
})

test('a step that takes the focus away ends the press', async () => {
  attachSteps(60, () => button.blur())
  button.focus()
  await userEvent.keyboard('{Enter}')
  expect(log).toEqual(['1', 'refused', 'end 1'])
})

test('a repeated step stops by itself or when told', async () => {
  let steps = 0
  const times = { delay: 30, interval: 5 }
  repeatWhileHeld(() => ++steps < 3, times)
  expect(steps).toBe(1)
  await wait(80)
  expect(steps).toBe(3)
  repeatWhileHeld(() => ++steps > 0, times)()
  await wait(50)
  expect(steps).toBe(4)
})
