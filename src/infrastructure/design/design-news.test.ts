import { expect, test } from 'vitest'
import { resource, shop } from '../testing/designs.ts'
import type { DesignDraft } from './design-draft.ts'
import { designNews } from './design-news.ts'
import { type DesignAction, designReducer } from './design-reducer.ts'

const draft: DesignDraft = { graph: shop, saved: shop, history: [], revision: 1 }
const removal: DesignAction = { type: 'remove', id: 'api' }

test.each<[DesignDraft, DesignAction, string]>([
  [draft, { type: 'add', resource: resource('jobs', 'queue') }, 'Added jobs'],
  [draft, removal, 'Removed api'],
  [draft, { type: 'disconnect', id: 'api-db' }, 'Disconnected api → db'],
  [draft, { type: 'configure', id: 'web', name: 'Shop', setting: '' }, ''],
  [designReducer(draft, removal), { type: 'undo' }, 'Undone. Added api'],
  [draft, { type: 'replace', graph: { nodes: [], edges: [] } }, 'Removed web. Removed api. Removed db'],
])('%#: a deed is told in few words', (before, action, text) => expect(designNews(before, action)).toBe(text))
