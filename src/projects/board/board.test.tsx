import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { cardOf } from '../card/testing/cards.ts'
import * as boardExamples from './cards-board.examples.tsx'

const { backendWith, ProjectCards } = boardExamples
const later = '2026-05-04T08:00:00.000Z'
const refuse = () => {
  throw Object.assign(new Error('No'), { code: 'REFUSED' })
}

test('everybody can use it in each of its states', () => checkExamples({ examples: boardExamples.examples }))

test('a card moves to another column with one command, and goes back when that is refused', async () => {
  const backend = backendWith([cardOf('a', { order: 3 }), cardOf('b', { state: 'done', order: 1 })])
  const reopen = vi.fn<(input: Record<string, unknown>) => unknown>(({ order }) =>
    cardOf('b', { order: Number(order), updatedAt: later }),
  )
  Object.assign(backend.answers, { 'card.reopen': reopen, 'card.finish': refuse })
  render(<ProjectCards backend={backend} defaultView="board" />)
  const card = (title: string) => page.getByRole('button', { name: new RegExp(title) })
  const column = (name: string) => page.getByRole('list', { name })
  await expect.element(card('Card b')).toBeVisible()
  const moveByKeys = async (title: string, keys: readonly string[]) => {
    card(title).element().focus()
    // Each step draws the card anew, in another column.
    for (const key of keys) {
      await userEvent.keyboard(key)
      await expect.element(card(title)).toHaveFocus()
    }
  }
  await moveByKeys('Card b', [' ', '{ArrowLeft}', '{ArrowLeft}', '{ArrowLeft}', ' '])
  await vi.waitFor(() => expect(reopen).toHaveBeenCalledOnce())
  expect(reopen.mock.lastCall?.[0]).toMatchObject({ projectId: 'p1', id: 'b', order: 2 })
  await expect.element(column('Open')).toHaveTextContent('Card b')
  await moveByKeys('Card a', [' ', '{ArrowRight}', '{ArrowRight}', '{ArrowRight}', ' '])
  await expect.element(page.getByText('Couldn’t move the card')).toBeVisible()
  await expect.element(column('Open')).toHaveTextContent('Card a')
  expect(backend.called()).not.toContain('card.place')
})

test('a new card shows at once, and once, and opens for who pressed it before it was made', async () => {
  const backend = backendWith([])
  const answer = Promise.withResolvers<unknown>()
  backend.answers['card.create'] = () => answer.promise
  render(<ProjectCards backend={backend} />)
  const cards = page.getByRole('button', { name: /Water the plants/, includeHidden: true }) // its own dialog covers it
  await userEvent.fill(page.getByRole('textbox', { name: 'New card title' }), 'Water the plants')
  await userEvent.keyboard('{Enter}')
  await expect.element(cards).toHaveTextContent('Adding…')
  await userEvent.click(cards)
  const made = cardOf('a', { title: 'Water the plants', createdAt: new Date().toISOString() })
  backend.publish('projects:p1:cards', 'created', made)
  await expect.element(cards).toHaveTextContent('TIDE-a')
  answer.resolve(made)
  await expect.element(page.getByRole('dialog', { name: 'Water the plants' })).toBeVisible()
})

test('a title that couldn’t be added comes back', async () => {
  const backend = backendWith([])
  backend.answers['card.create'] = refuse
  render(<ProjectCards backend={backend} />)
  const field = page.getByRole('textbox', { name: 'New card title' })
  await userEvent.fill(field, 'Keep it')
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByText('Couldn’t add the card')).toBeVisible()
  await expect.element(field).toHaveValue('Keep it')
})

test('whoever may add no cards any more still sees the title that they were writing', async () => {
  const backend = backendWith([])
  const { rerender } = render(<ProjectCards backend={backend} />)
  const field = page.getByRole('textbox', { name: 'New card title' })
  await userEvent.fill(field, 'Half a title')
  rerender(<ProjectCards backend={backend} canEdit={false} />)
  await expect.element(field).toHaveAttribute('readonly')
  await expect.element(field).toHaveValue('Half a title')
})

test('the same request opens a card once, and a new one opens it again', async () => {
  const backend = backendWith([cardOf('a'), cardOf('b')])
  const board = (n: number) => <ProjectCards backend={backend} openCardRequest={{ id: 'b', n }} />
  const { rerender } = render(board(1))
  const detail = page.getByRole('dialog', { name: 'Card b' })
  await expect.element(detail).toBeVisible()
  await userEvent.keyboard('{Escape}')
  await expect.element(detail).not.toBeInTheDocument()
  rerender(board(1))
  await expect.element(detail).not.toBeInTheDocument()
  rerender(board(2))
  await expect.element(detail).toBeVisible()
})

test('a card that couldn’t be deleted says so when it is back', async () => {
  const backend = backendWith([cardOf('a')])
  backend.answers['card.remove'] = refuse
  render(<ProjectCards backend={backend} initialCardId="a" />)
  await userEvent.click(page.getByRole('button', { name: 'Delete card' }))
  await userEvent.click(page.getByRole('alertdialog').getByRole('button', { name: 'Delete card' }))
  await expect.element(page.getByText('Couldn’t delete the card. Try again in a moment.')).toBeVisible()
})
