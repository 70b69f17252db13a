import { expect, test, vi } from 'vitest'
import type { ModuleClient } from '#frontend/live/module-client.ts'
import { sampleAccount } from '#modules/testing/sample-rows.ts'
import { watchIncomingRings, type IncomingRing } from './incoming-rings.ts'

const at = '2026-12-30T12:00:00.000Z'
const chat = (id: string, others: readonly string[], archived = false) => ({
  id,
  placeId: `dm:${id}`,
  members: ['me', ...others].map(member => ({ id: member, kind: 'person' })),
  archived,
  createdAt: at,
  updatedAt: at,
})
const rings: Readonly<Record<string, string>> = { 'dm:tom': 'tom', 'dm:mine': 'me', 'dm:old': 'ann', 'dm:ann': 'ann' }

async function lookup(accounts: () => unknown): Promise<readonly IncomingRing[]> {
  const chats = [
    chat('tom', ['tom']),
    chat('mine', ['ann']),
    chat('old', ['ann'], true),
    chat('alone', []),
    chat('ann', ['ann']),
  ]
  const client: Partial<ModuleClient> = {
    call: async name => (name === 'directChat.mine' ? { items: chats, cursor: null } : accounts()),
  }
  const roomState = vi.fn(async ({ scopeId, roomId }) => {
    const by = rings[roomId]
    return { scopeId, roomId, participants: [], ring: by ? { scopeId, roomId, by, at: 7 } : null }
  })
  return new Promise(resolve => {
    const stop = watchIncomingRings({ roomState }, client as ModuleClient, 'me', found => {
      stop()
      resolve(found)
    })
  })
}

test('others’ rings are found, by the id of who has no name', async () => {
  const found = await lookup(() => {
    throw new Error('Away')
  })
  expect(found).toEqual([
    { dmId: 'tom', at: 7, from: { id: 'tom', name: 'tom' } },
    { dmId: 'ann', at: 7, from: { id: 'ann', name: 'ann' } },
  ])
})

test.each(['', ' '])('the display name “%s” is none', async displayName => {
  const [ring] = await lookup(() => [sampleAccount('tom', { name: 'tomo', displayName })])
  expect(ring?.from.name).toBe('tomo')
})
