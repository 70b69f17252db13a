import { formatFileSize } from './file-size.ts'
import { fetchInSession } from './session-scope.ts'

/** The largest file that a preview loads. */
export const previewMaxBytes = 25 * 1024 * 1024
/** As much of a text as a preview reads. */
export const textPreviewMaxBytes = 2 * 1024 * 1024

/** A whole file. Its errors are sentences for people. */
export async function fetchPreviewBytes(url: string, signal: AbortSignal, limit = previewMaxBytes) {
  const response = await fetchFile(url, signal)
  refuseAbove(limit, Number(response.headers.get('content-length')))
  const bytes = new Uint8Array(await response.arrayBuffer())
  refuseAbove(limit, bytes.byteLength)
  return bytes
}

/** The beginning of a text file. Its errors are sentences for people. */
export async function fetchPreviewText(url: string, signal: AbortSignal, mayBePage = false) {
  const { body } = await fetchFile(url, signal, mayBePage)
  const { bytes, truncated } = await readStart(body, textPreviewMaxBytes)
  // `stream` leaves out half a character at the cut.
  return { text: new TextDecoder().decode(bytes, { stream: truncated }), truncated }
}

async function fetchFile(url: string, signal: AbortSignal, mayBePage = false) {
  const response = await fetchInSession(url, { credentials: 'include', signal })
  if (!response.ok) throw new Error(`Couldn’t load this file (${response.status}).`)
  if (!mayBePage) refuseWebPage(response)
  return response
}

/** A company's sign-in, say, is no answer to who asked for a file. */
export function refuseWebPage({ headers }: Response): void {
  if (!headers.get('content-type')?.startsWith('text/html')) return
  throw new TypeError('The network sent a web page in place of this file.')
}

function refuseAbove(limit: number, size: number) {
  if (!Number.isFinite(size) || size <= limit) return
  throw new Error(`This file is ${formatFileSize(size)}, which is too large to preview. Download it instead.`)
}

/** Stops the download once it is beyond the limit: a log may have gigabytes. */
async function readStart(body: ReadableStream<Uint8Array> | null, limit: number) {
  const chunks: Uint8Array<ArrayBuffer>[] = []
  let size = 0
  for await (const chunk of body ?? []) {
    chunks.push(new Uint8Array(chunk))
    size += chunk.byteLength
    if (size > limit) break // which also cancels the request
  }
  const bytes = new Uint8Array(await new Blob(chunks).arrayBuffer())
  return { bytes: bytes.subarray(0, limit), truncated: size > limit }
}
