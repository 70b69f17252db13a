import { SearchBox } from './search-box.tsx'
import type { MessageRow } from './search-hits.ts'
import { SearchResults } from './search-results.tsx'

const nothing = () => {}
const HOUR_MS = 3_600_000
const ways = {
  words: ['launch'],
  failed: false,
  retrying: false,
  onRetry: nothing,
  onJump: nothing,
  onJumpCard: nothing,
  onJumpThread: nothing,
  onPage: nothing,
  onClose: nothing,
}
const messages: readonly MessageRow[] = [
  ['Mara Lindqvist', 'The launch moved to Friday. I told the harbour office.'],
  ['Jonas', 'Who has the launch checklist? The one in the wiki is from last year.'],
].map(([name = '', text = ''], index) => ({
  id: name,
  author: { name, initials: name.slice(0, 1) },
  at: Date.now() - index * 40 * HOUR_MS,
  text,
  files: index === 0 ? ['tide table.pdf'] : [],
  channel: 'general',
}))
const pageOf = <Row,>(hits: readonly Row[], pages = 1) => ({ total: hits.length, page: 0, pages, hits })
const project = { projectId: 'p1', projectName: 'Tidepool website', updatedAt: 0 }

const pane = (height: number, results: Partial<Parameters<typeof SearchResults>[0]>) => (
  <div style={{ height, maxWidth: 400 }}>
    <SearchResults {...ways} {...results} />
  </div>
)

export const examples = {
  messages: pane(460, { results: pageOf(messages, 3), onKindChange: nothing, picked: 'Jonas' }),
  cards: pane(330, {
    kind: 'card',
    onKindChange: nothing,
    cardResults: pageOf([
      {
        ...project,
        kind: 'card',
        id: '1',
        key: 'TIDE-4',
        title: 'Launch page',
        text: 'Say what opens when',
        state: 'inProgress',
        priority: 'high',
      },
      {
        ...project,
        kind: 'card',
        id: '2',
        key: 'TIDE-9',
        title: 'Launch party',
        text: '',
        state: 'open',
        priority: 'none',
      },
    ]),
  }),
  threads: pane(220, {
    kind: 'thread',
    onKindChange: nothing,
    threadResults: pageOf([{ ...project, kind: 'thread', id: '1', title: 'Write the launch page', state: 'waiting' }]),
  }),
  'nothing found': pane(360, { results: pageOf([]) }),
  loading: pane(360, {}),
  failed: pane(160, { failed: true }),
}

export const coveringExamples = {
  'the search field': () => (
    <div style={{ height: 340, marginInlineStart: 'auto', width: 280 }}>
      <SearchBox placeholder="Search" open={false} onSearch={nothing} />
    </div>
  ),
}
