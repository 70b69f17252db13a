import { afterEach, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { watchBack } from './back-gesture.ts'
import { activeLayers, layerContains } from './layer-stack.ts'
import type { Layer } from './layer.ts'
import { registerPersistentElement } from './persistent-elements.ts'
import { pushLayer } from './push-layer.ts'
import { centerOf, finger, mouse } from './testing/pointer.ts'

const cleanups = new Set<() => void>()
afterEach(() => {
  cleanups.forEach(end => end())
  cleanups.clear()
})

const EMPTY = [390, 800] as const

function box(name: string, top: number, tag = 'div') {
  const element = document.createElement(tag)
  element.textContent = name
  element.style.cssText = `position: fixed; left: 10px; top: ${top}px; width: 200px; height: 60px`
  document.body.append(element)
  cleanups.add(() => element.remove())
  return element
}

/** Opens a layer that closes when it is dismissed; `closed` lists the names in the order of closing. */
function open(name: string, top: number, closed: string[], own: Partial<Layer> = {}) {
  const el = box(name, top)
  const state = { active: true }
  const close = () => {
    state.active = false
    closed.push(name)
    pop()
  }
  const layer: Layer = {
    parent: undefined,
    order: 0,
    get active() {
      return state.active
    },
    exiting: false,
    modal: false,
    blocking: false,
    outsidePress: 'pointerdown',
    shield: false,
    component: 'popover',
    id: name,
    el,
    covers: node => el.contains(node),
    contains: node => el.contains(node),
    overBackdrop: () => false,
    returnTarget: () => undefined,
    onOutsidePress: close,
    onEscape: event => {
      event.preventDefault()
      close()
    },
    ...own,
  }
  const pop = pushLayer(layer)
  cleanups.add(pop)
  return layer
}

test('a press outside closes what does not hold it, from the top down to a shield', async () => {
  const closed: string[] = []
  const menu = open('menu', 10, closed)
  const submenu = open('submenu', 80, closed, { parent: menu })
  await mouse.click(centerOf(submenu.el))
  expect(closed).toEqual([])
  expect(layerContains(menu, submenu.el)).toBe(true)
  await mouse.click(EMPTY)
  expect(closed).toEqual(['submenu', 'menu'])

  open('below', 10, closed)
  open('shield', 80, closed, { shield: true })
  await mouse.click(EMPTY)
  expect(closed).toEqual(['submenu', 'menu', 'shield'])
  expect(activeLayers().map(({ id }) => id)).toEqual(['below'])
})

test('a modal layer keeps the press from what lies below, also when it is gone before the click', async () => {
  const closed: string[] = []
  const clicks: string[] = []
  const button = box('button', 200, 'button')
  button.addEventListener('click', () => clicks.push(closed.join()))
  open('popover', 10, closed)
  await mouse.click(centerOf(button))
  expect(clicks).toEqual(['popover'])
  open('menu', 10, closed, { modal: true })
  await mouse.click(centerOf(button))
  expect(closed).toEqual(['popover', 'menu'])
  expect(clicks).toHaveLength(1)
  await mouse.click(centerOf(button))
  expect(clicks).toHaveLength(2)
})

test('a dialog closes only when the main button is pressed and released outside it', async () => {
  const closed: string[] = []
  const dialog = open('dialog', 10, closed, { outsidePress: 'click', modal: true })
  await mouse.down(EMPTY)
  await mouse.up(centerOf(dialog.el))
  await mouse.down(centerOf(dialog.el))
  await mouse.up(EMPTY)
  await mouse.click(EMPTY, 'right')
  expect(closed).toEqual([])
  await mouse.down(EMPTY)
  expect(closed).toEqual([])
  await mouse.up(EMPTY)
  expect(closed).toEqual(['dialog'])
})

test('a tap outside closes, but no finger that scrolls or takes something away inside', async () => {
  const closed: string[] = []
  let clicks = 0
  const button = box('button', 200, 'button')
  button.style.touchAction = 'none'
  button.addEventListener('click', () => clicks++)
  const menu = open('menu', 10, closed, { modal: true })
  const token = menu.el.appendChild(document.createElement('b'))
  token.textContent = 'token'
  token.addEventListener('pointerup', () => token.remove())
  await finger.tap(centerOf(token))
  const [x, y] = centerOf(button)
  await finger.down([x, y])
  await finger.move([x, y + 12])
  await finger.up()
  expect(closed).toEqual([])
  clicks = 0
  button.blur()
  await finger.tap([x, y])
  expect(closed).toEqual(['menu'])
  expect(clicks).toBe(0)
  expect(document.activeElement).not.toBe(button)
})

test('a press on a scrollbar closes nothing, also on an enlarged one', async () => {
  const closed: string[] = []
  const list = box('list', 200)
  list.style.cssText += 'scale: 2; transform-origin: 0 0'
  // The test's browser shows no scrollbars.
  Object.defineProperty(list, 'clientWidth', { value: 185 })
  open('menu', 10, closed)
  await mouse.click([390, 230])
  expect(closed).toEqual([])
  await mouse.click([300, 230])
  expect(closed).toEqual(['menu'])
})

test('Escape goes to the topmost layer alone, even when that refuses it', async () => {
  const closed: string[] = []
  open('dialog', 10, closed)
  open('menu', 80, closed)
  await userEvent.keyboard('{Escape}')
  expect(closed).toEqual(['menu'])
  open('busy', 80, closed, { takesEscape: () => false })
  await userEvent.keyboard('{Escape}')
  expect(closed).toEqual(['menu'])
})

test('a persistent element can be used above every layer', async () => {
  const closed: string[] = []
  const toasts = box('toasts', 200)
  toasts.tabIndex = 0
  toasts.popover = 'manual'
  toasts.showPopover()
  const end = registerPersistentElement(toasts)
  cleanups.add(end)
  const dialog = open('dialog', 200, closed)
  toasts.focus()
  dialog.el.popover = 'manual'
  dialog.el.showPopover()
  await expect.poll(() => document.elementFromPoint(...centerOf(toasts))).toBe(toasts)
  expect(document.activeElement).toBe(toasts)
  await mouse.click(centerOf(toasts))
  expect(closed).toEqual([])
  end()
  await mouse.click(centerOf(toasts))
  expect(closed).toEqual(['dialog'])
})

test('on Android the back gesture closes, but not once more for the Escape that it came with', async () => {
  const agent = vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Android')
  const watchers: EventTarget[] = []
  vi.stubGlobal(
    'CloseWatcher',
    class extends EventTarget {
      constructor() {
        super()
        watchers.push(this)
      }
    },
  )
  cleanups.add(() => agent.mockRestore())
  cleanups.add(() => vi.unstubAllGlobals())
  let closes = 0
  watchBack(() => closes++)
  const closesAfterBack = () => {
    watchers[0]?.dispatchEvent(new Event('close'))
    return closes
  }
  open('menu', 10, [])
  await userEvent.keyboard('{Escape}')
  expect(closesAfterBack()).toBe(0)
  await expect.poll(closesAfterBack).toBe(1)
})
