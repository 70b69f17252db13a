import type { ReactNode } from 'react'
import type { Card } from '#modules/card/data.ts'
import { FakeModules } from '#src/backend/modules/testing/fake-modules.tsx'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { CardDetail } from './card-detail.tsx'
import type { CardSurroundings } from './card-surroundings.ts'
import { cardOf } from './testing/cards.ts'

const at = '2026-05-03T08:00:00.000Z'
const log = { kind: 'file', id: 'f1', name: 'sync.log' } as const

export const card: Card = cardOf('12', {
  title: 'Photos arrive twice',
  intent: 'Nobody sees a photo twice',
  body: 'It happens when the connection comes back while a photo is on its way.',
  state: 'inProgress',
  priority: 'high',
  dueAt: '2026-05-20',
  owner: { kind: 'bot', id: 'b1' },
  tags: ['sync', 'photos'],
  threadIds: ['t1'],
  parentId: '3',
  blockedByIds: ['5'],
  attachments: [log],
  sourceMessageId: 'm1',
  sourcePlaceId: 'dm:d1',
  external: {
    provider: 'github',
    externalId: '42',
    key: 'GH #42',
    url: 'https://github.com/a/b/issues/42',
    syncedAt: at,
  },
  proposal: { note: 'The cause is found.', intent: 'Each photo is kept once', by: 'u1', at },
})
export const cards: readonly Card[] = [
  card,
  cardOf('3', { title: 'Work without a connection' }),
  cardOf('5', { title: 'Name photos by what they hold', state: 'blocked' }),
  cardOf('13', { title: 'Clean up what came twice', parentId: '12', state: 'done' }),
]

const nothing = () => {}
const names: Readonly<Record<string, string>> = { u1: 'Mara', b1: 'Ada' }
const titles: Readonly<Record<string, string>> = { t1: 'Send photos once', t2: 'Read them once' }
export const surroundings: CardSurroundings = {
  people: [
    { id: 'u1', name: 'Mara', kind: 'person' },
    { id: 'b1', name: 'Ada', kind: 'bot', madeBy: 'u1' },
  ],
  whoIs: id => names[id],
  threads: Object.entries(titles).map(([id, title]) => ({ id, title })),
  threadTitle: id => titles[id],
  attachments: [log, { kind: 'output', id: 'o1', name: 'What we know' }],
  onOpenAttachment: nothing,
  onOpenSourceMessage: nothing,
  onOpenThread: nothing,
  onStartThread: async () => {},
}

const onCard = { cardId: '12', projectId: 'p1', by: 'u1', at }
/** Moves, comments and history as the backend gives them. */
export const backendWithCard = () =>
  fakeBackend({
    'card.list': () => cards,
    'card.get': ({ id }) => cards.find(card => card.id === id),
    'card.comments': () => [
      { ...onCard, id: 'c1', text: 'It happens only without signal.', updatedAt: at },
      { ...onCard, id: 'c2', text: 'Found it.', via: 'thread:t1', editedAt: at, updatedAt: at },
    ],
    'card.history': () => [
      { ...onCard, id: 'h1', kind: 'made' },
      { ...onCard, id: 'h2', kind: 'tagged', detail: 'sync, photos' },
      { ...onCard, id: 'h3', kind: 'commented' },
    ],
  })

type DetailProps = Partial<Pick<Parameters<typeof CardDetail>[0], 'card' | 'canEdit' | 'onClose' | 'removeFailed'>>

export const Detail = ({ canEdit = true, removeFailed = false, onClose = nothing, ...rest }: DetailProps) => (
  <CardDetail
    card={card}
    cards={cards}
    canEdit={canEdit}
    surroundings={surroundings}
    onClose={onClose}
    onOpenCard={nothing}
    onRemove={nothing}
    removeFailed={removeFailed}
    {...rest}
  />
)

const inModules = (detail: ReactNode) => <FakeModules backend={backendWithCard()}>{detail}</FakeModules>

export const coveringExamples: Readonly<Record<string, ReactNode>> = {
  'for who may edit': inModules(<Detail />),
  'for a reader': inModules(<Detail canEdit={false} />),
  'it couldn’t be deleted': inModules(<Detail card={cardOf('3')} removeFailed />),
}
export const examples = {}
