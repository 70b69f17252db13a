import { expect, test } from 'vitest'
import { changeViews, initialViews, type ViewsChange, type ViewsState, type WorkspaceSearch } from './views-state.ts'

const chat = (id: string) => ({ id, name: id, url: `/modules/threads/${id}`, kind: 'thread' as const })
const opened = (id: string): ViewsChange => ({ type: 'chatOpened', chat: chat(id) })
const searched = (search: WorkspaceSearch): ViewsChange => ({ type: 'searched', search })
const after = (start: ViewsState, ...changes: readonly ViewsChange[]) => changes.reduce(changeViews, start)

const plain = initialViews({}, [])

test.each<[string, ViewsState, Partial<ViewsState>]>([
  [
    'a link to a view',
    initialViews({ tab: 'scheduled' }, ['outputs']),
    {
      view: 'scheduled',
      added: ['outputs', 'scheduled'],
      pane: 'project',
    },
  ],
  [
    'a link to a message',
    after(plain, searched({ message: 'm1' })),
    {
      pane: 'coordinator',
      focusMessage: { id: 'm1', n: 1 },
    },
  ],
  ['a link to a thread that isn’t known yet', after(plain, searched({ thread: 't1' })), { pendingThread: 't1' }],
  [
    'another tab',
    after(plain, opened('a'), { type: 'chosen', view: 'overview' }),
    {
      view: 'overview',
      chatId: undefined,
      pane: 'project',
    },
  ],
  ['the way home', after(plain, opened('a'), { type: 'wentHome' }), { view: 'overview', pane: 'coordinator' }],
  [
    'a thread, another one, and the first again',
    after(plain, opened('a'), opened('b'), opened('a')),
    {
      view: 'chat',
      chats: [chat('a'), chat('b')],
      chatId: 'a',
    },
  ],
])('%s', (_, state, expected) => expect(state).toMatchObject(expected))

test('a thread that leaves the address once it is open stays open', () => {
  const found = after(initialViews({ tab: 'tickets', thread: 't1' }, []), opened('t1'), searched({ tab: 'tickets' }))
  expect(found).toMatchObject({ view: 'chat', chatId: 't1', pendingThread: undefined })
  expect(after(found, searched({ tab: 'tickets', thread: 't1' })).pendingThread).toBe('t1')
})

test('each change of the address asks for its card again', () => {
  const board = after(plain, searched({ tab: 'tickets', card: 'c1' }))
  expect(board.openCard).toEqual({ id: 'c1', n: 1 })
  expect(after(board, searched({ tab: 'tickets', card: 'c1', message: 'm' })).openCard).toEqual({ id: 'c1', n: 2 })
})
