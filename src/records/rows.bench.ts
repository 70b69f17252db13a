import { createRows } from './rows.ts'

const cards = Array.from({ length: 10_000 }, (_, index) => ({
  key: `c${index}`,
  row: { id: `c${index}`, projectId: 'p1', title: `Card ${index}`, updatedAt: index },
}))

/** What a page would do without any of this: a map, and somebody who wants the rows as a list. */
function plainRows() {
  const rows = new Map<string, object>()
  let list: readonly object[] = []
  const listener = () => void (list = [...rows.values()])
  return {
    write(batch: typeof cards) {
      for (const { key, row } of batch) rows.set(key, row)
      listener()
    },
    count: () => list.length,
  }
}

function followedRows(...projects: string[]) {
  const source = { load: async () => {}, unload() {}, reset() {} }
  const rows = createRows('card.Card', 'id', () => source)
  for (const projectId of projects) {
    const query = rows.query({ projectId })
    query.subscribe(() => void query.getSnapshot())
  }
  return rows
}

const PROJECTS = Array.from({ length: 1000 }, (_, index) => `p${index}`)
const spread = cards.map(({ key, row }, index) => ({ key, row: { ...row, projectId: `p${index % 1000}` } }))
const manyQueries = followedRows(...PROJECTS)
const oneQuery = followedRows('p1')
for (const rows of [manyQueries, oneQuery]) rows.write(spread)

/** A thousand times one changed row. */
function editRows(rows: ReturnType<typeof followedRows>) {
  for (let edit = 0; edit < 1000; edit++) {
    const [card] = spread.slice(edit * 10 + 1)
    if (card) rows.write([{ key: card.key, row: { ...card.row, projectId: 'p1', title: `Edit ${edit}` } }])
  }
}

export const benches = [
  {
    name: '10,000 rows in one batch into a followed query',
    atMost: 5,
    run: () => followedRows('p1').write(cards),
    baseline: () => plainRows().write(cards),
  },
  {
    name: 'one changed row with 1,000 followed queries, against one query',
    atMost: 2,
    run: () => editRows(manyQueries),
    baseline: () => editRows(oneQuery),
  },
]
