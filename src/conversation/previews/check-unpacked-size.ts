const MB = 1024 * 1024
const MAX_UNPACKED_MB = 128

const CENTRAL_ENTRY = 0x02014b50
const END_OF_DIRECTORY = 0x06054b50
const LOCAL_HEADER_BYTES = 30
const CENTRAL_HEADER_BYTES = 46
const END_BYTES = 22

/**
 * Refuses an Office file that would fill the memory: it is a zip archive, in which a few kilobytes can stand for
 * gigabytes. What the archive says of its sizes may be wrong, so they are counted.
 */
export async function checkUnpackedSize(bytes: Uint8Array<ArrayBuffer>): Promise<void> {
  let left = MAX_UNPACKED_MB * MB
  for (const { packed, isStored } of entriesOf(bytes)) {
    if (isStored) left -= packed.byteLength
    else left = await inflateWithin(packed, left)
    if (left < 0)
      throw new Error(
        `This file unpacks to more than ${MAX_UNPACKED_MB} MB, which is too large to preview. Download it instead.`,
      )
  }
}

/** What is left of the limit after unpacking; below zero as soon as it is passed. */
async function inflateWithin(packed: Uint8Array<ArrayBuffer>, limit: number): Promise<number> {
  let left = limit
  try {
    const unpacked = new Blob([packed]).stream().pipeThrough(new DecompressionStream('deflate-raw'))
    for await (const chunk of unpacked) {
      left -= chunk.byteLength
      if (left < 0) break // which also ends the unpacking
    }
  } catch {
    // Damaged: the reader of the file says so in its own words.
  }
  return left
}

type Entry = { readonly packed: Uint8Array<ArrayBuffer>; readonly isStored: boolean }

function* entriesOf(bytes: Uint8Array<ArrayBuffer>): Generator<Entry> {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength)
  let end = bytes.byteLength - END_BYTES
  while (end >= 0 && view.getUint32(end, true) !== END_OF_DIRECTORY) end--
  if (end < 0) return
  let at = view.getUint32(end + 16, true)
  while (at + CENTRAL_HEADER_BYTES <= end && view.getUint32(at, true) === CENTRAL_ENTRY) {
    const local = view.getUint32(at + 42, true)
    if (local + LOCAL_HEADER_BYTES > bytes.byteLength) return
    const start = local + LOCAL_HEADER_BYTES + view.getUint16(local + 26, true) + view.getUint16(local + 28, true)
    yield {
      packed: bytes.subarray(start, start + view.getUint32(at + 20, true)),
      isStored: view.getUint16(at + 10, true) === 0,
    }
    at +=
      CENTRAL_HEADER_BYTES +
      view.getUint16(at + 28, true) +
      view.getUint16(at + 30, true) +
      view.getUint16(at + 32, true)
  }
}
