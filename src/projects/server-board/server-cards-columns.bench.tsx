import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import '#design/sheets.css'
import { type Card, cardStates } from '#modules/card/data.ts'
import { cardOf } from '../card/testing/cards.ts'
import { serverCardRows } from './server-card-rows.ts'
import { ServerCardsColumns } from './server-cards-columns.tsx'

const nothing = () => {}
const nobody: readonly string[] = []

/** A server with so many cards. Each call is the news that somebody else has changed one of them. */
function changingBoard(count: number): () => void {
  let cards: readonly Card[] = Array.from({ length: count }, (_, index) =>
    cardOf(`c${index}`, { state: cardStates[index % cardStates.length], priority: 'high' }),
  )
  const host = document.body.appendChild(document.createElement('div'))
  const root = createRoot(host)
  let changes = 0
  return () => {
    const at = ++changes % count
    cards = cards.map((card, index) => (index === at ? { ...card, title: `Changed ${changes}` } : card))
    const rows = serverCardRows([{ id: 'p1', name: 'Offline release', canEdit: true, cards, threads: [] }])
    const ways = { onOpen: nothing, onSelection: nothing, onMove: nothing }
    flushSync(() => root.render(<ServerCardsColumns rows={rows} showsProject selection={nobody} {...ways} />))
    host.getBoundingClientRect()
  }
}

export const benches = [
  {
    name: 'a changed card among 500 of a server, against 50',
    atMost: 6,
    run: changingBoard(500),
    baseline: changingBoard(50),
  },
]
