import { expect, test } from 'vitest'
import { auditEntryText } from './audit-entry-text.ts'
import { auditLogCsv } from './audit-log-csv.ts'
import type { AuditRow } from './audit-row.ts'
import { joinedEntries } from './joined-entries.ts'

const entry = (kind: string, detail?: AuditRow['detail'], targetName: string | undefined = 'Sam'): AuditRow => ({
  id: '1',
  at: Date.parse('2026-11-27T12:05:00.000Z'),
  kind,
  by: 'Ola',
  byId: 'a-1',
  targetName,
  detail,
})

test.each<[string, ...Parameters<typeof entry>]>([
  ['timed out Sam for some minutes', 'moderation', { action: 'timeout' }],
  ['moderation: Sam', 'moderation', { action: 'muted' }],
  ['gave Sam the billing admin role', 'role', { on: true, role: 'billing_admin' }],
  ['gave Sam a role', 'role', { on: true }],
  ['took a role from Sam', 'role'],
  ['gave Sam the "can ban" permission', 'permission', { on: true, permission: 'can_ban' }],
  ['offered ownership of the server to Sam', 'ownership', { step: 'offered' }],
  ['declined ownership of the server', 'ownership', { step: 'declined' }],
  ['handed the server to Sam', 'ownership', { step: 'accepted' }],
  ['revoked every invite link (3)', 'invite', { revoked: 'all', count: 3 }],
  ['paused joins until turned back on', 'joins', { paused: true }],
  ['renamed the server from "Pool" to "Sam"', 'visibility', { action: 'renamed', from: 'Pool' }],
  ['ran restart · unknown · not verified', 'infrastructure', { operationId: 'restart' }],
  ['exported the log (0 rows)', 'export'],
  ['billing: Sam', 'billing'],
  ['billing', 'billing', undefined, ''],
  ['constructor', 'constructor', undefined, ''],
])('%s', (text, ...given) => {
  expect(auditEntryText(entry(...given))).toBe(text)
})

test('a spreadsheet reads the file as it was meant, and runs nothing of it', () => {
  const taken = entry('role', { on: false, role: 'moderator' })
  const [head, first, second, end] = auditLogCsv([taken, { ...entry('billing', undefined, ''), by: '-"1"' }]).split(
    '\r\n',
  )
  expect([head, end]).toEqual(['time_utc,kind,by,by_id,for,target,target_id,what,detail', ''])
  expect(first).toBe(
    '2026-11-27T12:05:00.000Z,role,Ola,a-1,,Sam,,took the moderator role from Sam,"{""on"":false,""role"":""moderator""}"',
  )
  expect(second).toBe(`2026-11-27T12:05:00.000Z,billing,"'-""1""",a-1,,,,billing,`)
})

const ids = (...all: string[]) => all.map(id => ({ id }))

test('an entry that new ones push off the first page stays, unless some in between are missing', () => {
  const known = ids('c', 'b', 'a')
  expect(joinedEntries(ids('d', 'c'), known)).toEqual(ids('d', 'c', 'b', 'a'))
  expect(joinedEntries(ids('c', 'b'), known)).toBe(known)
  expect(joinedEntries(ids('f', 'e'), known)).toBeUndefined()
})
