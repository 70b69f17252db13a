import { expect, test } from 'vitest'
import { messageMenuItems } from './message-menu-items.ts'
import type { RowActions } from './row-actions.ts'
import type { RowMessage } from './row-message.ts'

const nothing = () => {}
const done = async () => {}
const actions: RowActions = {
  react: nothing,
  reply: nothing,
  pin: nothing,
  jump: nothing,
  askDelete: nothing,
  setEditing: nothing,
  composer: { current: null },
}
const all: RowActions = {
  ...actions,
  moderate: id => id === 'u2',
  onStop: nothing,
  onOpenCard: nothing,
  onCreateCard: nothing,
  onPin: done,
  onThread: nothing,
  onForward: nothing,
  onMarkUnread: done,
  onCopyLink: nothing,
  onReport: nothing,
  onDelete: nothing,
}
const gif = { provider: 'klipy', id: '1', title: '', width: 1, height: 1 } as const
const bot = { status: 'streaming', parts: [], for: '', for_id: '' } as const
const card = { cardId: 'c1', cardProjectId: 'p1' }
const m: RowMessage = { id: 'm1', author: { name: 'Mara' }, authorId: 'u1', at: 0, text: 'Hi' }

test.each<[string, RowActions, Partial<RowMessage>, object, string]>([
  ['nothing but reading', actions, {}, {}, 'Reply, Copy text'],
  ['pins that are full', { ...actions, pinHint: 'There are 50 pins' }, {}, {}, 'Reply, There are 50 pins, Copy text'],
  [
    'one’s own message',
    all,
    { mine: true, pinned: true },
    card,
    'Reply, Open card, Create card, Edit, Unpin message, Create thread, Forward, Copy text, Copy link, Delete',
  ],
  [
    'another’s',
    all,
    { authorId: 'u2' },
    { ...card, cardKey: 'HL-1' },
    'Reply, Open card HL-1, Create card, Pin message, Create thread, Forward, Mark unread, Copy text, Copy link, Report, Delete',
  ],
  [
    'a worker that answers',
    all,
    { reply: bot, author: { name: 'Sonnet', spoken: 'Sonnet, coordinator' } },
    {},
    'Stop, Reply, Create card, Pin message, Create thread, Forward, Mark unread, Copy text, Copy link',
  ],
  ['a lone GIF of one’s own', actions, { mine: true, text: '', gif }, {}, 'Reply, Copy text'],
  ['a GIF with words', actions, { mine: true, gif }, {}, 'Reply, Edit, Copy text'],
])('%s', (_, current, message, given, expected) => {
  const items = messageMenuItems({ m: { ...m, ...message }, act: { current }, ...given })
  expect(items.map(({ label }) => label).join(', ')).toBe(expected)
})
