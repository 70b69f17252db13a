import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { count, dateTime, id } from '../fields.ts'
import { offeredFreely, onlyBackend } from '../offered.ts'
import { invalidCursor, paging } from '../paging.ts'
import { Item, ItemState, Opening, Page, Settling } from './data.ts'

const OfProject = z.object({ userId: id, projectId: id })

const ownList = {
  ...offeredFreely,
  capability: {
    reason:
      'A person works on their own list. Their owner holds only their items and the handler reads by the caller’s id',
  },
} as const

const forWiring = (reason: string) => ({ capability: 'inbox.feed', errors: {}, tool: { reason }, cli: { reason } })

const topic = 'members:{userId}:inbox'

export const inbox = defineContract({
  name: 'inbox',
  description: 'What needs a person: one list of open items for each person, cleared wherever the thing was done.',
  data: { Opening, Settling, Item, Page },
  requestIds: { keepHours: 24 },
  commands: {
    open: {
      ...forWiring('Only the wiring that listens to the other modules’ events opens items'),
      description: 'Put an item on a person’s list. The same key again, or an older event for it, changes nothing.',
      consequence: onlyBackend,
      effect: 'write',
      input: Opening,
      output: Item,
      emits: ['opened'],
      example: {
        userId: 'a-1',
        key: 'ask:ask-1',
        kind: 'ask',
        title: 'Which colours?',
        placeId: 'project-1/thread/th-1',
        thingId: 'ask-1',
        at: '2026-11-27T12:05:00.000Z',
      },
    },
    settle: {
      ...forWiring('Only the wiring that listens to the other modules’ events settles items'),
      description:
        'The thing was done, wherever it was done: clear its item. It may come before the item’s open, and then the item ends cleared.',
      consequence: onlyBackend,
      effect: 'write',
      input: Settling,
      output: z.object({ cleared: z.boolean() }),
      emits: ['cleared'],
      example: { userId: 'a-1', key: 'ask:ask-1', at: '2026-11-27T12:09:00.000Z' },
    },
    mine: {
      ...ownList,
      description: 'List the caller’s items, newest first, a page at a time. Open ones unless `state` says cleared.',
      effect: 'read',
      input: z.object({ state: ItemState.default('open'), ...paging({ limit: 20, max: 100 }) }),
      output: Page,
      errors: invalidCursor,
      example: { limit: 20 },
    },
    count: {
      ...ownList,
      description: 'Count the caller’s open items.',
      effect: 'read',
      output: z.object({ open: count }),
      errors: {},
    },
    clear: {
      ...ownList,
      description: 'Clear one of the caller’s items by hand. Clearing a cleared item gives it back as it is.',
      consequence: null,
      effect: 'write',
      input: z.object({ key: id }),
      output: Item,
      errors: { NOT_FOUND: { status: 404, message: 'No item with this key' } },
      emits: ['cleared'],
      example: { key: 'ask:ask-1' },
    },
    clearAll: {
      ...ownList,
      description: 'Clear all of the caller’s open items by hand.',
      consequence: 'Clears your whole inbox',
      effect: 'write',
      output: z.object({ cleared: count }),
      errors: {},
      emits: ['clearedAll'],
    },
    remove: {
      ...forWiring('Only the wiring that removes a project’s rows removes items'),
      description:
        'Remove every item a person has for a project’s places, open or cleared, and keep each item’s key as a bare cleared row so a late event for it can’t bring it back. Answers how many items went, never their titles. A person with none left answers 0, so a repeat after a stop halfway finishes the job.',
      consequence: onlyBackend,
      effect: 'destructive',
      input: OfProject,
      output: z.object({ removed: count }),
      tool: {
        reason:
          'The inbox is a person’s own list, so a session has no reason to remove from it; only the wiring that removes a project’s rows does',
      },
      emits: ['removed'],
      example: { userId: 'a-1', projectId: 'project-1' },
    },
  },
  events: {
    removed: {
      description:
        'A person’s items for a project were removed. It names the person and the project and says nothing else.',
      topic,
      payload: OfProject,
    },
    opened: {
      description: 'An item was put on a list, or put back after it was cleared. The payload is the item.',
      topic,
      payload: Item,
    },
    cleared: {
      description: 'An item was cleared, by the thing being done or by the person. The payload is the item.',
      topic,
      payload: Item,
    },
    clearedAll: {
      description:
        'The person cleared all their open items by hand. One event stands for all, so the list is read again.',
      topic,
      payload: z.object({ userId: id, cleared: count, at: dateTime }),
    },
  },
})
