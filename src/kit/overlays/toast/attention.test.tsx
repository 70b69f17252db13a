import { afterEach, beforeEach, expect, test } from 'vitest'
import { centerOf, mouse } from '#kit/behaviours/testing/pointer.ts'
import { isPointerOverText } from './pointer-over-text.ts'
import { watchAttention } from './watch-attention.ts'

let host: HTMLElement
beforeEach(() => {
  host = document.body.appendChild(document.createElement('div'))
})
afterEach(() => host.remove())
const find = (selector: string) => {
  const element = host.querySelector<HTMLElement>(selector)
  if (!element) throw new Error(`There is no ${selector}.`)
  return element
}
const tasks = async () => {
  for (let task = 0; task < 2; task++) await new Promise(resolve => setTimeout(resolve))
}

test('notices who points at the region, has the focus there, or leaves', async () => {
  host.innerHTML = `
    <button id="before">Before</button>
    <section style="width: 100px; height: 100px"><button id="one">1</button><button id="two">2</button></section>
    <iframe></iframe>`
  find('#before').focus()
  const log: string[] = []
  const stop = watchAttention(find('section'), {
    hover: on => log.push(`hover ${on}`),
    focus: (on, from) => log.push(`focus ${on} ${from?.id}`),
    away: (reason, on) => log.push(`${reason} ${on}`),
  })
  const seen = async () => {
    await tasks()
    return log.splice(0)
  }
  await mouse.move(centerOf(find('section')))
  await mouse.move([400, 400])
  expect(await seen()).toEqual(['hover true', 'hover false'])
  find('section').dispatchEvent(new PointerEvent('pointerenter', { pointerType: 'touch' }))
  expect(await seen()).toEqual([])

  find('#one').focus()
  find('#two').focus()
  expect(await seen()).toEqual(['focus true before', 'focus true undefined'])
  find('#two').blur()
  expect(await seen()).toEqual(['focus false undefined'])

  window.dispatchEvent(new FocusEvent('blur'))
  expect(await seen()).toEqual(['window-blur true'])
  window.dispatchEvent(new FocusEvent('focus'))
  find('iframe').focus()
  expect(await seen()).toEqual(['window-blur false'])
  stop()
  find('#one').focus()
  window.dispatchEvent(new FocusEvent('focus'))
  expect(await seen()).toEqual([])
})

test('knows text that a press would select', () => {
  host.innerHTML = `
    <p style="width: 300px">Text</p>
    <div style="user-select: none"><b>Fixed</b> <i style="user-select: text">Free</i></div>`
  const isText = (selector: string, dx = 5) => {
    const element = find(selector)
    const { left, top, height } = element.getBoundingClientRect()
    let result: boolean | undefined
    element.addEventListener('pointerdown', event => (result = isPointerOverText(event)), { once: true })
    const point = { clientX: left + dx, clientY: top + height / 2 }
    element.dispatchEvent(new PointerEvent('pointerdown', point))
    return result
  }
  expect([isText('p'), isText('p', 200), isText('b'), isText('i')]).toEqual([true, false, false, true])
})
