import { expect, test, vi } from 'vitest'
import { RpcError } from '#frontend/live/rpc-error.ts'
import { storedDesignDraft } from '../design/design-draft.ts'
import type { DesignGraph } from '../design/design-graph.ts'
import type { DesignRecord } from '../design/design-record.ts'
import { designReducer } from '../design/design-reducer.ts'
import { draftOf, shop } from '../testing/designs.ts'
import { appendToChatDraft } from './chat-draft.ts'
import { shareDesignDraft } from './share-design-draft.ts'

const record = (graph: DesignGraph, version: number): DesignRecord => ({
  graph,
  version,
  unreadable: false,
  canEdit: true,
  updatedAt: 0,
  updatedBy: 'u2',
})
/** What the service runs has changed, so its configured connection isn't confirmed any more. */
const edited = designReducer(draftOf(shop), { type: 'configure', id: 'api', name: 'api', setting: 'new.ts' })
const conflict = new RpcError('CONFLICT', 'The infrastructure record changed. Reload and try again.', 409)

const portOf = (text = storedDesignDraft(edited)) => ({
  read: vi.fn(() => text),
  write: vi.fn(),
  save: vi.fn(async ({ graph, version }: { graph: DesignGraph; version: number }) => record(graph, version + 1)),
  load: vi.fn(async () => record(shop, 3)),
})

test('the draft is saved before the chat works on the design', async () => {
  const port = portOf()
  expect(await shareDesignDraft(port)).toBeUndefined()
  const sent = port.save.mock.calls[0]?.[0].graph
  expect(sent?.edges[1]).toMatchObject({ id: 'api-db', evidence: 'draft' })
  expect(port.write).toHaveBeenCalledWith(JSON.stringify({ graph: sent, saved: sent, history: [], revision: 4 }))

  const unchanged = portOf(storedDesignDraft(draftOf(shop)))
  expect(await shareDesignDraft(unchanged)).toBeUndefined()
  expect(unchanged.save).not.toHaveBeenCalled()
})

test('what can’t be shared is kept, and told', async () => {
  const ending = 'Chat will use the saved design. Your canvas edits are kept.'
  expect(await shareDesignDraft(portOf('{'))).toBe(`Your canvas draft could not be read. ${ending}`)

  const late = { ...portOf(), save: () => Promise.reject(conflict) }
  expect(await shareDesignDraft(late)).toBe(`A newer design was saved, so your canvas edits were not shared. ${ending}`)
  const unreadable = { ...portOf(), load: async () => ({ ...record(shop, 3), unreadable: true }) }
  expect(await shareDesignDraft(unreadable)).toBe(`Your latest canvas edits could not be shared. ${ending}`)
  expect(unreadable.save).not.toHaveBeenCalled()

  const unreached = { ...portOf(), load: () => Promise.reject(new Error('Lost')) }
  expect(await shareDesignDraft(unreached)).toBeUndefined()

  const busy = portOf()
  const more = designReducer(edited, { type: 'move', id: 'db', x: 5, y: 5 })
  busy.read.mockReturnValueOnce(storedDesignDraft(edited)).mockReturnValue(storedDesignDraft(more))
  expect(await shareDesignDraft(busy)).toBe(`Edits made while sending were not included. ${ending}`)
})

test('a request joins what is written, as long as there is room', () => {
  expect(appendToChatDraft('', 'Add a queue.')).toBe('Add a queue.')
  expect(appendToChatDraft('Hello', 'Add a queue.')).toBe('Hello\n\nAdd a queue.')
  expect(() => appendToChatDraft('x'.repeat(15_990), 'x'.repeat(20))).toThrow('needs 12 fewer characters')
})
