import {
  imageTransferMessages,
  infrastructureTransferDownloadInput,
  type InfrastructureTransferDownload,
  isImageTransferFailure,
} from '#src/lib/infrastructure-image-transfer.ts'
import { saveBlob } from '#src/lib/save-blob.ts'
import { fetchInSession } from '#src/lib/session-scope.ts'
import { checkImageResponse, discard, readImageBody } from './image-answer.ts'

const TRANSFER_WITHIN_MS = 35_000

/** Saves a project's image from a browser, which has no desktop around it to do so. */
export async function downloadInfrastructureImage(
  groupId: string,
  request: Omit<InfrastructureTransferDownload, 'groupId'>,
  backend: string,
  caller: AbortSignal,
): Promise<'started'> {
  const transfer = AbortSignal.any([caller, AbortSignal.timeout(TRANSFER_WITHIN_MS)])
  const answer = await ask(backend, { ...request, groupId }, transfer).catch((error: unknown) => {
    throw new Error(imageTransferMessages[caller.aborted ? 'cancelled' : 'network-failure'], { cause: error })
  })
  if (!answer.ok) {
    discard(answer.body)
    const kind = answer.headers.get('x-infrastructure-transfer-error')
    throw new Error(imageTransferMessages[isImageTransferFailure(kind) ? kind : 'network-failure'])
  }
  const { fileName, length, body } = checkImageResponse(answer)
  saveBlob(await readImageBody(body, length, transfer, caller), fileName)
  return 'started'
}

async function ask(backend: string, image: InfrastructureTransferDownload, signal: AbortSignal): Promise<Response> {
  const query = new URLSearchParams(infrastructureTransferDownloadInput.parse(image))
  return fetchInSession(`${backend.replace(/\/$/, '')}/api/infrastructure/files?${query}`, {
    credentials: 'include',
    redirect: 'error',
    signal,
  })
}
