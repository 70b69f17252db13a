import { constants } from 'node:buffer'
import { closeSync, existsSync, ftruncateSync, openSync, readSync, renameSync, rmSync, writeSync } from 'node:fs'
import { setImmediate } from 'node:timers/promises'

/** A row of a table (`null`: it was removed), or an item at the end of a stream. */
export type Entry =
  | readonly ['row', table: string, key: string, row: unknown]
  | readonly ['item', stream: string, item: unknown]

export type Header = {
  /** Drawn when the file is made, so that positions in the streams of a deleted file are recognised. */
  readonly epoch: string
  /** How many items were dropped from the front of a stream. */
  readonly first: Readonly<Record<string, number>>
}

/** Everything there is, as it was at one moment: it is written while others go on changing it. */
export type Snapshot = { readonly header: Header; readonly entries: Iterable<Entry> }

export type DataFile = {
  /** Writes the entries of one change: all of them, or none when it throws. */
  append(entries: readonly Entry[]): void
  close(): void
}

/** Few enough that a line is written in a moment, many enough that a large file is read quickly. */
const ENTRIES_PER_LINE = 500
/** Longer lines are neither written nor read as one: no string holds more than half a gigabyte. */
const LINE_LENGTH = 16 << 20
const CHUNK = 1 << 20
/** A file below this isn't worth shortening. */
const SMALL = 32 << 20

/** Reads a file of any size: no string holds more than one line of it. */
export function readDataFile(path: string, begin: (header: Header) => void, take: (entry: Entry) => void) {
  if (!existsSync(path)) return
  try {
    let isFirst = true
    for (const line of linesOf(path)) {
      if (isFirst) begin(JSON.parse(line.toString()))
      else for (const entry of entriesIn(line)) take(entry)
      isFirst = false
    }
  } catch (cause) {
    throw new Error(`${path} is damaged. Remove it to begin with new data.`, { cause })
  }
}

/** The whole lines. What a crash cut off at the end is a change that was never answered. */
function* linesOf(path: string): Generator<Buffer> {
  const file = openSync(path, 'r')
  try {
    const chunk = Buffer.allocUnsafe(CHUNK)
    let begun: Buffer[] = []
    for (let size; (size = readSync(file, chunk)) > 0;) {
      let from = 0
      for (let end; (end = chunk.subarray(0, size).indexOf('\n', from)) >= 0; from = end + 1) {
        yield Buffer.concat([...begun, chunk.subarray(from, end)])
        begun = []
      }
      begun.push(Buffer.from(chunk.subarray(from, size)))
    }
  } finally {
    closeSync(file)
  }
}

/** Earlier starts wrote longer lines. */
function* entriesIn(line: Buffer): Generator<Entry> {
  if (line.length <= LINE_LENGTH) return yield* JSON.parse(line.toString()) as Entry[]
  let from = 0
  let depth = 0
  let isText = false
  for (let at = 0; at < line.length; at++) {
    const letter = line[at]
    if (letter === QUOTE) isText = !isText
    else if (isText) at += letter === BACKSLASH ? 1 : 0
    else if (letter === OPENING && ++depth === 2) from = at
    else if (letter === CLOSING && depth-- === 2) yield JSON.parse(line.toString('utf8', from, at + 1))
  }
}

const [QUOTE, BACKSLASH, OPENING, CLOSING] = Buffer.from('"\\[]')

/**
 * Puts a fresh file in the old one's place and keeps it open for what follows. Whenever it has grown to twice its size,
 * it is written anew without what was overwritten or dropped, little by little beside the other work.
 */
export function startDataFile(path: string, takeSnapshot: () => Snapshot): DataFile {
  const draft = `${path}.new`
  let file = openLines(draft)
  for (const line of linesFor(takeSnapshot())) file.write(line)
  renameSync(draft, path)
  let limit = limitFor(file.size())
  /** What is written while the file is shortened, for the end of the shorter one. */
  let meanwhile: Buffer[] | undefined
  let isClosed = false

  async function shorten() {
    await setImmediate() // the change that let the file grow is over then
    if (isClosed) return
    const shorter = openLines(draft)
    try {
      const missed: Buffer[] = (meanwhile = [])
      for (const line of linesFor(takeSnapshot())) {
        shorter.write(line)
        await setImmediate()
        if (isClosed) return
      }
      for (const line of missed) shorter.write(line)
      renameSync(draft, path)
      file.close()
      file = shorter
    } catch (error) {
      console.error(`${path} couldn’t be shortened, and grows on: ${String(error)}`)
    } finally {
      if (file !== shorter) {
        shorter.close()
        rmSync(draft, { force: true })
      }
      limit = limitFor(file.size())
      meanwhile = undefined
    }
  }

  return {
    append(entries) {
      const line = toLine(entries)
      // Letters may take three bytes each: what was one string when it was written can be too long to be read as one.
      if (line.length > constants.MAX_STRING_LENGTH) throw new Error('No start could read so large a change again')
      file.write(line)
      meanwhile?.push(line)
      if (file.size() < limit) return
      limit = Infinity
      void shorten()
    },
    close() {
      isClosed = true
      file.close()
    },
  }
}

const limitFor = (size: number) => Math.max(SMALL, 2 * size)

function* linesFor({ header, entries }: Snapshot): Generator<Buffer> {
  yield toLine(header)
  let part: string[] = []
  let length = 0
  for (const entry of entries) {
    const text = JSON.stringify(entry)
    // A huge one stands alone: together with others no string might hold it.
    if (part.length === ENTRIES_PER_LINE || (part.length > 0 && length + text.length > LINE_LENGTH)) {
      yield lineOf(part)
      part = []
      length = 0
    }
    part.push(text)
    length += text.length
  }
  if (part.length > 0) yield lineOf(part)
}

const lineOf = (entries: readonly string[]) => Buffer.from(`[${entries.join(',')}]\n`)

const toLine = (value: unknown) => Buffer.from(`${JSON.stringify(value)}\n`)

function openLines(path: string) {
  const file = openSync(path, 'w')
  let size = 0
  return {
    size: () => size,
    write(line: Buffer) {
      try {
        for (let done = 0; done < line.length;) done += writeSync(file, line, done, undefined, size + done)
      } catch (error) {
        ftruncateSync(file, size) // half a line would swallow the next one
        throw error
      }
      size += line.length
    },
    close: () => closeSync(file),
  }
}
