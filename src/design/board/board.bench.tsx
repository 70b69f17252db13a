import { useLayoutEffect, useState } from 'react'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { moveKeyInLists } from '#kit/behaviours/reorder/item-lists.ts'
import type { board } from '#kit/collections/board/board.ts'
import { createController } from '#kit/core/declaring/controller.ts'
import type { ApiOf } from '#kit/core/declaring/define-component.ts'
import { MwBoardCard, MwBoardCardTitle } from './board-card.tsx'
import { Board, MwBoardColumn, MwBoardList } from './board.tsx'

const COLUMNS = ['open', 'doing', 'review', 'done']
const cardsOf = (column: string) => Array.from({ length: 125 }, (_, index) => `${column} ${index}`)
const value = Object.fromEntries(COLUMNS.map(column => [column, cardsOf(column)]))
const MOVED = 'open 0'

const controller = createController<ApiOf<typeof board>>()
const KitBoard = () => (
  <Board defaultValue={value} controller={controller}>
    {COLUMNS.map(column => (
      <MwBoardColumn key={column} value={column}>
        <MwBoardList>
          {({ items }) =>
            items.map(card => (
              <MwBoardCard key={card} value={card}>
                <MwBoardCardTitle>{card}</MwBoardCardTitle>
              </MwBoardCard>
            ))
          }
        </MwBoardList>
      </MwBoardColumn>
    ))}
  </Board>
)

let setPlain: ((value: Readonly<Record<string, readonly string[]>>) => void) | undefined
function PlainBoard() {
  const [shown, setShown] = useState<Readonly<Record<string, readonly string[]>>>(value)
  useLayoutEffect(() => {
    setPlain = setShown
  }, [])
  return (
    <div style={{ display: 'flex' }}>
      {COLUMNS.map(column => (
        <section key={column}>
          {shown[column]?.map(card => (
            <div key={card} tabIndex={0}>
              <p>{card}</p>
            </div>
          ))}
        </section>
      ))}
    </div>
  )
}

function mount(element: React.ReactNode) {
  const host = document.body.appendChild(document.createElement('div'))
  flushSync(() => createRoot(host).render(element))
  return host
}
const kitHost = mount(<KitBoard />)
const plainHost = mount(<PlainBoard />)

/** The steps of a drag through all columns. */
const steps = COLUMNS.flatMap(column => [5, 25, 45].map(index => [column, index] as const))
const { transfer } = controller
if (typeof transfer === 'object') transfer.grab(MOVED)

function drag(host: HTMLElement, step: (column: string, index: number) => void) {
  for (const [column, index] of steps) {
    flushSync(() => step(column, index))
    host.getBoundingClientRect()
  }
}

export const benches = [
  {
    name: `${steps.length} steps of a dragged card among 500, against plain elements`,
    atMost: 12, // a step takes some 5 ms, of which most is layout
    run: () => drag(kitHost, (column, index) => typeof transfer === 'object' && transfer.moveTo(column, index)),
    baseline: () => drag(plainHost, (column, index) => setPlain?.(moveKeyInLists(value, MOVED, column, index))),
  },
]
