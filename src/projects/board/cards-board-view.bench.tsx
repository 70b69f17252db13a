import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import '#design/sheets.css'
import { type Card, cardStates } from '#modules/card/data.ts'
import { surroundings } from '../card/card.examples.tsx'
import { cardOf } from '../card/testing/cards.ts'
import { CardsBoardView } from './cards-board-view.tsx'

const nothing = () => {}
const ways = { onOpen: nothing, onKey: nothing, onMove: nothing }

/** A board with so many cards. Each call is the news that somebody else has changed one of them. */
function changingBoard(count: number): () => void {
  let cards: readonly Card[] = Array.from({ length: count }, (_, index) =>
    cardOf(`c${index}`, { order: index, state: cardStates[index % cardStates.length], tags: ['sync'] }),
  )
  const host = document.body.appendChild(document.createElement('div'))
  const root = createRoot(host)
  let changes = 0
  return () => {
    const at = ++changes % count
    cards = cards.map((card, index) => (index === at ? { ...card, title: `Changed ${changes}` } : card))
    const board = <CardsBoardView cards={cards} surroundings={surroundings} canEdit {...ways} />
    flushSync(() => root.render(board))
    host.getBoundingClientRect()
  }
}

export const benches = [
  {
    name: 'a changed card among 500, against 50',
    atMost: 6,
    run: changingBoard(500),
    baseline: changingBoard(50),
  },
]
