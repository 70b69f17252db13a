import { defineContract } from '#core/contract.ts'
import { validateNow } from '#core/schema.ts'
import { z } from '#core/zod.ts'
import { Channel } from '#modules/channel/data.ts'
import { createCollection } from '../collections/collection.ts'
import type { Card } from '../testing/card-records.ts'
import { createRows, type Rows } from './rows.ts'

type Write = { readonly key: string; readonly row: Card }

/** Ten cards for each of a thousand projects. */
const cards = Array.from({ length: 10_000 }, (_, index): Write => {
  const id = `c${index}`
  return { key: id, row: { id, projectId: `p${index % 1000}`, title: `Card ${index}`, updatedAt: index } }
})
const cardsOfOne = cards.filter(({ row }) => row.projectId === 'p1')

const board = cards.map(({ key, row }) => ({ key, row: { ...row, projectId: 'p1' } }))

/** Rows with a followed query for each of the projects. */
function followedRows(...projects: string[]): Rows {
  const rows = createRows('card.Card', 'id', () => ({ load() {}, unload() {}, reset() {} }))
  for (const projectId of projects) {
    const query = rows.query({ projectId })
    query.subscribe(() => void query.getSnapshot())
  }
  return rows
}

/** What a page would do without any of this: a map, and somebody who wants the rows as a list. */
function writeToMap(batch: readonly Write[]) {
  const rows = new Map<string, Card>()
  const listener = () => [...rows.values()]
  for (const { key, row } of batch) rows.set(key, row)
  return listener()
}

function editRows(rows: Rows) {
  for (let edit = 0; edit < 500; edit++) {
    for (const { key, row } of cardsOfOne) rows.write([{ key, row: { ...row, updatedAt: edit } }])
  }
}

const manyQueries = followedRows(...cards.slice(0, 1000).map(({ row }) => row.projectId))
const oneQuery = followedRows('p1')
for (const rows of [manyQueries, oneQuery]) rows.write(cards)

const channels = defineContract({
  name: 'channel',
  description: 'Channels of a server.',
  data: { Channel },
  commands: {
    list: {
      description: 'Reads the channels of a server.',
      effect: 'read',
      input: z.object({ serverId: z.string() }),
      output: z.array(Channel),
      errors: {},
    },
  },
  events: {},
})
const answer = Array.from({ length: 1000 }, (_, index) => ({
  id: `c${index}`,
  serverId: 's1',
  name: `Channel ${index}`,
  kind: 'text',
  topic: 'What we talk about here',
  order: index,
  archived: false,
  lastAt: new Date(index).toISOString(),
  tags: ['design', 'release'],
}))

/** From the first look at a list until its rows are there. */
function readAnswer() {
  const binding = { key: 'id', version: 'lastAt', reads: { list: { serverId: 'serverId' } }, upserts: [] }
  const { rows } = createCollection(channels, 'Channel', binding, { client: { call: async () => answer } })
  const query = rows.query({ serverId: 's1' })
  return new Promise<void>(resolve => {
    const stop = query.subscribe(() => {
      if (query.getSnapshot().status !== 'ready') return
      stop()
      resolve()
    })
  })
}

export const benches = [
  {
    name: '10,000 rows in one batch into a followed query, against a bare map',
    atMost: 5,
    run: () => followedRows('p1').write(board),
    baseline: () => writeToMap(board),
  },
  {
    name: 'changed rows under 1,000 followed queries, against one query',
    atMost: 2,
    run: () => editRows(manyQueries),
    baseline: () => editRows(oneQuery),
  },
  {
    name: 'an answer of 1,000 rows read into a collection, against its validation alone',
    atMost: 2,
    run: readAnswer,
    baseline: () => validateNow(channels.commands.list.output, answer),
  },
]
