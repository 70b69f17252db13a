import { expect, test } from 'vitest'
import { bindPart } from '#kit/core/parts/bind-part.ts'
import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { connectedParts, isOwnEvent } from './own-parts.ts'

test('finds the parts of a slot as they stand in the document', () => {
  const board = defineComponent({
    name: 'board',
    state: () => ({}),
    api: () => ({}),
    slots: define => ({ card: define({ props: { value: 'key' } }) }),
  })({ id: 'board' })
  const host = document.body.appendChild(document.createElement('div'))
  const unbinds = ['b', 'a', 'outside'].map(value => {
    const element = document.createElement('div')
    if (value !== 'outside') host.prepend(element)
    return bindPart(board.part('card', { value }), element)
  })
  expect(connectedParts(board, 'card').map(({ key, props }) => [key, props])).toEqual([
    ['a', { value: 'a' }],
    ['b', { value: 'b' }],
  ])
  unbinds.forEach(unbind => unbind())
  host.remove()
})

test('an event in a nested part of the same kind belongs to that part alone', () => {
  const host = document.createElement('div')
  host.innerHTML = '<div data-slot="menu"><b></b><div data-slot="menu"><i></i></div></div>'
  const [outer, inner] = host.querySelectorAll<HTMLElement>('div')
  const owners = (selector: string) => {
    let owned: boolean[] = []
    const note = (event: Event) => {
      owned = [outer, inner].map(menu => !!menu && isOwnEvent(menu, event))
    }
    host.addEventListener('click', note, { once: true })
    host.querySelector(selector)?.dispatchEvent(new Event('click', { bubbles: true }))
    return owned
  }
  expect([owners('b'), owners('i')]).toEqual([
    [true, false],
    [false, true],
  ])
})
