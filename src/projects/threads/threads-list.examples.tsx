import { toWorkRows } from '../rows/work-rows.ts'
import { ThreadsList } from './threads-list.tsx'

const at = { url: '/modules/threads/t', updatedAt: Date.parse('2026-05-03T08:00:00Z') }
const threads = toWorkRows([
  { ...at, id: 'a', title: 'Keep the width of the sidebar', state: 'working', note: 'Starting up' },
  { ...at, id: 'b', title: 'Which ports does the map show?', state: 'waiting' },
  { ...at, id: 'c', title: 'Sync charts while ashore', state: 'ready', card: 'Charts' },
  { ...at, id: 'd', title: 'Name the release', state: 'done' },
])
const open = { onOpenChat: () => {}, onOpenProjectChat: () => {} }

export const examples = {
  groups: <ThreadsList threads={threads} {...open} />,
  paused: <ThreadsList threads={threads.slice(0, 1)} paused {...open} />,
  empty: <ThreadsList threads={[]} {...open} />,
  failed: <ThreadsList threads={[]} loadFailed={{ what: 'threads', onRetry: () => {} }} {...open} />,
}
