import { expect, test } from 'vitest'
import { draftOf, resource, shop } from '../testing/designs.ts'
import { describeDesignChanges } from './design-changes.ts'
import { type DesignAction, designReducer } from './design-reducer.ts'

const base = {
  nodes: [...shop.nodes, resource('q', 'queue'), resource('daily', 'schedule')],
  edges: shop.edges,
}
const changesAfter = (...actions: readonly DesignAction[]) =>
  describeDesignChanges(actions.reduce(designReducer, draftOf(base))).map(
    ({ name, action, detail }) => `${action} | ${name} | ${detail}`,
  )

test.each<[string, readonly DesignAction[], readonly string[]]>([
  ['nothing', [], []],
  ['a move', [{ type: 'move', id: 'q', x: 5, y: 5 }], ['Move | q | Canvas position changed']],
  [
    'a rename and a move',
    [
      { type: 'configure', id: 'q', name: 'Jobs', setting: '3' },
      { type: 'move', id: 'q', x: 5, y: 5 },
    ],
    ['Update | Jobs | q → Jobs'],
  ],
  [
    'settings',
    [
      { type: 'configure', id: 'q', name: 'q', setting: '5' },
      { type: 'configure', id: 'web', name: 'web', setting: 'out' },
      { type: 'configure', id: 'daily', name: 'daily', setting: '1 1 * * *' },
    ],
    [
      'Update | web | Design details updated',
      'Update | q | Retry attempts: 3 → 5',
      'Update | daily | Run task: Every hour → Custom schedule',
    ],
  ],
  [
    'additions',
    [
      { type: 'add', resource: resource('q2', 'queue') },
      { type: 'add', resource: resource('w2', 'website') },
      { type: 'connect', from: 'api', to: 'q2' },
    ],
    ['Add | q2 | Queue · Retry attempts: 3', 'Add | w2 | Website', 'Connect | api → q2 | publishes to'],
  ],
  [
    'removals',
    [{ type: 'remove', id: 'db' }],
    ['Remove | db | SQL database removed from the design', 'Disconnect | api → db | reads / writes'],
  ],
  [
    'a moved end',
    [{ type: 'reconnect', id: 'api-db', from: 'api', to: 'web' }],
    ['Update connection | api → web | calls'],
  ],
])('lists %s', (_, actions, rows) => expect(changesAfter(...actions)).toEqual(rows))
