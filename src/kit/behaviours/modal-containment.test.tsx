import { afterEach, beforeEach, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { guardIframeFocus } from './iframe-focus.ts'
import { inertOutside, inertWithKeep } from './inert-outside.ts'
import { registerPersistentElement } from './persistent-elements.ts'
import { lockScroll } from './scroll-lock.ts'
import { scrollGuard } from './touch-scroll-guard.ts'

let host: HTMLElement
beforeEach(() => {
  host = document.body.appendChild(document.createElement('div'))
})
afterEach(() => host.remove())

function show(html: string) {
  host.innerHTML = html
  return (id: string) => document.getElementById(id) as HTMLElement
}

/** The ids of the elements that are inert themselves. */
const inertIds = () => idsOf('[inert]')
const idsOf = (selector: string) => Array.from(host.querySelectorAll(selector), ({ id }) => id).join(' ')

test('stacked dialogs share the inert page and leave it as it was', () => {
  const get = show(`
    <main id="main"><p id="text"></p><output id="status"></output></main>
    <nav id="nav" inert></nav> <b id="icon" aria-hidden="true"></b> <aside id="aside"></aside> <div id="toasts"></div>
    <div id="lower"></div> <div id="upper"></div>`)
  const endToasts = registerPersistentElement(get('toasts'))
  const closeLower = inertOutside([get('lower')])
  expect(inertIds()).toBe('text nav icon aside upper')
  expect(idsOf('[aria-hidden]')).toBe('text icon aside upper')
  const closeUpper = inertOutside([get('upper')])
  get('aside').setAttribute('inert', '')
  closeLower()
  expect(inertIds()).toBe('text nav icon aside lower')
  closeUpper()
  expect(inertIds()).toBe('nav aside')
  expect(idsOf('[aria-hidden]')).toBe('icon')
  endToasts()
})

test('an element can be spared later, and only for as long as it is wanted', () => {
  const get = show('<div id="dialog"></div> <div id="box"><i id="menu"></i> <i id="other"></i></div>')
  const inertness = inertWithKeep([get('dialog')])
  const endKeep = inertness.keep(get('menu'))
  expect(inertIds()).toBe('other')
  endKeep()
  expect(inertIds()).toBe('box')
  inertness()
  inertness.keep(get('menu'))
  expect(inertIds()).toBe('')
})

test('a locked page keeps the room of its scrollbar until the last lock is gone', () => {
  const { documentElement: page } = document
  // The test's browser shows no scrollbars.
  Object.defineProperty(page, 'clientWidth', { value: innerWidth - 15, configurable: true })
  page.style.overflowY = 'scroll'
  const [unlock, unlockOther] = [lockScroll(document), lockScroll(document)]
  const shown = () => [
    page.style.overflowY,
    page.style.scrollbarGutter,
    page.style.getPropertyValue('--scrollbar-width'),
  ]
  expect(shown()).toEqual(['hidden', 'stable', '15px'])
  unlock()
  unlock()
  expect(shown()).toEqual(['hidden', 'stable', '15px'])
  unlockOther()
  expect(shown()).toEqual(['scroll', '', ''])
  page.removeAttribute('style')
  Reflect.deleteProperty(page, 'clientWidth')
})

test('Tab that leaves a frame stays in the dialog', async () => {
  const get = show(`
    <div id="dialog"><button id="first">first</button><iframe id="frame" srcdoc="<input>"></iframe></div>
    <button id="outside">outside</button>`)
  const frame = get('frame') as HTMLIFrameElement
  await new Promise(resolve => frame.addEventListener('load', resolve, { once: true }))
  const stop = guardIframeFocus(get('dialog'), () => true)
  get('first').focus()
  frame.contentDocument?.querySelector('input')?.focus()
  await expect.poll(() => frame.nextElementSibling).not.toBe(null)
  await userEvent.keyboard('{Tab}')
  await expect.poll(() => document.activeElement?.id).toBe('first')
  expect(get('dialog').children).toHaveLength(2)
  stop()
})

test('on iOS a drag does not scroll the page below, and a tap that moved a little still taps', () => {
  const get = show(`
    <div id="dialog"><input id="field">
      <div id="list" style="height: 20px; overflow: auto"><p id="item" style="height: 90px"></p></div></div>`)
  const end = scrollGuard(get('dialog'))
  const clicks: string[] = []
  host.addEventListener('click', ({ target }) => clicks.push((target as HTMLElement).id))
  /** Whether the browser may go on with the gesture's move. */
  const drag = (id: string, distance: number) => {
    const target = get(id)
    const send = (type: string, y: number) => {
      const touches = [new Touch({ identifier: 1, target, clientX: 50, clientY: y })]
      return target.dispatchEvent(new TouchEvent(type, { touches, bubbles: true, cancelable: true }))
    }
    send('touchstart', 50)
    const isLeftAlone = send('touchmove', 50 + distance)
    send('touchend', 50 + distance)
    return isLeftAlone
  }
  expect(drag('item', 20)).toBe(true)
  expect(drag('field', 20)).toBe(false)
  expect(clicks).toEqual([])
  expect(drag('field', 4)).toBe(false)
  expect(clicks).toEqual(['field'])
  expect(document.activeElement).toBe(get('field'))
  end()
})
