import '#design/sheets.css'
import { beforeAll, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { keepPressesMeant } from '#kit/behaviours/meant-presses.ts'
import { captureUi } from '#src/agent/following/page-view.ts'
import { render } from '#src/lib/testing/render.tsx'
import { ContextMenu, MoveItems } from '../place-menus/late-menus.ts'
import { ChannelList, type ChannelListProps } from './channel-list.tsx'
import type { ChannelRow } from './channel-row.ts'

const row = (id: string, more: Partial<ChannelRow> = {}): ChannelRow => ({
  id,
  _id: id,
  server_id: 's1',
  name: id,
  type: 'text',
  ...(more.type !== 'voice' && { href: `#/channels/s1/${id}` }),
  ...more,
})
const channels = [
  row('general'),
  row('app'),
  row('lounge', { type: 'voice' }),
  row('Relaunch', { bot_project: true }),
  row('ideas', { category: 'Планы', type: 'forum' }),
  row('later', { category: 'Планы' }),
  row('done', { category: 'Архив' }),
  row('old', { bot_project: true, bot_archived: true }),
]

/** Rows are drawn anew once they have menus, and lose a drag. */
beforeAll(() => Promise.all([ContextMenu.preload(), MoveItems.preload()]))

function open(props: Partial<ChannelListProps> = {}) {
  const onSelect = vi.fn()
  const { host } = render(<ChannelList channels={channels} onSelect={onSelect} {...props} />)
  const names = () => [...host.querySelectorAll('[data-channel-row]')].map(({ textContent }) => textContent.trim())
  return { host, onSelect, names }
}
const rowNamed = (name: string) => page.getByRole('link', { name, exact: true })

test('channels stand by kind and by category, in their order', () => {
  const { host, names } = open({ cards: {} })
  expect(names()).toEqual(['Relaunch', 'general', 'app', 'lounge', 'ideas', 'later', 'done'])
  const regions = [...host.querySelectorAll('[aria-controls]')].map(button => button.getAttribute('aria-controls'))
  expect(new Set(regions).size).toBe(5)
  for (const region of regions) expect(document.getElementById(region ?? '')).not.toBeNull()
})

test('a closed section still shows the open channel and where people talk', () => {
  const talked = channels.map(channel => (channel.id === 'lounge' ? { ...channel, inVoice: 'Ana' } : channel))
  const { names } = open({ channels: talked, activeId: 'app', folded: ['#text', '#voice', 'Планы'] })
  expect(names()).toEqual(['Relaunch', 'app', 'lounge', 'done'])
})

test.each<[string, Partial<ChannelListProps>, string[]]>([
  [
    'for who may make one',
    { onCreateProject: vi.fn(), onCreateChannel: vi.fn() },
    ['Start a project', 'Start a voice channel'],
  ],
  ['for others', {}, ['No projects yet.', 'No voice channels yet.']],
])('an empty kind is offered %s, unless a category holds some of it', (_, rights, texts) => {
  const only = [row('ideas', { category: 'Plans' })]
  const { host } = open({ channels: only, sections: true, ...rights })
  for (const text of texts) expect(host.textContent).toContain(text)
  expect(host.textContent).not.toMatch(/text channel/i)
})

test('typing leads to the next channel that begins so, and Enter opens it at once', async () => {
  const stop = keepPressesMeant()
  const { onSelect } = open()
  rowNamed('general').element().focus()
  await userEvent.keyboard('la')
  await expect.element(rowNamed('later')).toHaveFocus()
  await userEvent.keyboard('{Enter}')
  stop()
  expect(onSelect.mock.calls).toEqual([['later']])
})

test('whoever joins a call and goes on writing is led nowhere', async () => {
  open()
  const lounge = page.getByRole('button', { name: 'lounge', exact: true })
  await userEvent.click(lounge)
  await userEvent.keyboard('la')
  await expect.element(lounge).toHaveFocus()
})

test('a plain click goes there; any other is the browser’s', async () => {
  const { onSelect } = open()
  await userEvent.click(rowNamed('app'))
  expect(onSelect.mock.calls).toEqual([['app']])
  const opened = vi.fn((event: Event) => event.preventDefault())
  document.addEventListener('click', opened, { once: true })
  await userEvent.click(rowNamed('general'), { modifiers: ['Shift'] })
  expect([opened.mock.calls.length, onSelect.mock.calls.length]).toEqual([1, 1])
})

const dragTo = async (name: string, target: string) => {
  await userEvent.dragAndDrop(rowNamed(name), rowNamed(target), { targetPosition: { x: 20, y: 30 } })
}

test('a dragged channel stays where it was dropped, until that is refused', async () => {
  const answer = Promise.withResolvers<boolean>()
  const onReorder = vi.fn(() => answer.promise)
  const { names, onSelect } = open({ onReorder })
  await dragTo('general', 'app')
  const moved = ['Relaunch', 'app', 'general', 'lounge', 'ideas', 'later', 'done']
  await expect.poll(() => onReorder.mock.calls).toEqual([[moved]])
  expect([names(), onSelect.mock.calls]).toEqual([moved, []])
  answer.resolve(false)
  await expect.poll(() => names()[1]).toBe('general')
})

test('menus move channels in their section, and categories among themselves', async () => {
  const onReorder = vi.fn(() => true)
  open({ onReorder })
  await userEvent.click(rowNamed('later'), { button: 'right' })
  await expect.element(page.getByRole('menuitem', { name: 'Move down' })).toHaveAttribute('aria-disabled', 'true')
  await userEvent.click(page.getByRole('menuitem', { name: 'Move up' }))
  expect(onReorder).toHaveBeenLastCalledWith(['Relaunch', 'general', 'app', 'lounge', 'later', 'ideas', 'done'])
  await userEvent.click(page.getByRole('button', { name: 'Архив' }), { button: 'right' })
  await userEvent.click(page.getByRole('menuitem', { name: 'Move up' }))
  expect(onReorder).toHaveBeenLastCalledWith(['Relaunch', 'general', 'app', 'lounge', 'done', 'later', 'ideas'])
})

test('who follows the person doesn’t learn from a menu that there is a private channel', async () => {
  open({ channels: [row('general', { menu: 'Mute' }), row('hiring', { menu: 'Mute', private: true })] })
  for (const name of ['general', 'hiring']) {
    await userEvent.click(page.getByRole('link', { name }), { button: 'right' })
    await expect.element(page.getByRole('menu', { name })).toBeVisible()
    expect(captureUi().some(({ label }) => label === name)).toBe(name === 'general')
    await userEvent.keyboard('{Escape}')
  }
})

test('the channel that somebody came to is scrolled into sight, and nothing moves under a hand that presses one', async () => {
  const draw = (activeId: string) => (
    <nav style={{ height: 100, overflow: 'auto' }}>
      <ChannelList channels={channels} activeId={activeId} onSelect={id => rerender(draw(id))} />
    </nav>
  )
  const { host, rerender } = render(draw('Relaunch'))
  const list = host.querySelector('nav')
  if (!list) throw new Error('There is no list.')
  rerender(draw('done'))
  const bottom = rowNamed('done').element().getBoundingClientRect().bottom
  expect(Math.round(bottom - list.getBoundingClientRect().bottom)).toBe(0)

  const half = rowNamed('later').element()
  list.scrollTop += half.getBoundingClientRect().top - list.getBoundingClientRect().top + 20
  const before = list.scrollTop
  await userEvent.click(half, { position: { x: 30, y: 25 } })
  expect([half.ariaCurrent, list.scrollTop]).toEqual(['page', before])
})
