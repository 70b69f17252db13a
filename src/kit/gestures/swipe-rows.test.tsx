import { afterEach, beforeEach, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { finger, mouse } from '#kit/behaviours/testing/pointer.ts'
import { writeAttrs } from '#kit/core/parts/write-attributes.ts'
import { createStore } from '#kit/core/state/store.ts'
import { createSwipeRows, type SwipeRowsOptions } from './swipe-rows.ts'

const ACTIONS_PX = 80
let host: HTMLElement
let destroy: (() => void)[]
beforeEach(() => {
  destroy = []
  host = document.body.appendChild(document.createElement('div'))
  host.style.cssText = 'position: fixed; left: 0; top: 0; width: 300px; overflow: hidden'
})
afterEach(() => {
  destroy.forEach(end => end())
  host.remove()
})

const resting = () => new Promise(resolve => setTimeout(resolve, 60))

/** Two rows of 50 px with two actions at their start. */
function makeRows(options: Partial<SwipeRowsOptions> = {}) {
  const store = createStore({ open: null, draft: null })
  const rows = createSwipeRows(
    { store, onDestroy: callback => destroy.push(callback) },
    { key: 'open', draft: 'draft', ...options },
  )
  for (const key of ['a', 'b']) {
    const row = host.appendChild(document.createElement('div'))
    row.tabIndex = 0
    row.style.cssText = 'position: relative; height: 50px; touch-action: pan-y'
    row.innerHTML = `
      <div class="actions" style="position: absolute; inset-block: 0; display: flex; width: ${ACTIONS_PX}px"><button>${key}1</button><button>${key}2</button></div>
      <div class="content" style="position: absolute; inset: 0; translate: var(--swipe-x)">${key}</div>`
    const [actions, content] = row.querySelectorAll<HTMLElement>('div')
    if (!actions || !content) throw new Error('The row has no parts.')
    destroy.push(rows.bindRow(row, key), rows.bindActions(actions, key, 'start'))
    row.addEventListener('pointerdown', event => rows.pointerdown(event, key, row))
    row.addEventListener('keydown', event => rows.keydown(event, key))
    const show = () => {
      writeAttrs(content, rows.contentAttrs(store.get(), key))
      writeAttrs(actions, rows.actionsAttrs(store.get(), key, 'start'))
    }
    show()
    store.subscribe(show)
  }
  const content = (row: number) => host.querySelectorAll<HTMLElement>('.content')[row]
  return { rows, offset: (row: number) => content(row)?.style.getPropertyValue('--swipe-x'), content }
}

async function swipe(from: number, to: number, y = 25) {
  await mouse.down([from, y])
  await mouse.drag([from + 9, y])
  await mouse.drag([to, y])
  await resting()
  await mouse.up([to, y])
}

test('a row opens when it is swiped far enough, and closes at a press elsewhere', async () => {
  const { rows, offset } = makeRows()
  await swipe(100, 130)
  expect(offset(0)).toBe('0px')
  await swipe(100, 150)
  expect([rows.open(), offset(0)]).toEqual([{ key: 'a', side: 'start' }, '80px'])
  await mouse.click([20, 25])
  expect(document.activeElement?.textContent).toBe('a1')
  await swipe(100, 170, 75)
  expect([offset(0), offset(1)]).toEqual(['0px', '80px'])
  await mouse.click([200, 75])
  expect(rows.open()).toBeNull()
})

test('a finger that moves down leaves the row to the list', async () => {
  const { rows, content } = makeRows()
  await finger.down([100, 10])
  await finger.move([105, 22])
  await finger.move([200, 24])
  expect(content(0)?.hasAttribute('data-swiping')).toBe(false)
  await finger.up()
  expect(rows.open()).toBeNull()
})

test('a full swipe goes to the page', async () => {
  const swiped: string[] = []
  const { rows, content } = makeRows({ onFullSwipe: (key, side) => swiped.push(`${key} ${side}`) > 0 })
  await mouse.down([10, 25])
  await mouse.drag([30, 25])
  await mouse.drag([200, 25])
  await expect.poll(() => content(0)?.hasAttribute('data-full')).toBe(true)
  await mouse.up([200, 25])
  expect([swiped, rows.open()]).toEqual([['a start'], null])
})

test('arrow keys open a row, walk through its actions and close it', async () => {
  const { rows } = makeRows()
  host.querySelector<HTMLElement>('[tabindex]')?.focus()
  const focused: (string | null | undefined)[] = []
  for (const key of ['ArrowRight', 'ArrowRight', 'ArrowLeft', 'Escape']) {
    await userEvent.keyboard(`{${key}}`)
    focused.push(document.activeElement?.matches('button') ? document.activeElement.textContent : 'row')
  }
  expect(focused).toEqual(['a1', 'a2', 'a1', 'row'])
  expect(rows.open()).toBeNull()
})
