import { expect, test, vi } from 'vitest'
import { sightingsView } from '../testing/live-views.ts'
import { createViewRequestDrafts } from './view-request-drafts.ts'

const draft = { nodeIds: ['db'], instructions: 'Show owls', busy: false }

test('keeps requests with their results, but not that they ran', () => {
  const write = vi.fn()
  const drafts = createViewRequestDrafts('', write)
  const generated = { view: sightingsView, revision: 4 }
  drafts.change('@new', draft, { generated, busy: true, error: 'Gone.' })
  const stored = createViewRequestDrafts(String(write.mock.lastCall?.[0]), write)
  expect(stored.get('@new')).toEqual({ ...draft, generated })
  stored.clear('@new')
  expect(write).toHaveBeenLastCalledWith('[]')
})

test('one that can’t be read costs no other, and an outdated result not its request', () => {
  const text = JSON.stringify([
    ['@new', { nodeIds: ['a', 'b', 'c', 'd', 'e'], instructions: '' }],
    ['@workspace:db', { nodeIds: ['db'], instructions: 'Show owls', generated: { view: { id: 'old' }, revision: 1 } }],
  ])
  const drafts = createViewRequestDrafts(text, vi.fn())
  expect(drafts.get('@new')).toBeUndefined()
  expect(drafts.get('@workspace:db')).toEqual(draft)
})
