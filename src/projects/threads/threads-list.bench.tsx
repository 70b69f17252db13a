import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import '#design/sheets.css'
import { type EngineThread, toWorkRows, type WorkRow } from '../rows/work-rows.ts'
import { rowKeeper } from '../workspace/row-keeper.ts'
import { ThreadsList } from './threads-list.tsx'

const nothing = () => {}
const actions = [{ label: 'Open', onSelect: nothing }]
const actionsOf = () => actions

/** So many threads at work. Each call brings news of them all. */
function busyThreads(count: number): () => void {
  const keepRows = rowKeeper<WorkRow>()
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  let now = Date.parse('2026-05-03T08:00:00.000Z')
  return () => {
    now += 1000
    const threads = Array.from({ length: count }, (_, index): EngineThread => ({
      id: `t${index}`,
      title: `Thread ${index}`,
      url: `/modules/threads/t${index}`,
      state: 'working',
      updatedAt: now,
      card: `Card ${index}`,
    }))
    flushSync(() =>
      root.render(
        <ThreadsList
          threads={keepRows(toWorkRows(threads))}
          threadActions={actionsOf}
          onOpenChat={nothing}
          onOpenProjectChat={nothing}
        />,
      ),
    )
  }
}

export const benches = [
  {
    name: 'news of 20 threads at work, against one',
    atMost: 6,
    run: busyThreads(20),
    baseline: busyThreads(1),
  },
]
