import type { ComponentProps, ReactNode } from 'react'
import { cardOf } from '../card/testing/cards.ts'
import type { CardsProject } from './server-card-rows.ts'
import { ServerCardsBoard } from './server-cards-board.tsx'

const made = (day: number) => ({ createdAt: `2026-05-0${day}T08:00:00.000Z` })

export const projects: readonly CardsProject[] = [
  {
    id: 'p1',
    name: 'Offline release',
    canEdit: true,
    cards: [
      cardOf('a', {
        ...made(1),
        title: 'Photos arrive once',
        priority: 'high',
        dueAt: '2026-05-20',
        threadIds: ['t1'],
      }),
      cardOf('b', { ...made(3), title: 'Ask before an upload' }),
      cardOf('c', { ...made(2), title: 'Store page', state: 'blocked' }),
    ],
    threads: [],
  },
  {
    id: 'p2',
    name: 'Website',
    canEdit: false,
    cards: [cardOf('d', { ...made(4), projectId: 'p2', title: 'New pictures', state: 'done' })],
    threads: [],
  },
]

const nothing = () => {}
const done = async () => {}

type ServerBoardProps = Partial<ComponentProps<typeof ServerCardsBoard>> & { readonly of?: readonly CardsProject[] }

export const ServerBoard = ({ of = projects, ...rest }: ServerBoardProps) => (
  <div style={{ display: 'flex', flexDirection: 'column', height: 460 }}>
    <ServerCardsBoard
      projects={of}
      ways={{ onOpenThread: nothing, onOpenProject: nothing, onAssignThread: done }}
      onMoveCard={done}
      onNewCard={done}
      {...rest}
    />
  </div>
)

export const examples: Readonly<Record<string, ReactNode>> = {
  'cards of two projects': <ServerBoard />,
  none: <ServerBoard of={projects.map(project => ({ ...project, cards: [] }))} />,
}
