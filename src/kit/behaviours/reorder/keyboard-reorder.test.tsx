import type { ComponentProps } from 'react'
import { beforeEach, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { centerOf, finger, mouse } from '#kit/behaviours/testing/pointer.ts'
import { bindParts } from '#kit/core/react/bind-parts.ts'
import { type ChangeDetails, createChange } from '#kit/core/state/change.ts'
import { createController } from '#kit/core/declaring/controller.ts'
import { kind } from '#kit/core/declaring/declaration.ts'
import { defineComponent, type ApiOf } from '#kit/core/declaring/define-component.ts'
import { render } from '#src/lib/testing/render.tsx'
import type { ItemLists } from './item-lists.ts'
import { createKeyboardReorder } from './keyboard-reorder.ts'
import type { ReorderDetails, ReorderDraft } from './reorder-options.ts'

type State = { lists: ItemLists; draft: ReorderDraft | null }
const START: ItemLists = { open: ['a', 'b', 'c'], locked: ['d'], done: [] }

const board = defineComponent({
  name: 'test-board',
  options: {
    lists: kind<ItemLists>('value'),
    onListsChange: kind<(lists: ItemLists, details: ChangeDetails<ReorderDetails>) => void>('callback'),
    controller: 'value',
  },
  state: (): State => ({ lists: START, draft: null }),
  sync: ({ lists }) => lists && { lists },
  api: context => {
    const change = createChange(context)
    return createKeyboardReorder(context, {
      key: 'lists',
      draft: 'draft',
      set: (lists, details) => change('lists', lists, details),
      accepts: (_, list) => list !== 'locked',
      disabled: key => key === 'd',
    })
  },
  slots: define => ({
    root: define({ state: (state, { api }) => ({ shown: api.lists(state) }) }),
    list: define({
      props: { value: 'string' },
      bind: (element, { api, key }) => api.bindList(element, key),
    }),
    item: define({
      props: { value: 'string' },
      attrs: (state, { api, key }) => ({
        tabindex: '0',
        'data-moving': api.moving(state, key) ? '' : null,
        'data-dragging': api.dragging(state, key) ? '' : null,
      }),
      on: {
        keydown: (event, { api, key }) => void api.keydown(event, key),
        pointerdown: (event, { api, key }) => api.pointerdown(event, key),
      },
      bind: (element, { api, key }) => api.bindItem(element, key),
    }),
  }),
})
const { Root, List, Item } = bindParts(board, { root: 'div', list: 'ul', item: 'li' })

const Board = (props: Omit<ComponentProps<typeof Root>, 'children'>) => (
  <Root {...props} style={{ display: 'flex', position: 'fixed', top: 0, left: 0 }}>
    {({ shown }) =>
      Object.entries(shown).map(([list, keys]) => (
        <List key={list} value={list} style={{ width: 100, margin: 0, padding: 0 }}>
          {keys.map(key => (
            <Item key={key} value={key} style={{ display: 'block', height: 30, touchAction: 'none' }}>
              Card {key}
            </Item>
          ))}
        </List>
      ))
    }
  </Root>
)

let changes: ReorderDetails[]
let refuses: boolean
beforeEach(() => {
  changes = []
  refuses = false
})

function setup() {
  const controller = createController<ApiOf<typeof board>>()
  const { host, rerender } = render(
    <Board
      controller={controller}
      onListsChange={(_, { reason, key, from, to, index, cancel }) => {
        changes.push({ reason, key, from, to, index })
        if (refuses) cancel()
      }}
    />,
  )
  const shown = () => [...host.querySelectorAll('ul')].map(list => list.textContent.replaceAll('Card ', '')).join('|')
  const item = (key: string) =>
    [...host.querySelectorAll('li')].find(({ textContent }) => textContent === `Card ${key}`)
  return { host, rerender, shown, item, controller }
}
const spoken = () => expect.poll(() => document.querySelector('[role=alert]')?.textContent)

test('the keyboard picks an item up, moves it and puts it down, and every step is spoken', async () => {
  const { shown, item } = setup()
  item('b')?.focus()
  await userEvent.keyboard('{ >3/}')
  await spoken().toBe('Picked up Card b, open, position 2 of 3.')
  await userEvent.keyboard('{ArrowDown}{ArrowDown}')
  await spoken().toBe('Card b, open, position 3 of 3.')
  expect([shown(), changes]).toEqual(['acb|d|', []])
  await userEvent.keyboard('{ArrowRight}')
  await spoken().toBe('Card b, done, position 1 of 1.')
  await expect.poll(() => document.activeElement).toBe(item('b'))
  await userEvent.keyboard('{Enter}')
  await spoken().toBe('Dropped Card b in done, position 1 of 1.')
  expect(shown()).toBe('ac|d|b')
  expect(changes).toEqual([{ reason: 'move-key', key: 'b', from: 'open', to: 'done', index: 0 }])
})

test.each([
  { name: 'Escape', keys: '{Escape}', focused: 'b' },
  { name: 'Tab', keys: '{Tab}', focused: 'c' },
  { name: 'a refusal', keys: '{Enter}', focused: 'b' },
])('$name puts the item back', async ({ keys, focused }) => {
  refuses = true
  const { shown, item } = setup()
  item('b')?.focus()
  await userEvent.keyboard(` {Home}${keys}`)
  await spoken().toBe('Moved Card b back to open, position 2 of 3.')
  expect(shown()).toBe('abc|d|')
  await expect.poll(() => document.activeElement).toBe(item(focused))
})

test('a move that changes nothing, or may not be made, is refused without a word', async () => {
  const { controller, item } = setup()
  expect([controller.grab('d'), controller.grab('x'), controller.moveTo('done', 0)]).toEqual([false, false, false])
  item('a')?.focus()
  await userEvent.keyboard(' ')
  await spoken().toMatch('Picked up Card a')
  expect([controller.grab('b'), controller.moveTo('open', -1), controller.moveTo('locked', 0)]).toEqual([
    false,
    false,
    false,
  ])
  await userEvent.keyboard('{ArrowUp}{Escape}')
  expect(changes).toEqual([])
})

test('a move at once is committed and spoken', async () => {
  const { controller, shown } = setup()
  expect([controller.move('a', 'locked', 0), controller.move('a', 'open', 0)]).toEqual([false, false])
  expect(controller.move('a', 'open', 9)).toBe(true)
  await spoken().toBe('Dropped Card a in open, position 3 of 3.')
  expect(shown()).toBe('bca|d|')
  expect(changes).toEqual([{ reason: 'imperative', key: 'a', from: 'open', to: 'open', index: 9 }])
})

test.each<{ name: string; next: ItemLists; during: string; moves: number }>([
  { name: 'goes on among other items', next: { open: ['x', 'b'], locked: [], done: ['a'] }, during: 'xab||', moves: 1 },
  { name: 'ends with its list', next: { locked: [], done: ['a'] }, during: '|a', moves: 0 },
  { name: 'ends with its item', next: { open: ['b', 'c'] }, during: 'bc', moves: 0 },
])('when the lists change, a move $name', async ({ next, during, moves }) => {
  const { controller, shown, rerender } = setup()
  controller.grab('a')
  controller.moveTo('open', 1)
  rerender(<Board controller={controller} lists={next} />)
  expect(shown()).toBe(during)
  rerender(<Board controller={controller} lists={next} onListsChange={(_, details) => changes.push(details)} />)
  controller.drop()
  expect(changes).toHaveLength(moves)
})

test('the pointer drags an item into the nearest list, without selecting text', async () => {
  const { shown, item, host } = setup()
  const { left, top } = host.querySelectorAll('ul')[2]?.getBoundingClientRect() ?? new DOMRect()
  const a = item('a')
  if (!a) throw new Error('There is no item.')
  const start = centerOf(a)
  await mouse.down(start)
  await mouse.drag([start[0] + 2, start[1]])
  expect(document.querySelector('[data-drag-preview]')).toBeNull()
  await mouse.drag([start[0], start[1] + 40])
  await expect.poll(shown).toBe('bac|d|')
  expect(item('a')?.dataset).toHaveProperty('dragging')
  await mouse.drag([left + 50, top + 60])
  await expect.poll(shown).toBe('bc|d|a')
  expect(getSelection()?.toString()).toBe('')
  await mouse.up([left + 50, top + 60])
  expect(document.querySelector('[data-drag-preview]')).toBeNull()
  expect(changes).toEqual([{ reason: 'drag', key: 'a', from: 'open', to: 'done', index: 0 }])
  await expect.poll(() => document.activeElement).toBe(item('a'))
})

test('a press puts back what a key has picked up', async () => {
  const { shown, item } = setup()
  item('a')?.focus()
  await userEvent.keyboard(' {ArrowDown}')
  expect(shown()).toBe('bac|d|')
  await userEvent.click(item('c') ?? document.body)
  expect(shown()).toBe('abc|d|')
})

test('a finger drags an item through several lists', async () => {
  const { shown, item } = setup()
  const [x, y] = centerOf(item('b') ?? document.body)
  await finger.down([x, y])
  await finger.move([x, y + 10])
  await finger.move([x + 200, y])
  await expect.poll(shown).toBe('ac|d|b')
  await finger.move([x, y - 30])
  await expect.poll(shown).toBe('bac|d|')
  await finger.move([x + 200, y])
  await expect.poll(shown).toBe('ac|d|b')
  await finger.up()
  expect(changes).toMatchObject([{ key: 'b', to: 'done' }])
})

test('Escape calls a drag off', async () => {
  const { shown, item } = setup()
  const c = item('c')
  if (!c) throw new Error('There is no item.')
  const [x, y] = centerOf(c)
  await mouse.down([x, y])
  await mouse.drag([x, y - 60])
  await expect.poll(shown).toBe('cab|d|')
  await userEvent.keyboard('{Escape}')
  expect(shown()).toBe('abc|d|')
  await mouse.up([x, y - 60])
  expect([document.querySelector('[data-drag-preview]'), changes]).toEqual([null, []])
})
