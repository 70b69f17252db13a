import { expect, test } from 'vitest'
import { fakePlaces } from '../testing/fake-places.ts'
import { buildBrief, buildCatchUp } from './catch-up.ts'

test('a catch-up names the last eight messages and where each was said', async () => {
  const places = fakePlaces()
  places.fill('channel:c1', 60, index => ({ text: index === 59 ? 'x'.repeat(200) : index === 58 ? ' ' : undefined }))
  places.addRecord('channel:c1', { kind: 'ask', id: 'a1', at: new Date().toISOString() })
  const { text, bullets } = await buildCatchUp(places.backend.client, 'channel:c1', 's1', 'c1')
  expect(text).toBe('48 recent messages summarized.')
  expect(bullets.map(bullet => bullet.sources[0]?.handle)).toEqual([1, 2, 3, 4, 5, 6, 7, 8])
  expect(bullets[0]).toMatchObject({ text: 'ana: Message 52', sources: [{ id: 'm52', channel_id: 'c1', room: 's1' }] })
  expect(bullets[7]?.text).toBe(`ana: ${'x'.repeat(177)}…`)
})

test('a brief lists the last ten lines under its argument', async () => {
  const places = fakePlaces()
  places.fill('dm:d1', 12)
  const lines = (await buildBrief(places.backend.client, 'dm:d1', '/brief refresh')).split('\n')
  expect(lines).toHaveLength(11)
  expect(lines.slice(0, 2)).toEqual(['Brief (refresh):', 'ana: Message 3'])
  places.fill('dm:d2', 0)
  expect(await buildBrief(places.backend.client, 'dm:d2', '/brief')).toBe('No recent messages to brief.')
})
