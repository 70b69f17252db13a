import '#design/sheets.css'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import type { Item } from '#modules/inbox/data.ts'
import { sampleChannel, sampleServer } from '#modules/testing/sample-rows.ts'
import { renderWith } from '#src/backend/modules/testing/render-with.tsx'
import { fakePlaces, ME } from '../testing/fake-places.ts'
import { InboxPopover } from './inbox-popover.tsx'
import * as inbox from './inbox.examples.tsx'

const navigate = vi.hoisted(() => vi.fn())
vi.mock(import('#src/navigation/navigation.ts'), async original => ({
  ...(await original()),
  useNavigateTo: () => navigate,
}))

test('everybody can use it in each of its states', () => checkExamples(inbox))

function openInbox(items: Item[]) {
  const places = fakePlaces()
  const { answers } = places.backend
  places.channels.push(sampleChannel('c1', { name: 'general' }))
  places.fill('channel:c1', 1)
  answers['server.mine'] = () => ({ items: [sampleServer('s1', { name: 'Harbour' })] })
  answers['inbox.mine'] = () => ({ items: items.filter(({ state }) => state === 'open') })
  answers['inbox.count'] = () => ({ open: items.filter(({ state }) => state === 'open').length })
  answers['inbox.clear'] = ({ key }) => {
    const index = items.findIndex(item => item.key === key)
    const cleared = { ...items[index], state: 'cleared' } as Item
    items[index] = cleared
    return cleared
  }
  const onOpen = vi.fn()
  function Sidebar() {
    const [isOpen, setOpen] = useState(false)
    return <InboxPopover open={isOpen} onOpenChange={setOpen} onOpen={onOpen} />
  }
  renderWith(
    places.backend,
    <div style={{ paddingBlockStart: 500 }}>
      <Sidebar />
    </div>,
    ME,
  )
  return { places, onOpen }
}
const item = (key: string, kind: Item['kind'], own: Partial<Item> = {}): Item => ({
  userId: ME,
  key,
  kind,
  title: `About ${key}`,
  placeId: 'channel:c1',
  thingId: 'm1',
  at: '2026-11-27T12:00:00.000Z',
  state: 'open',
  ...own,
})
const button = page.getByRole('button', { name: /^Inbox/ })

test('a mention opens its message and closes the inbox', async () => {
  const { onOpen } = openInbox([item('a', 'mention')])
  await expect.element(page.getByText('New project attention')).toBeInTheDocument()
  await userEvent.click(button)
  await expect.element(page.getByRole('tab', { name: 'Mentions' })).toHaveFocus()
  await userEvent.click(page.getByText('general · Harbour'))
  const message = { id: 'm1', at: Date.parse('2026-11-27T12:00:00Z') }
  expect(onOpen).toHaveBeenCalledWith({ room: 's1', channelId: 'c1', message })
  await expect.element(page.getByRole('tab', { name: 'Mentions' })).not.toBeInTheDocument()
})

test('unread places can be marked read', async () => {
  const { places, onOpen } = openInbox([])
  places.say('channel:c1', 'News')
  await userEvent.click(button)
  await userEvent.click(page.getByRole('tab', { name: 'Unreads' }))
  await userEvent.click(page.getByRole('button', { name: 'Mark #general · Harbour read' }))
  await expect.element(page.getByText('All caught up')).toBeVisible()
  expect([places.unreadIn('channel:c1'), onOpen.mock.calls]).toEqual([0, []])
})

test('what waits opens where it is done, until it is cleared', async () => {
  openInbox([item('ask', 'ask', { placeId: 'p1/thread/t1' }), item('stuck', 'threadStuck', { thingId: 't2' })])
  await userEvent.click(button)
  await userEvent.click(page.getByRole('tab', { name: 'Attention 2' }))
  await userEvent.click(page.getByRole('button', { name: 'Clear About stuck' }))
  await expect.element(page.getByRole('tab', { name: 'Attention 1' })).toBeVisible()
  await userEvent.click(page.getByText('About ask'))
  expect(navigate).toHaveBeenCalledWith('/modules/threads/t1')
})
