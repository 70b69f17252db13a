import { isRecord } from '#core/json-schema.ts'
import { begunHere } from '#src/lib/asked-first.ts'
import { inSession } from '#src/lib/session-scope.ts'
import { parseJson } from '#src/lib/parse-json.ts'
import { backendAddress } from '../backend-address.ts'
import { UPLOAD_LIMIT_BYTES } from './upload-rules.ts'

type UploadOptions = {
  /** Whoever sees this place may load the file. */
  readonly placeId?: string
}

/**
 * Sends a file, and tells how much of it has gone out, from 0 to 1. The answer is what messages and records store;
 * `uploadAddress` makes an address of it. Errors are sentences for people.
 */
export function uploadFile(
  file: File,
  onProgress: (sent: number) => void,
  given?: AbortSignal,
  { placeId }: UploadOptions = {},
): Promise<string> {
  const place = placeId ? `&placeId=${encodeURIComponent(placeId)}` : ''
  // `fetch` tells no progress.
  const request = new XMLHttpRequest()
  const signal = inSession(given)
  const abort = () => request.abort()

  const sending = new Promise<string>((resolve, reject) => {
    if (signal.aborted) throw new Error('Cancelled')
    request.open('POST', backendAddress(`/api/uploads?name=${encodeURIComponent(file.name)}${place}`))
    request.setRequestHeader('content-type', file.type || 'application/octet-stream')
    request.upload.onprogress = ({ lengthComputable, loaded, total }) => {
      if (lengthComputable) onProgress(loaded / total)
    }
    request.onload = () => {
      const answer = parseJson(request.responseText)
      const { key, error } = isRecord(answer) ? answer : {} // else a proxy's page
      if (request.status < 300 && typeof key === 'string') resolve(`${key}/${file.name}`)
      else reject(new Error(refusal(request.status, error)))
    }
    request.onerror = () => reject(new Error('Upload failed'))
    request.onabort = () => reject(new Error('Cancelled', { cause: signal.reason }))
    signal.addEventListener('abort', abort, { once: true })
    request.send(file)
  })
  return begunHere(sending.finally(() => signal.removeEventListener('abort', abort)))
}

function refusal(status: number, error: unknown): string {
  if (status === 413) return `Files can be up to ${UPLOAD_LIMIT_BYTES / 1024 / 1024} MB`
  if (status !== 429) return 'Upload failed'
  return typeof error === 'string' && error ? error : 'Too many uploads. Wait a minute, then try again.'
}
