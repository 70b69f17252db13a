import type { ReactNode } from 'react'
import type { Card } from '#modules/card/data.ts'
import { FakeModules } from '#src/backend/modules/testing/fake-modules.tsx'
import { cards, surroundings } from '../card/card.examples.tsx'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { CardsBoard, type CardsBoardProps } from './cards-board.tsx'

export const backendWith = (listed: readonly Card[]) =>
  fakeBackend({
    'card.list': () => listed,
    'card.get': ({ id }) => listed.find(card => card.id === id),
    'card.comments': () => [],
    'card.history': () => [],
  })

type ProjectCardsProps = Omit<CardsBoardProps, 'projectId'> & { readonly backend?: ReturnType<typeof backendWith> }

export const ProjectCards = ({ backend = backendWith(cards), ...rest }: ProjectCardsProps) => (
  <FakeModules backend={backend}>
    <div style={{ display: 'flex', height: 420 }}>
      <CardsBoard projectId="p1" surroundings={surroundings} {...rest} />
    </div>
  </FakeModules>
)

export const examples: Readonly<Record<string, ReactNode>> = {
  'in columns': <ProjectCards defaultView="board" />,
  'as a list': <ProjectCards />,
  'none, for a reader': <ProjectCards backend={backendWith([])} canEdit={false} />,
  'it can’t be read': (
    <ProjectCards
      backend={fakeBackend({
        'card.list': () => {
          throw Object.assign(new Error('No'), { code: 'FORBIDDEN' })
        },
      })}
    />
  ),
}
