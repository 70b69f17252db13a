import { afterEach, beforeEach, expect, test } from 'vitest'
import { inertOutside } from './inert-outside.ts'
import { enterTransition, exitThen, exitTogether } from './transitions.ts'

const STYLE = `
  .fades { opacity: 1; transition: opacity 120ms linear }
  .fades:is([data-starting-style], [data-ending-style]) { opacity: 0 }
  .slowly { transition-duration: 1s }
  .spins { animation: spin 100ms infinite }
  @keyframes spin { to { rotate: 1turn } }
`
let host: HTMLElement
beforeEach(() => {
  host = document.body.appendChild(document.createElement('div'))
  host.append(Object.assign(document.createElement('style'), { textContent: STYLE }))
})
afterEach(() => host.remove())

function add(className: string) {
  const element = host.appendChild(document.createElement('div'))
  element.className = className
  return element
}
const opacity = (element: Element) => Number(getComputedStyle(element).opacity)
const until = (start: (done: () => void) => unknown) => new Promise<void>(resolve => start(resolve))

test('an element enters from its starting style', async () => {
  const element = add('fades')
  expect(opacity(element)).toBe(1)
  const entered = until(done => enterTransition(element, done))
  expect(opacity(element)).toBe(0)
  await entered
  expect(element.hasAttribute('data-starting-style')).toBe(false)
  await expect.poll(() => opacity(element)).toBe(1)
})

test('an element that is wanted again while it leaves turns back from where it is', async () => {
  const element = add('fades slowly')
  let hasLeft = false
  expect(opacity(element)).toBe(1)
  const cancel = exitThen(element, () => (hasLeft = true))
  expect(element.inert).toBe(true)
  await expect.poll(() => opacity(element)).toBeLessThan(1)
  cancel()
  const entered = until(done => enterTransition(element, done))
  expect(opacity(element)).toBeGreaterThan(0)
  await entered
  expect(element.inert).toBe(false)
  expect(hasLeft).toBe(false)
})

test('a popup and its backdrop leave together, and keep their look until the page has taken them away', async () => {
  const popup = add('fades')
  const backdrop = add('')
  expect(opacity(popup)).toBe(1)
  await until(done => exitTogether([popup, backdrop], done))
  for (const element of [popup, backdrop]) expect(element.hasAttribute('data-ending-style')).toBe(true)
  await expect.poll(() => popup.hasAttribute('data-ending-style')).toBe(false)
  expect(popup.inert).toBe(false)
})

test('an element that leaves stays inert when a modal popup above it ends first', async () => {
  const element = add('fades')
  expect(opacity(element)).toBe(1)
  const release = inertOutside([add('')])
  const left = until(done => exitThen(element, done))
  release()
  expect(element.inert).toBe(true)
  await left
  await expect.poll(() => element.inert).toBe(false)
})

test('without transitions an exit ends at once and leaves a foreign inert alone', () => {
  const element = add('')
  element.inert = true
  let hasLeft = false
  exitThen(element, () => (hasLeft = true))
  expect(hasLeft).toBe(true)
  expect(element.hasAttribute('data-ending-style')).toBe(false)
  expect(element.inert).toBe(true)
})

test('an endless animation holds no exit up', async () => {
  const start = performance.now()
  await until(done => exitThen(add('spins'), done))
  expect(performance.now() - start).toBeLessThan(400)
})
