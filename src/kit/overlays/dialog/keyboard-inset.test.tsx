import { expect, test, vi } from 'vitest'
import { watchKeyboardInset } from './keyboard-inset.ts'

test('an element learns what the keyboard covers; a zoom is no keyboard', () => {
  const viewport = window.visualViewport
  const show = (height: number, scale = 1) => {
    vi.spyOn(VisualViewport.prototype, 'height', 'get').mockReturnValue(height)
    vi.spyOn(VisualViewport.prototype, 'scale', 'get').mockReturnValue(scale)
    viewport?.dispatchEvent(new Event('resize'))
  }
  const element = document.body.appendChild(document.createElement('div'))
  const inset = () => [element.style.getPropertyValue('--keyboard-inset'), element.hasAttribute('data-keyboard')]
  const changes: unknown[] = []
  const stop = watchKeyboardInset(element, { before: () => changes.push(inset()), after: () => changes.push(inset()) })
  expect([inset(), changes]).toEqual([['0px', false], []])
  show(innerHeight - 300)
  expect(inset()).toEqual(['300px', true])
  show(innerHeight / 2, 2)
  expect(inset()).toEqual(['0px', false])
  expect(changes.slice(0, 2)).toEqual([
    ['0px', false],
    ['300px', true],
  ])
  show(innerHeight)
  stop()
  expect(element.getAttribute('style')).toBe('')
  element.remove()
  vi.restoreAllMocks()
})
