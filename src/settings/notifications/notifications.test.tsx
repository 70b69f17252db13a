import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { render } from '#src/lib/testing/render.tsx'
import type { NotifyLevel, NotifyPrefs } from '#src/places/unread/use-notify-prefs.ts'
import * as notificationExamples from './notifications.examples.tsx'
import { notifyChangeLine, notifyChanges } from './notify-changes.ts'
import { NotifyChangesList } from './notify-changes-list.tsx'

test('everybody can use them', () => checkExamples(notificationExamples))

const NEVER = Date.now() + 1e13
const prefs = (muted: Record<string, number>, levels: Record<string, NotifyLevel>): NotifyPrefs => ({
  all: { muted: new Map(Object.entries(muted)), levels: new Map(Object.entries(levels)) },
  muted: (id = '') => (muted[id] ?? 0) > Date.now(),
  until: id => muted[id],
  level: id => levels[id] ?? 'all',
})
const places = {
  servers: [{ _id: 's1', name: 'Shore' }],
  server: { name: 'Shore', channels: [{ _id: 'c1', name: 'lounge', type: 'voice' as const }] },
  dms: [{ id: 'd1', user: { id: 'ana', name: 'ana', display: 'Ana' } }],
}

test('every place that tells less is listed with what it still tells', () => {
  const changes = notifyChanges(
    prefs({ far: NEVER, ended: 1, d1: NEVER }, { s1: 'mentions', c1: 'none', d1: 'all', back: 'all' }),
    places,
  )
  const forever = 'muted until you turn it back on'
  expect(changes.map(change => [change.kind, change.name, notifyChangeLine(change)])).toEqual([
    ['channel', 'A channel or thread', `In another server · ${forever}`],
    ['dm', 'Ana', forever],
    ['server', 'Shore', 'only @mentions'],
    ['voice', 'lounge', 'Shore · nothing'],
  ])
})

test('each can be turned up again', async () => {
  const [onUnmute, onLevel] = [vi.fn(), vi.fn()]
  const changes = notifyChanges(prefs({ d1: NEVER }, { s1: 'mentions' }), places)
  render(<NotifyChangesList changes={changes} onUnmute={onUnmute} onLevel={onLevel} />)
  await userEvent.click(page.getByRole('button', { name: 'Unmute Ana' }))
  await userEvent.click(page.getByRole('radio', { name: 'All' }))
  expect([onUnmute.mock.calls, onLevel.mock.calls]).toEqual([[['d1']], [['s1', 'all']]])
})
