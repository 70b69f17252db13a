import { randomBytes } from 'node:crypto'
import { mkdirSync } from 'node:fs'
import { dirname } from 'node:path'
import { readDataFile, startDataFile, type Entry, type Snapshot } from './data-file.ts'

export type Table<Row> = {
  readonly size: number
  get(key: string): Row | undefined
  /** In the order in which the rows were first put. */
  values(): Iterable<Row>
  entries(): Iterable<[key: string, row: Row]>
  put(key: string, row: Row): void
  remove(key: string): void
}

export type Stream = { readonly first: number; readonly items: readonly unknown[] }

/** Rows by table and items by stream. They lie in memory; the data file keeps every change before anybody hears of it. */
export type Store = {
  readonly epoch: string
  /** Where files lie that are too large for the data file. */
  readonly filesFolder: string
  table<Row>(name: string): Table<Row>
  stream(path: string): Stream
  append(path: string, item: unknown): void
  /** Everything that `work` does happens, or nothing. */
  change<Result>(work: () => Result): Result
  /** Whether the open change has written anything yet. */
  hasWritten(): boolean
  /** Calls the listener after each change that wrote to the stream or table, until stopped. */
  onWrite(name: string, listener: () => void): () => void
  close(): void
}

/** Older items are dropped when the file is shortened; who still needs them reads everything anew. */
const KEPT_ITEMS = 1000
const EMPTY: Stream = { first: 0, items: [] }

type Rows = Map<string, unknown>
const newRows = (): Rows => new Map()
type Items = { first: number; items: unknown[] }
const newStream = (): Items => ({ first: 0, items: [] })
type Change = { entries: Entry[]; undo: (() => void)[] }
const newChange = (): Change => ({ entries: [], undo: [] })

export function openStore(path: string): Store {
  const { epoch, rows, streams, file } = load(path)
  const tables = new Map<string, Table<never>>()
  const listeners = new Map<string, Set<() => void>>()
  let open: Change | undefined

  function write(entry: Entry, undo: () => void) {
    if (!open) throw new Error('The store is written to only inside a change.')
    open.entries.push(entry)
    open.undo.push(undo)
  }

  function makeTable<Row>(name: string): Table<Row> {
    const map = getOrMake(rows, name, newRows) as Map<string, Row> // whoever names a table knows its rows
    const set = (key: string, row: Row | undefined) => (row === undefined ? map.delete(key) : map.set(key, row))
    return {
      get size() {
        return map.size
      },
      get: key => map.get(key),
      values: () => map.values(),
      entries: () => map.entries(),
      put(key, row) {
        const before = map.get(key)
        write(['row', name, key, row], () => set(key, before))
        map.set(key, row)
      },
      remove(key) {
        const before = map.get(key)
        if (before === undefined) return
        write(['row', name, key, null], () => set(key, before))
        map.delete(key)
      },
    }
  }

  return {
    epoch,
    filesFolder: `${path}-files`,
    table: <Row>(name: string) => getOrMake(tables, name, () => makeTable(name)) as Table<Row>,
    stream: name => streams.get(name) ?? EMPTY,
    append(name, item) {
      const { items } = getOrMake(streams, name, newStream)
      write(['item', name, item], () => items.pop())
      items.push(item)
    },
    change(work) {
      if (open) throw new Error('A change can’t begin inside another one.')
      const { entries, undo } = (open = newChange())
      let result
      try {
        result = work()
        if (entries.length > 0) file.append(entries)
      } catch (error) {
        for (const step of undo.reverse()) step()
        throw error
      } finally {
        open = undefined
      }
      const written = new Set(entries.map(([, name]) => name))
      for (const name of written) for (const listener of listeners.get(name) ?? []) listener()
      return result
    },
    hasWritten: () => open !== undefined && open.entries.length > 0,
    onWrite(name, listener) {
      const set = getOrMake(listeners, name, () => new Set())
      set.add(listener)
      return () => {
        set.delete(listener)
        if (set.size === 0) listeners.delete(name)
      }
    },
    close: () => file.close(),
  }
}

/** Reads the data file into memory, and goes on with one that has nothing but that. */
function load(path: string) {
  const rows = new Map<string, Rows>()
  const streams = new Map<string, Items>()
  let epoch = randomBytes(6).toString('hex')
  mkdirSync(dirname(path), { recursive: true })
  readDataFile(
    path,
    header => {
      epoch = header.epoch
      for (const [name, first] of Object.entries(header.first)) streams.set(name, { first, items: [] })
    },
    entry => {
      if (entry[0] === 'item') {
        const stream = getOrMake(streams, entry[1], newStream)
        stream.items.push(entry[2])
        if (stream.items.length > 2 * KEPT_ITEMS) dropOld(stream)
      } else if (entry[3] === null) rows.get(entry[1])?.delete(entry[2])
      else getOrMake(rows, entry[1], newRows).set(entry[2], entry[3])
    },
  )

  function takeSnapshot(): Snapshot {
    for (const stream of streams.values()) dropOld(stream)
    const first = Object.fromEntries(Array.from(streams, ([name, stream]) => [name, stream.first]))
    return { header: { epoch, first }, entries: entriesOf(rows, streams) }
  }

  return { epoch, rows, streams, file: startDataFile(path, takeSnapshot) }
}

function dropOld(stream: Items) {
  stream.first += stream.items.splice(0, Math.max(0, stream.items.length - KEPT_ITEMS)).length
}

/** Entries for what is there now. Only lists are copied: a row or an item is never changed, but replaced. */
function entriesOf(rows: ReadonlyMap<string, Rows>, streams: ReadonlyMap<string, Items>): Iterable<Entry> {
  const tables = Array.from(rows, ([name, map]) => ({ name, keys: [...map.keys()], values: [...map.values()] }))
  const lists = Array.from(streams, ([name, { items }]) => ({ name, items: [...items] }))
  return (function* (): Generator<Entry> {
    for (const { name, keys, values } of tables) {
      for (const [at, key] of keys.entries()) yield ['row', name, key, values[at]]
    }
    for (const { name, items } of lists) for (const item of items) yield ['item', name, item]
  })()
}

function getOrMake<Value>(map: Map<string, Value>, key: string, make: () => Value): Value {
  const known = map.get(key)
  if (known !== undefined) return known
  const made = make()
  map.set(key, made)
  return made
}
