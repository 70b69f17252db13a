import { expect, test } from 'vitest'
import type { OptimisticRows, Row } from '#core/records-spec.ts'
import { cardRecords } from './records.ts'

const { commands } = cardRecords.spec
const one = { projectId: 'p', id: 'c' }

/** The card after a change that the backend hasn't confirmed. */
function changed(apply: (collections: { readonly Card: OptimisticRows }) => void): Row {
  const row: Row = {
    title: 'Old',
    body: 'Text',
    order: 3,
    owner: { kind: 'person', id: 'a' },
    blockedByIds: ['b-1', 'b-2'],
    attachments: [
      { kind: 'file', id: 'x' },
      { kind: 'output', id: 'x' },
    ],
  }
  const rows = { update: (_: string, edit: (draft: Row) => void) => edit(row) } as OptimisticRows
  apply({ Card: rows })
  return row
}

test('a card shows what was asked for and keeps the rest', () => {
  const updated = changed(rows => commands.update.optimistic({ ...one, title: 'New' }, rows))
  expect(updated).toMatchObject({ title: 'New', body: 'Text' })
  expect(changed(rows => commands.setOwner.optimistic(one, rows)).owner).toBeUndefined()
  expect(changed(rows => commands.finish.optimistic(one, rows))).toMatchObject({ state: 'done', order: 3 })
  expect(changed(rows => commands.reopen.optimistic({ ...one, order: 1 }, rows))).toMatchObject({ order: 1 })
  const unblocked = changed(rows => commands.removeBlocker.optimistic({ ...one, blockerId: 'b-1' }, rows))
  expect(unblocked.blockedByIds).toEqual(['b-2'])
  const detached = changed(rows => commands.detach.optimistic({ ...one, kind: 'file', attachmentId: 'x' }, rows))
  expect(detached.attachments).toEqual([{ kind: 'output', id: 'x' }])
})
