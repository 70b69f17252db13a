import { counted } from '#src/lib/counted.ts'
import { type DesignChange, describeDesignChanges } from './design-changes.ts'
import type { DesignDraft } from './design-draft.ts'
import { type DesignAction, designReducer } from './design-reducer.ts'

const resourceDeeds: Words = { Add: 'Added', Remove: 'Removed' }
const connectionDeeds: Words = { Connect: 'Connected', Disconnect: 'Disconnected', 'Update connection': 'Connected' }
type Words = Partial<Record<DesignChange['action'], string>>

/** More than so many are counted. */
const MAX_NAMED = 3

/** What is told of a deed to who doesn't see the graph. What is typed or moved tells of itself. */
export function designNews(draft: DesignDraft, action: DesignAction): string {
  const { type } = action
  if (type === 'configure' || type === 'configure-field' || type === 'move') return ''
  if (type === 'discard') return 'Changes discarded'
  const changes = describeDesignChanges({ graph: designReducer(draft, action).graph, saved: draft.graph })
  const told = (words: Words) =>
    changes.flatMap(({ action: deed, name }) => (words[deed] === undefined ? [] : `${words[deed]} ${name}`))
  // The connections of a resource come and go with it.
  const resources = told(resourceDeeds)
  const news = resources.length > 0 ? resources : told(connectionDeeds)
  const named = news.length > MAX_NAMED ? [counted(news.length, 'change')] : news
  return [...(type === 'undo' ? ['Undone'] : []), ...named].join('. ')
}
