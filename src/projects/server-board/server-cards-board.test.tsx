import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { MwToastViewport } from '#design/overlays/toast-viewport.tsx'
import { sampleChannel, sampleProject, sampleServer } from '#modules/testing/sample-rows.ts'
import { renderWith } from '#src/backend/modules/testing/render-with.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { cardOf } from '../card/testing/cards.ts'
import { ServerBoard } from './server-cards-board.examples.tsx'
import { ServerCards } from './server-cards.tsx'
import type { MoveCard } from './use-card-moves.ts'

const card = (title: string) => page.getByRole('button', { name: new RegExp(`^Open card .*${title}`) })
const column = (name: string) => page.getByRole('list', { name })
const moveToRight = async (title: string) => {
  card(title).element().focus()
  for (const key of [' ', '{ArrowRight}', ' ']) {
    await userEvent.keyboard(key)
    await expect.element(card(title)).toHaveFocus()
  }
}

test('selected cards go along, but for those that the search hides', async () => {
  const moved = vi.fn<MoveCard>(async () => {})
  render(<ServerBoard onMoveCard={moved} />)
  const titles = () =>
    column('Open')
      .element()
      .textContent.match(/Photos|Ask before/g)
  expect(titles()).toEqual(['Ask before', 'Photos'])
  for (const title of ['Photos', 'Ask before', 'Store page']) {
    card(title).element().focus()
    await userEvent.keyboard('x')
  }
  await expect.element(page.getByText(/^3 cards selected/)).toBeVisible()
  await userEvent.fill(page.getByRole('searchbox'), 'o')
  await userEvent.fill(page.getByRole('searchbox'), 'photos')
  await moveToRight('Photos')
  expect(moved.mock.calls.map(([project, { id, state }, to]) => [project.id, id, state, to])).toEqual([
    ['p1', 'a', 'open', 'inProgress'],
  ])
  await userEvent.fill(page.getByRole('searchbox'), '')
  await expect.element(column('In progress')).toHaveTextContent('Photos')
  await moveToRight('Ask before')
  expect(moved.mock.calls.slice(1).map(([, { id }]) => id)).toEqual(['b', 'c'])
})

test('undoing a move leaves what somebody else has done with the card since', async () => {
  let now = cardOf('a')
  const change = (state: typeof now.state) => () => (now = { ...now, state, updatedAt: new Date().toISOString() })
  const backend = fakeBackend({
    'server.get': () => sampleServer('s1'),
    'channel.list': () => ({ items: [sampleChannel('p1')] }),
    'project.list': () => [sampleProject('p1')],
    'thread.list': () => [],
    'card.list': () => [now],
    'card.get': () => now,
    'card.begin': change('inProgress'),
    'card.reopen': change('open'),
  })
  const ways = { onOpenThread() {}, onOpenProject() {} }
  renderWith(
    backend,
    <>
      <ServerCards serverId="s1" viewerId="u1" canManageServer {...ways} />
      <MwToastViewport />
    </>,
  )
  const undo = page.getByRole('button', { name: 'Undo' })
  await expect.element(card('Card a')).toBeVisible()
  await moveToRight('Card a')
  await userEvent.click(undo)
  await expect.element(column('Open')).toHaveTextContent('Card a')
  await moveToRight('Card a')
  await expect.element(undo).toBeVisible()
  change('done')()
  await userEvent.click(undo)
  await expect.element(page.getByText('Somebody else has changed it since.')).toBeVisible()
  expect(now.state).toBe('done')
})

test('a title that is tried again makes the same card, also in another dialog; typed anew it is another one', async () => {
  const ids: string[] = []
  const onNewCard = async (_: unknown, __: string, id: string) => {
    ids.push(id)
    throw new Error('Not now')
  }
  render(<ServerBoard onNewCard={onNewCard} />)
  for (const typed of ['Weekly report', '', '{Control>}a{/Control}{Delete}Weekly report']) {
    await userEvent.click(page.getByRole('button', { name: 'New card' }))
    await userEvent.type(page.getByRole('textbox', { name: 'Title' }), `${typed}{Enter}`)
    await expect.element(page.getByText('Not now')).toBeVisible()
    await userEvent.click(page.getByRole('button', { name: 'Cancel' }))
  }
  const [first, again, anew] = ids
  expect([again === first, anew === first]).toEqual([true, false])
})

test('a refused move is taken back, with the reason; who may not edit can’t move', async () => {
  render(
    <ServerBoard
      onMoveCard={async () => {
        throw new Error('Not now')
      }}
    />,
  )
  await moveToRight('Photos')
  await expect.element(page.getByText('Not now')).toBeVisible()
  await expect.element(column('Open')).toHaveTextContent('Photos')
  await userEvent.click(card('New pictures'))
  await expect.element(page.getByRole('dialog')).toHaveTextContent('Website')
  await expect.element(page.getByRole('combobox', { name: 'Status' })).not.toBeInTheDocument()
})

test('whoever goes on writing after a press on a card doesn’t move it', async () => {
  const moved = vi.fn<MoveCard>(async () => {})
  render(<ServerBoard onMoveCard={moved} />)
  await userEvent.click(card('Photos'))
  await expect.element(page.getByRole('combobox', { name: 'Status' })).toBeVisible()
  await expect.poll(() => page.getByRole('dialog').element().contains(document.activeElement)).toBe(true)
  await userEvent.keyboard('I think')
  expect(moved).not.toHaveBeenCalled()
})

test('a card’s dialog scrolls nothing that it has room for, and each state takes one line', async () => {
  const at = '2026-05-03T08:00:00.000Z'
  const thread = { id: 't1', projectId: 'p1', title: 'Names', requestedBy: 'u1', createdAt: at, updatedAt: at }
  const threads = [{ ...thread, state: 'working' as const }]
  render(<ServerBoard of={[{ id: 'p1', name: 'Website', canEdit: true, cards: [cardOf('a')], threads }]} />)
  await userEvent.click(card('Card a'))
  await expect.element(page.getByRole('combobox', { name: 'Add a thread to this card' })).toBeVisible()
  const body = page.getByRole('heading', { name: 'Threads' }).element().closest('section')?.parentElement
  expect(body?.scrollHeight).toBe(body?.clientHeight)
  await userEvent.click(page.getByRole('combobox', { name: 'Status' }))
  const heights = page
    .getByRole('option')
    .elements()
    .map(option => option.clientHeight)
  expect([heights.length, new Set(heights).size]).toEqual([4, 1])
})
