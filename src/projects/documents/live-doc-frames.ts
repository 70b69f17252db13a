import { fromBase64, toBase64 } from 'lib0/buffer'
import { createDecoder } from 'lib0/decoding'
import { createEncoder, type Encoder, toUint8Array } from 'lib0/encoding'
import { z } from '#core/zod.ts'

/** Somebody who is in a document. Any kind but "person" is an agent. */
export type DocUser = z.output<typeof DocUser>
export const DocUser = z.object({ id: z.string(), name: z.string(), color: z.string(), kind: z.string() })

const LiveDocFrame = z.discriminatedUnion('type', [
  z.object({ type: z.literal('yjs.sync'), data: z.string() }),
  z.object({ type: z.literal('yjs.awareness'), data: z.string() }),
  z.object({ type: z.literal('doc.meta'), user: DocUser, canWrite: z.boolean(), seeded: z.boolean() }),
  z.object({ type: z.literal('doc.readonly') }),
])
type LiveDocFrame = z.output<typeof LiveDocFrame>

/** Nothing for a text that is none of the four frames. */
export function readFrame(text: unknown): LiveDocFrame | undefined {
  try {
    return LiveDocFrame.safeParse(JSON.parse(String(text))).data
  } catch {
    return undefined // not ours
  }
}

export const frameText = (type: 'yjs.sync' | 'yjs.awareness', bytes: Uint8Array): string =>
  JSON.stringify({ type, data: toBase64(bytes) })

export const bytesOf = (data: string): Uint8Array => fromBase64(data)
export const decoderOf = (bytes: Uint8Array) => createDecoder(bytes)

/** What was written; nothing when there was nothing to write. */
export function written(write: (encoder: Encoder) => void): Uint8Array | undefined {
  const encoder = createEncoder()
  write(encoder)
  const bytes = toUint8Array(encoder)
  return bytes.length > 0 ? bytes : undefined
}
