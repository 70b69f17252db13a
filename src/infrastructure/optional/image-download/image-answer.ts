import { imageTransferMessages } from '#src/lib/infrastructure-image-transfer.ts'

const MAX_IMAGE_BYTES = 1_048_576

const IMAGE_TYPE = 'application/octet-stream'
const ATTACHMENT = /^attachment; filename="(image-[0-9a-f]{16}\.(?:jpg|png|gif|webp|avif|svg|bin))"$/

type ImageBody = NonNullable<Response['body']>
type ImageAnswer = { readonly fileName: string; readonly length: number; readonly body: ImageBody }

/** Lets nothing through but an attachment of the name, type and size that were agreed on. */
export function checkImageResponse({ headers, redirected, body }: Response): ImageAnswer {
  const fileName = ATTACHMENT.exec(headers.get('content-disposition') ?? '')?.[1]
  const announced = headers.get('content-length') ?? ''
  const length = /^\d+$/.test(announced) ? Number(announced) : 0
  const isFitting = length > 0 && length <= MAX_IMAGE_BYTES && headers.get('content-type') === IMAGE_TYPE
  if (fileName && isFitting && !redirected && body) return { fileName, length, body }
  discard(body)
  throw new Error(imageTransferMessages.unsupported)
}

/** Reads the whole image, or nothing. */
export async function readImageBody(
  body: ImageBody,
  length: number,
  transfer: AbortSignal,
  caller: AbortSignal,
): Promise<Blob> {
  const reader = body.getReader()
  const chunks: Uint8Array<ArrayBuffer>[] = []
  let size = 0
  try {
    while (true) {
      transfer.throwIfAborted()
      const { done, value } = await reader.read()
      if (done) break
      if (!(value instanceof Uint8Array)) throw new TypeError('An image consists of bytes.')
      size += value.length
      if (size > MAX_IMAGE_BYTES) break
      chunks.push(value)
    }
    transfer.throwIfAborted()
    if (size !== length) throw new Error(`${size} of ${length} bytes came.`)
    return new Blob(chunks, { type: IMAGE_TYPE })
  } catch (error) {
    reader.cancel().catch(() => {}) // it may have failed itself
    throw new Error(imageTransferMessages[caller.aborted ? 'cancelled' : 'partial'], { cause: error })
  }
}

/** Ends an answer that nobody reads. */
export function discard(body: Response['body']): void {
  body?.cancel().catch(() => {}) // it may have ended
}
