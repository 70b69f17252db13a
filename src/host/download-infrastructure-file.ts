import { imageTransferMessages, type InfrastructureTransferDownload } from '#src/lib/infrastructure-image-transfer.ts'
import { bridge, fire } from './bridge.ts'

const FAILED = 'Couldn’t download this file. Refresh the files and try again.'

/** Done when the main process has saved the file; fails with a sentence for the person. */
export async function downloadInfrastructureFile(
  input: InfrastructureTransferDownload,
  { signal }: { readonly signal?: AbortSignal } = {},
): Promise<void> {
  signal?.throwIfAborted()
  const cancel = () => fire(bridge.infrastructure.cancelDownload(input))
  signal?.addEventListener('abort', cancel)
  try {
    const answer = await bridge.infrastructure.download(input)
    if (!answer.ok) throw new Error(answer.failure.code)
  } catch (error) {
    // Our sentence arrives inside a longer message of the platform's.
    const told = error instanceof Error ? error.message : ''
    const sentence = Object.values(imageTransferMessages).find(text => told.includes(text))
    throw new Error(sentence ?? FAILED, { cause: error })
  } finally {
    signal?.removeEventListener('abort', cancel)
  }
}
