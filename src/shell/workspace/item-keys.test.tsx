import '#design/sheets.css'
import { type ComponentProps, useState } from 'react'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { keepPressesMeant } from '#kit/behaviours/meant-presses.ts'
import { watchLostFocus } from '#kit/overlays/popup/focus/lost-focus.ts'
import type { Item } from '#modules/inbox/data.ts'
import { AttentionList } from '#src/channels/inbox/attention-list.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { backendWith, ProjectCards } from '#src/projects/board/cards-board.examples.tsx'
import { cardOf } from '#src/projects/card/testing/cards.ts'
import { ProjectPulls } from '#src/projects/pull-requests/pull-requests.examples.tsx'
import { ServerBoard } from '#src/projects/server-board/server-cards-board.examples.tsx'

const nothing = () => {}
const now = new Date('2026-05-04T08:00:00.000Z')
const cards = ['a', 'b', 'c', 'd'].map((id, order) => cardOf(id, { order }))
const waiting: readonly Item[] = ['One', 'Two', 'Three'].map(title => ({
  userId: 'u1',
  key: title,
  kind: 'ask',
  title,
  placeId: 'p1/thread/t1',
  thingId: 'a1',
  at: '2026-05-03T08:00:00.000Z',
  state: 'open',
}))

const OfServer = ({ canEdit = true }) => (
  <ServerBoard of={[{ id: 'p1', name: 'Offline release', canEdit, cards, threads: [] }]} />
)
const OfProject = (props: ComponentProps<typeof ProjectCards>) => (
  <ProjectCards backend={backendWith(cards)} {...props} />
)
function Attention({ onOpen = nothing }: { readonly onOpen?: (item: Item) => void }) {
  const [items, setItems] = useState(waiting)
  const clear = (item: Item) => setItems(items.filter(other => other !== item))
  return <AttentionList items={items} now={now} onOpen={onOpen} onClear={clear} onClearAll={nothing} />
}

const item = (text: string) => page.getByRole('listitem').filter({ hasText: text })
async function goTo(text: string) {
  await expect.element(item(text)).toBeVisible()
  item(text).getByRole('button').first().element().focus()
}
async function press(keys: string, expected: string) {
  await userEvent.keyboard(keys)
  await expect.poll(() => document.activeElement?.closest('li, [role="listitem"]')?.textContent).toContain(expected)
}

test.each([
  ['a server’s board', () => <OfServer />, 'Card a', 'Card b'],
  ['a project’s board', () => <OfProject defaultView="board" />, 'Card a', 'Card b'],
  ['a project’s cards', () => <OfProject />, 'Card a', 'Card b'],
  ['pull requests', () => <ProjectPulls />, 'Keep the width', 'Read it once'],
  ['what needs somebody', () => <Attention />, 'One', 'Two'],
])('J leads to the next item of %s, and K back', async (_, List, first, second) => {
  render(<List />)
  await goTo(first)
  await press('j', second)
  await press('kk', first)
})

test('E clears what needs somebody, once however long it is held, and leads on', async () => {
  const stop = watchLostFocus(document)
  render(<Attention />)
  await goTo('Two')
  await press('{Control>}e{/Control}', 'Two')
  await press('{e>50}{/e}', 'Three')
  await press('e', 'One')
  stop()
})

test('X selects a card, and Shift+X also those before it, but not while one is moved', async () => {
  render(<OfServer />)
  const selected = page.getByText(/selected\./)
  await goTo('Card a')
  await press('xjj{Shift>}x{/Shift}', 'Card c')
  await expect.element(selected).toHaveTextContent('3 cards')
  await press(' xj{Escape}', 'Card c')
  await expect.element(selected).toHaveTextContent('3 cards')
  await press('{Escape}', 'Card c')
  await expect.element(selected).not.toBeInTheDocument()
})

test.each([
  ['a', () => <OfProject />, 'Mara'],
  ['s', () => <OfProject defaultView="board" />, 'Done'],
  ['s', () => <OfServer />, 'Done'],
])('%s opens a card with what there is to choose from', async (key, List, option) => {
  render(<List />)
  await goTo('Card a')
  await userEvent.keyboard(`{${key}>9}{/${key}}`)
  await expect.element(page.getByRole('option', { name: option, exact: true })).toBeVisible()
})

test('Enter opens at once what a letter led to, however long that was held', async () => {
  const stops = [watchLostFocus(document), keepPressesMeant()]
  const opened: string[] = []
  render(<Attention onOpen={({ title }) => void opened.push(title)} />)
  await goTo('One')
  await press('j', 'Two')
  await userEvent.keyboard('{Enter}')
  await press('{e>50}{/e}', 'Three')
  await userEvent.keyboard('{Enter}')
  for (const stop of stops) stop()
  expect(opened).toEqual(['Two', 'Three'])
})

test('whoever takes an item for the field of their message does nothing with its letters', async () => {
  render(<Attention />)
  await goTo('Two')
  await press('hej', 'Two')
  await expect.element(item('Two')).toBeVisible()
})

test('whoever closes a card and goes on writing leaves it as it is', async () => {
  render(<OfProject />)
  await item('Card a').getByRole('button').first().click()
  await page.getByLabelText('Close').click()
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  await press('as', 'Card a')
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
})

test.each([
  ['a project', () => <OfProject canEdit={false} />],
  ['a server', () => <OfServer canEdit={false} />],
])('a reader of %s changes nothing', async (_, List) => {
  render(<List />)
  await goTo('Card a')
  await press('xas', 'Card a')
  expect(page.getByText(/selected\./).elements()).toEqual([])
})
