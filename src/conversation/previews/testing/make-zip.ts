/** Packs texts into a zip archive, as Office files are. Its checksums are zero, which readers don't mind. */
export async function makeZip(files: Readonly<Record<string, string>>): Promise<Uint8Array<ArrayBuffer>> {
  const parts: Uint8Array<ArrayBuffer>[] = []
  const directory: Uint8Array<ArrayBuffer>[] = []
  let offset = 0
  for (const [path, text] of Object.entries(files)) {
    const name = new TextEncoder().encode(path)
    const packed = new Uint8Array(
      await new Response(new Blob([text]).stream().pipeThrough(new CompressionStream('deflate-raw'))).arrayBuffer(),
    )
    const about = [20, 0, 8, 0, 0, 0, 0, [packed.length], [new Blob([text]).size], name.length, 0] as const
    parts.push(fields([0x04034b50], ...about), name, packed)
    directory.push(fields([0x02014b50], 20, ...about, 0, 0, 0, [0], [offset]), name)
    offset += 30 + name.length + packed.length
  }
  const size = directory.reduce((sum, part) => sum + part.length, 0)
  const count = directory.length / 2
  const end = fields([0x06054b50], 0, 0, count, count, [size], [offset], 0)
  return new Uint8Array(await new Blob([...parts, ...directory, end]).arrayBuffer())
}

/** Numbers take two bytes, those in brackets four. */
function fields(...values: readonly (number | readonly [number])[]): Uint8Array<ArrayBuffer> {
  const view = new DataView(new ArrayBuffer(values.reduce<number>((sum, value) => sum + widthOf(value), 0)))
  let at = 0
  for (const value of values) {
    if (typeof value === 'number') view.setUint16(at, value, true)
    else view.setUint32(at, value[0], true)
    at += widthOf(value)
  }
  return new Uint8Array(view.buffer)
}

const widthOf = (value: number | readonly [number]) => (typeof value === 'number' ? 2 : 4)
