import { expect, it } from 'vitest'
import { validateNow } from '#core/schema.ts'
import { testContract } from '../testing/test-contract.ts'
import { account, MAX_MUTE_MINUTES } from './contract.ts'

const id = 'a-1'
const ids = (length: number) => Array.from({ length }, (_, index) => `a-${index}`)

testContract(account, {
  upsert: {
    takes: [{ authId: 'x'.repeat(200), email: 'e'.repeat(320), name: ` ${'n'.repeat(64)} `, typed: '' }],
    refuses: [
      { authId: 'x'.repeat(201), email: 'e', name: 'n' },
      { authId: 'x', email: 'e'.repeat(321), name: 'n' },
      { authId: 'x', email: 'e', name: 'n'.repeat(65) },
      { authId: 'x', email: 'e', name: '  ' },
    ],
  },
  lookupMany: { takes: [{ ids: ids(200) }], refuses: [{ ids: ids(201) }, { ids: [] }] },
  setProfile: {
    takes: [
      { id, displayName: '👋'.repeat(32), customStatus: 's'.repeat(128), hiddenBotModels: ids(100) },
      { id, displayName: null, customStatus: null, customUntil: null, avatar: null },
    ],
    refuses: [
      { id, displayName: 'n'.repeat(33) },
      { id, customStatus: 's'.repeat(129) },
      { id, customUntil: '2026-11-27T12:05:00+01:00' },
      { id, avatar: '' },
      { id, status: 'away' },
      { id, status: null },
      { id, hiddenBotModels: ids(101) },
    ],
  },
  setBan: { refuses: [{ id, banned: true, reason: 'r'.repeat(501) }] },
  setNotifyPref: {
    takes: [
      { id, target: 't', muteMinutes: MAX_MUTE_MINUTES },
      { id, target: 't', muteMinutes: 0 },
      { id, target: 't', muteMinutes: null },
    ],
    refuses: [
      { id, target: 't', muteMinutes: MAX_MUTE_MINUTES + 1 },
      { id, target: 't', muteMinutes: -1 },
    ],
  },
})

it('answers mutes and levels by target', () => {
  const summary = { muted: { 'channel:c-1': '2026-11-27T12:05:00.000Z' }, levels: { 's-1': 'none' }, prefs: [] }
  const { output } = account.commands.getNotifyPrefs
  expect(validateNow(output, summary)).toEqual({ ok: true, value: summary })
  expect(validateNow(output, { ...summary, levels: { 's-1': 'loud' } }).ok).toBe(false)
})
