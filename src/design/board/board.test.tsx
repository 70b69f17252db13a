import '#design/sheets.css'
import { type ReactNode, useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { centerOf, finger, mouse } from '#kit/behaviours/testing/pointer.ts'
import type { BoardValue } from '#kit/collections/board/board-api.ts'
import type { board } from '#kit/collections/board/board.ts'
import { createController } from '#kit/core/declaring/controller.ts'
import type { ApiOf } from '#kit/core/declaring/define-component.ts'
import { withSource } from '#kit/core/state/change-source.ts'
import { render } from '#src/lib/testing/render.tsx'
import { checkExamples } from '../testing/check-examples.tsx'
import { MwBoardCard } from './board-card.tsx'
import * as boardExamples from './board.examples.tsx'
import { Board, MwBoardColumn, MwBoardList } from './board.tsx'

test('everybody can use it in each of its states', () => checkExamples(boardExamples))

const START: BoardValue = { open: ['a', 'b'], done: [] }
type Props = Omit<Parameters<typeof Board>[0], 'children'> & {
  readonly onPress?: (card: string) => void
  /** Drawn in each column. */
  readonly children?: ReactNode
}

const TestBoard = ({ onPress, children, ...rest }: Props) => (
  <Board defaultValue={rest.value ? undefined : START} {...rest} style={{ height: 300, width: 600 }}>
    {['open', 'done'].map(column => (
      <MwBoardColumn key={column} value={column} aria-label={column}>
        {children}
        <MwBoardList>
          {({ items }) =>
            items.map(card => (
              <MwBoardCard
                key={card}
                value={card}
                interactive={onPress !== undefined}
                render={onPress && <button type="button" />}
                onClick={() => onPress?.(card)}
              >
                {card}
              </MwBoardCard>
            ))
          }
        </MwBoardList>
      </MwBoardColumn>
    ))}
  </Board>
)

const shown = () => Array.from(document.querySelectorAll('[role="list"]'), list => list.textContent).join('|')
const card = (text: string) => page.getByText(text, { exact: true }).element()
const place = (text: string) => centerOf(card(text))
const emptyColumn = () => centerOf(page.getByRole('list', { name: 'done' }).element())

test('a card moves by keyboard, and every step is spoken', async () => {
  const onValueChange = vi.fn()
  render(<TestBoard onValueChange={onValueChange} />)
  const spoken = () => document.querySelector('[role="alert"]')?.textContent
  await userEvent.keyboard('{Tab} ')
  await expect.poll(spoken).toBe('Picked up a, open, position 1 of 2.')
  await userEvent.keyboard('{ArrowDown}')
  await expect.poll(spoken).toBe('a, open, position 2 of 2.')
  await userEvent.keyboard(' ')
  await expect.poll(spoken).toBe('Dropped a in open, position 2 of 2.')
  const details = { key: 'a', from: 'open', to: 'open', index: 1, reason: 'move-key' }
  expect(onValueChange.mock.calls).toEqual([[{ open: ['b', 'a'], done: [] }, expect.objectContaining(details)]])
})

test('Enter presses a card that opens something, and only Space picks it up', async () => {
  const onPress = vi.fn()
  const onValueChange = vi.fn()
  render(<TestBoard onPress={onPress} onValueChange={onValueChange} />)
  await userEvent.keyboard('{Tab}{Enter}')
  expect(onPress.mock.calls).toEqual([['a']])
  await userEvent.keyboard(' {ArrowDown}{Enter}')
  expect(onValueChange).toHaveBeenCalledOnce()
  expect(onPress).toHaveBeenCalledOnce()
})

test('a move ends when the focus leaves, but not when the card is drawn in another column', async () => {
  render(
    <>
      <TestBoard />
      <button>Other</button>
    </>,
  )
  await userEvent.keyboard('{Tab} {ArrowRight}')
  await expect.poll(() => document.activeElement).toBe(card('a'))
  await new Promise(resolve => setTimeout(resolve, 20))
  expect(shown()).toBe('b|a')
  page.getByRole('button', { name: 'Other' }).element().focus()
  await expect.poll(shown).toBe('ab|')
  await expect.element(page.getByRole('button', { name: 'Other' })).toHaveFocus()
})

test('the focus stays with a card that somebody else moves', async () => {
  const onPress = vi.fn()
  const { rerender } = render(<TestBoard value={START} onPress={onPress} />)
  await userEvent.keyboard('{Tab}')
  rerender(<TestBoard value={{ open: ['b'], done: ['a'] }} onPress={onPress} />)
  await expect.element(page.getByRole('button', { name: 'a' })).toHaveFocus()
  await userEvent.keyboard('{Enter}')
  expect(onPress.mock.calls).toEqual([['a']])
})

test('a dragged card draws nothing but the lists that it passes', async () => {
  const draws: string[] = []
  const Note = ({ of }: { readonly of: string }) => {
    draws.push(of)
    return null
  }
  render(
    <>
      <Note of="page" />
      <TestBoard>
        <Note of="column" />
      </TestBoard>
    </>,
  )
  draws.length = 0
  const start = place('a')
  await mouse.down(start)
  await mouse.drag([start[0] + 10, start[1]])
  await mouse.drag(emptyColumn())
  await expect.poll(shown).toBe('b|a')
  expect(draws).toEqual([])
  await mouse.up(emptyColumn())
  expect(shown()).toBe('b|a')
})

test('a finger scrolls on a card, and drags it by its grip', async () => {
  const { host } = render(<TestBoard onPress={() => {}} />)
  // Touch screens show the grip. The browser crashes when one is emulated while it runs other pages.
  const grip = host.querySelector<HTMLElement>('[data-slot="board-card-handle"]') ?? host
  grip.style.setProperty('display', 'flex', 'important')
  grip.style.height = '100px' // beside a longer text
  // Nor may a finger really scroll here: that ends the browser, too.
  expect(getComputedStyle(card('a')).touchAction).toBe('auto')
  const [x] = centerOf(grip)
  const { top, bottom } = grip.getBoundingClientRect()
  const y = top + 20
  const isGrip = [y, bottom - 5].map(height => grip.contains(document.elementFromPoint(x, height)))
  expect(isGrip).toEqual([true, false])
  await finger.down([x, y])
  await finger.move([x + 20, y])
  await finger.move(emptyColumn())
  await new Promise(requestAnimationFrame)
  await finger.up()
  await expect.poll(shown).toBe('b|a')
})

test('a card that people may not move, agents may not either', () => {
  const controller = createController<ApiOf<typeof board>>()
  render(<TestBoard disabled={card => card === 'a'} controller={controller} />)
  expect(() => withSource('agent', () => controller.move('a', 'done', 0))).toThrow('may not move this card')
  expect(() => withSource('agent', () => controller.move('b', 'nowhere', 0))).toThrow('No column "nowhere"')
  expect(withSource('agent', () => controller.move('b', 'done', 0))).toBe(true)
  expect(controller.move('a', 'done', 0)).toBe(true)
})

test('a page that keeps its value gets the card back', async () => {
  const Page = () => {
    const [value] = useState(START)
    return <TestBoard value={value} />
  }
  render(<Page />)
  await userEvent.keyboard('{Tab} {ArrowDown} ')
  await expect.poll(shown).toBe('ab|')
})
