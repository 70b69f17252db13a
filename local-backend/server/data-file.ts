import { closeSync, existsSync, ftruncateSync, openSync, readFileSync, renameSync, writeSync } from 'node:fs'

/** A row of a table (`null`: it was removed), or an item at the end of a stream. */
export type Entry =
  | readonly ['row', table: string, key: string, row: unknown]
  | readonly ['item', stream: string, item: unknown]

type Header = {
  /** Drawn when the file is made, so that positions in the streams of a deleted file are recognised. */
  readonly epoch: string
  /** How many items were dropped from the front of a stream. */
  readonly first: Readonly<Record<string, number>>
}

export type DataFile = {
  /** Writes the entries of one change: all of them, or none when it throws. */
  append(entries: readonly Entry[]): void
  close(): void
}

/** Few enough that a line stays short, many enough that a large file is read quickly. */
const ENTRIES_PER_LINE = 1000

export function readDataFile(path: string): { header?: Header; entries: Entry[] } {
  if (!existsSync(path)) return { entries: [] }
  const [first = '', ...lines] = readFileSync(path, 'utf8').split('\n')
  lines.pop() // empty, or cut off by a crash: a change that was never answered
  try {
    const header: Header = JSON.parse(first)
    return { header, entries: lines.flatMap((line): Entry[] => JSON.parse(line)) }
  } catch (cause) {
    throw new Error(`${path} is damaged. Remove it to begin with new data.`, { cause })
  }
}

/** Puts a fresh file in the old one's place and keeps it open for what follows. */
export function startDataFile(path: string, header: Header, entries: readonly Entry[]): DataFile {
  const draft = `${path}.new`
  const file = openSync(draft, 'w')
  let size = 0

  const write = (value: unknown) => {
    const line = Buffer.from(`${JSON.stringify(value)}\n`)
    try {
      for (let done = 0; done < line.length;) done += writeSync(file, line, done, undefined, size + done)
    } catch (error) {
      ftruncateSync(file, size) // half a line would swallow the next one
      throw error
    }
    size += line.length
  }

  write(header)
  for (let at = 0; at < entries.length; at += ENTRIES_PER_LINE) write(entries.slice(at, at + ENTRIES_PER_LINE))
  renameSync(draft, path)
  return { append: write, close: () => closeSync(file) }
}
